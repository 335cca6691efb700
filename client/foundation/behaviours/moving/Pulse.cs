namespace Draskel.Client;

/// <summary>Scales its node along a curve, again and again.</summary>
public sealed class Pulse : Component
{
    public float TimeScale { get; init; } = 1;
    public required Curve ScaleCurve { get; init; }

    protected override void OnFrame() => Node.LocalScale = new(ScaleCurve.At(TimeScale * Clock.Time % ScaleCurve.Length));
    protected override void OnDisabled() => Node.LocalScale = Vector3.One;
}
