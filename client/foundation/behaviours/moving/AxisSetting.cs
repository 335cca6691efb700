namespace Draskel.Client;

/// <summary>How far and how fast something swings along one axis, or around it.</summary>
public readonly record struct AxisSetting(float Amplitude, float Frequency, float Delta = 0, float Offset = 0)
{
    public float Now => Offset + Amplitude * MathF.Sin(Delta * MathF.PI + Frequency * Clock.Time);
}
