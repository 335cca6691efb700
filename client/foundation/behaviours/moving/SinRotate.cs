namespace Draskel.Client;

/// <summary>Sways its node. Amplitudes are degrees.</summary>
public sealed class SinRotate : Component
{
    public AxisSetting xAxisSetting { get; init; }
    public AxisSetting yAxisSetting { get; init; }
    public AxisSetting zAxisSetting { get; init; }

    protected override void OnFrame() => Node.LocalEuler = new(xAxisSetting.Now, yAxisSetting.Now, zAxisSetting.Now);
}
