namespace Draskel.Client;

/// <summary>How far and how fast something swings along one axis, or around it.</summary>
public readonly record struct AxisSetting(float amplitude, float frequency, float delta = 0, float offset = 0)
{
    public float Now => offset + amplitude * MathF.Sin(delta * MathF.PI + frequency * Clock.Time);
}
