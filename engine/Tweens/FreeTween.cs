namespace Draskel.Engine;

/// Shows whatever a function makes of the way. "Begin" reads the start and answers that function.
sealed class FreeTween(object? target, float seconds, Func<Action<float>> begin, Ease ease = Ease.OutQuad) : Tween(target, seconds, ease)
{
    Action<float>? show;

    private protected override void Begin() => show = begin();

    private protected override void Show(float way) => show!(way);
}
