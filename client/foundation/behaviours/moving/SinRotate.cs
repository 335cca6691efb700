namespace Draskel.Client;

/// Sways its node. Amplitudes are degrees.
public sealed class SinRotate : Component
{
    public AxisSetting xAxisSetting { get; init; }
    public AxisSetting yAxisSetting { get; init; }
    public AxisSetting zAxisSetting { get; init; }

    protected override void OnFrame() => Node.LocalEuler = new(xAxisSetting.Now, yAxisSetting.Now, zAxisSetting.Now);
}
