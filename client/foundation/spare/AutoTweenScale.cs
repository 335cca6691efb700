namespace Draskel.Client;

public sealed class AutoTweenScale : Component
{
    public Vector3 scaleAmountAdd { get; init; }
    public Ease ease { get; init; }
    public float timeMove { get; init; }
    public bool loop { get; init; } = true;
    public bool shallScaleAtStart { get; init; } = true;

    /// <summary>True: the node is destroyed at the end, and <c>OnTweenEnded</c> isn't raised.</summary>
    public bool destroyOnComplete { get; init; }
    public SceneEvent OnTweenStarted { get; } = new();
    public SceneEvent OnTweenEnded { get; } = new();

    public void Scale() => ScaleTo(Node.LocalScale + scaleAmountAdd);
    public void Scale(float scaleValue) => ScaleTo(new(scaleValue));

    protected override void OnStarted()
    {
        if (shallScaleAtStart) Scale();
    }

    void ScaleTo(Vector3 scale)
    {
        OnTweenStarted.Raise();
        Tweens.Kill(Node);
        var tween = Node.Scale(scale, timeMove).Ease(ease).OnComplete(destroyOnComplete ? Node.Destroy : OnTweenEnded.Raise);
        if (loop) tween.Loops(-1, LoopKind.BackAndForth);
    }
}
