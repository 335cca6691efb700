namespace Draskel.Client;

/// <summary>Grows each time that it is switched on.</summary>
public sealed class ScaleBehaviour : Component
{
    public float StartScale { get; init; }
    public float EndScale { get; init; } = 1;
    public float Duration { get; init; } = 1;
    public Ease Ease { get; init; } = Ease.Linear;

    protected override void OnEnabled() => Node.Scale(EndScale, Duration).From(new Vector3(StartScale)).Ease(Ease);
}
