namespace Draskel.Client;

/// <summary>Tilts its node in all directions, one after the other, as if it floated.</summary>
public sealed class EffectLevitation : Component
{
    public float _amplitude { get; init; }

    protected override void OnFrame() => Node.Euler = new(MathF.Sin(Clock.Time) * _amplitude, MathF.Cos(Clock.Time) * _amplitude, 0);
}
