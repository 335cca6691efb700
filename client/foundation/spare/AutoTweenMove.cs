namespace Draskel.Client;

/// <summary>Moves its node by <c>Move</c>, again and again, once it has started.</summary>
public sealed class AutoTweenMove : Component
{
    public bool Local { get; init; }
    public Vector3 Move { get; init; }
    public float TimeMove { get; init; }

    /// <summary>How long it waits before it begins: at random between these two, in seconds.</summary>
    public Vector2 Delay { get; init; }
    public Ease EaseTween { get; init; }
    public LoopKind Loop { get; init; }

    protected override void OnStarted()
    {
        var tween = Local ? Node.LocalMove(Node.LocalPosition + Move, TimeMove) : Node.Move(Node.Position + Move, TimeMove);
        tween.Loops(-1, Loop).Delay(Delay.RandomRangeInclusive()).Ease(EaseTween);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}
