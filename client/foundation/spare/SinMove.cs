namespace Draskel.Client;

/// <summary>Swings its node along the axes.</summary>
public sealed class SinMove : Component
{
    /// <summary>False: the position on this axis isn't changed.</summary>
    public bool xAxis { get; init; } = true;
    public bool yAxis { get; init; } = true;
    public bool zAxis { get; init; } = true;
    public AxisSetting xAxisSetting { get; init; }
    public AxisSetting yAxisSetting { get; init; }
    public AxisSetting zAxisSetting { get; init; }

    protected override void OnFrame()
    {
        var at = Node.LocalPosition;
        Node.LocalPosition = new(xAxis ? xAxisSetting.Now : at.X, yAxis ? yAxisSetting.Now : at.Y, zAxis ? zAxisSetting.Now : at.Z);
    }
}
