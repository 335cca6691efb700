namespace Draskel.Client;

/// <summary>Moves its node by <c>move</c>, again and again, once it has started.</summary>
public sealed class AutoTweenMove : Component
{
    public bool local { get; init; }
    public Vector3 move { get; init; }
    public float timeMove { get; init; }

    /// <summary>How long it waits before it begins: at random between these two, in seconds.</summary>
    public Vector2 delay { get; init; }
    public Ease easeTween { get; init; }
    public LoopKind loop { get; init; }

    protected override void OnStarted()
    {
        var tween = local ? Node.LocalMove(Node.LocalPosition + move, timeMove) : Node.Move(Node.Position + move, timeMove);
        tween.Loops(-1, loop).Delay(delay.RandomRangeInclusive()).Ease(easeTween);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}
