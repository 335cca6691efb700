namespace Draskel.Client;

/// <summary>Tilts its node in all directions, one after the other, as if it floated.</summary>
public sealed class EffectLevitation : Component
{
    public float Amplitude { get; init; }

    protected override void OnFrame() => Node.Euler = new(MathF.Sin(Clock.Time) * Amplitude, MathF.Cos(Clock.Time) * Amplitude, 0);
}
