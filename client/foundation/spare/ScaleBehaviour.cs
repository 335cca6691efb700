namespace Draskel.Client;

/// <summary>Grows each time that it is switched on.</summary>
public sealed class ScaleBehaviour : Component
{
    public float _startScale { get; init; }
    public float _endScale { get; init; } = 1;
    public float _duration { get; init; } = 1;
    public Ease _ease { get; init; } = Ease.Linear;

    protected override void OnEnabled() => Node.Scale(_endScale, _duration).From(new Vector3(_startScale)).Ease(_ease);
}
