namespace Draskel.Client;

/// <summary>Swings its node along the axes.</summary>
public sealed class SinMove : Component
{
    /// <summary>False: the position on this axis isn't changed.</summary>
    public bool XAxis { get; init; } = true;
    public bool YAxis { get; init; } = true;
    public bool ZAxis { get; init; } = true;
    public AxisSetting XAxisSetting { get; init; }
    public AxisSetting YAxisSetting { get; init; }
    public AxisSetting ZAxisSetting { get; init; }

    protected override void OnFrame()
    {
        var at = Node.LocalPosition;
        Node.LocalPosition = new(XAxis ? XAxisSetting.Now : at.X, YAxis ? YAxisSetting.Now : at.Y, ZAxis ? ZAxisSetting.Now : at.Z);
    }
}
