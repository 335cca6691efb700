/*
 * Scales its node over time, at the start or when Scale is called. Both overloads of Scale go
 * through ScaleTo, which replaces a running tween with the new one.
 */
namespace Draskel.Client;

public sealed class AutoTweenScale : Component
{
    public Vector3 ScaleAmountAdd { get; init; }
    public Ease Ease { get; init; }
    public float TimeMove { get; init; }
    public bool Loop { get; init; } = true;
    public bool ShallScaleAtStart { get; init; } = true;

    /// <summary>True: the node is destroyed at the end, and <c>OnTweenEnded</c> isn't raised.</summary>
    public bool DestroyOnComplete { get; init; }
    public SceneEvent OnTweenStarted { get; } = new();
    public SceneEvent OnTweenEnded { get; } = new();

    /// <summary>
    /// Adds to the scale of this moment, so a call in the middle of a tween counts from the size
    /// reached so far.
    /// </summary>
    public void Scale() => ScaleTo(Node.LocalScale + ScaleAmountAdd);
    public void Scale(float scaleValue) => ScaleTo(new(scaleValue));

    protected override void OnStarted()
    {
        if (ShallScaleAtStart) Scale();
    }

    private void ScaleTo(Vector3 scale)
    {
        OnTweenStarted.Raise();
        Tweens.Kill(Node);
        // With Loop the tween repeats without end, so destroying the node or raising OnTweenEnded
        // needs Loop to be false.
        var tween = Node.Scale(scale, TimeMove).Ease(Ease).OnComplete(DestroyOnComplete ? Node.Destroy : OnTweenEnded.Raise);
        if (Loop) tween.Loops(-1, LoopKind.BackAndForth);
    }
}
