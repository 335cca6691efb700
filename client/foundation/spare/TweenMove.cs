namespace Draskel.Client;

/// <summary>Moves its node by <c>Direction</c>. Each time that the node is switched on, the movement begins again at the node's first place.</summary>
public sealed class TweenMove : Component
{
    private Vector3 _initialPosition;
    private Tween? _moving;

    public Ease Ease { get; init; }
    public Vector3 Direction { get; init; }
    public float Timer { get; init; }
    public bool Local { get; init; }
    public bool Loop { get; init; } = true;
    public SceneEvent OnComplete { get; } = new();

    protected override void OnCreated() => _initialPosition = Local ? Node.LocalPosition : Node.Position;

    protected override void OnEnabled()
    {
        // Stops the last movement: an endless one has gone on while its node was switched off, and would disturb the new one.
        _moving?.Kill();
        var end = _initialPosition + Direction;
        _moving = (Local ? Node.LocalMove(end, Timer) : Node.Move(end, Timer)).From(_initialPosition).Ease(Ease);
        if (Loop) _moving.Loops(-1, LoopKind.BackAndForth);
        else _moving.OnComplete(OnComplete.Raise);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}
