namespace Draskel.Client;

/// <summary>Moves its node by <c>direction</c>. Each time that the node is switched on, the movement begins again at the node's first place.</summary>
public sealed class TweenMove : Component
{
    Vector3 initialPosition;
    Tween? moving;

    public Ease ease { get; init; }
    public Vector3 direction { get; init; }
    public float timer { get; init; }
    public bool local { get; init; }
    public bool loop { get; init; } = true;
    public SceneEvent OnComplete { get; } = new();

    protected override void OnCreated() => initialPosition = local ? Node.LocalPosition : Node.Position;

    protected override void OnEnabled()
    {
        // Stops the last movement: an endless one has gone on while its node was switched off, and would disturb the new one.
        moving?.Kill();
        var end = initialPosition + direction;
        moving = (local ? Node.LocalMove(end, timer) : Node.Move(end, timer)).From(initialPosition).Ease(ease);
        if (loop) moving.Loops(-1, LoopKind.BackAndForth);
        else moving.OnComplete(OnComplete.Raise);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}
