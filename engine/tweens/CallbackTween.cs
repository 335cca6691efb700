namespace Draskel.Engine;

/// <summary>A tween that calls a function in each frame, with the share of the way that is covered. <c>begin</c> reads the start value and returns that
/// function.</summary>
internal sealed class CallbackTween(object? target, float seconds, Func<Action<float>> begin, Ease ease = Ease.OutQuad) : Tween(target, seconds, ease)
{
    private Action<float>? _show;

    private protected override void Begin() => _show = begin();

    private protected override void Show(float way) => _show!(way);
}
