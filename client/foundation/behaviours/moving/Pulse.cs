namespace Draskel.Client;

/// <summary>Scales its node along a curve, again and again.</summary>
public sealed class Pulse : Component
{
    public float timeScale { get; init; } = 1;
    public required Curve scaleCurve { get; init; }

    protected override void OnFrame() => Node.LocalScale = new(scaleCurve.At(timeScale * Clock.Time % scaleCurve.Length));
    protected override void OnDisabled() => Node.LocalScale = Vector3.One;
}
