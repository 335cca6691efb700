/*
 * Sets all three angles anew from the clock each frame, so an axis left at its default is held at
 * 0.
 */
namespace Draskel.Client;

/// <summary>Sways its node. Amplitudes are degrees.</summary>
public sealed class SinRotate : Component
{
    public AxisSetting XAxisSetting { get; init; }
    public AxisSetting YAxisSetting { get; init; }
    public AxisSetting ZAxisSetting { get; init; }

    protected override void OnFrame() => Node.LocalEuler = new(XAxisSetting.Now, YAxisSetting.Now, ZAxisSetting.Now);
}
