namespace Draskel.Client;

/// <summary>Brings one thing of a long list into the middle of the view, or as near to it as the list goes.</summary>
public sealed class ScrollRectFocus : Component
{
    private Tween? _tween;

    public ScrollArea ScrollRect { get => field ?? Node.Get<ScrollArea>()!; init; } = null!;

    /// <summary>Active while the list moves, so that the player doesn't press what slides by.</summary>
    public Node? Blocker { get; init; }
    public Notice OnBeginDragEvent { get; } = new();

    /// <summary>Scrolls to <c>toTransform</c>, and returns the tween that does so. <c>overrideTween</c>: false scrolls nowhere, and returns the tween of the
    /// last call. Null: there was none.</summary>
    public Tween? SnapTo(UiRect toTransform, Vector2 offset = default, float time = .5f, bool overrideTween = true)
    {
        if (!overrideTween) return _tween;
        var (start, end) = (ScrollRect.Content.Anchored, End(toTransform, offset));
        _tween?.Kill();
        var wasClamped = ScrollRect.Clamped;
        var elasticity = ScrollRect.Elasticity;
        if (!wasClamped)
        {
            ScrollRect.Clamped = true;
            ScrollRect.Elasticity = 0;
        }
        Block(true);
        return _tween = Tweens.To(this, () => start, place => ScrollRect.Content.Anchored = place, end, time)
            .Ease(Ease.InOutCubic)
            .OnKill(() => Block(false))
            .OnComplete(() =>
            {
                if (wasClamped) return;
                ScrollRect.Clamped = false;
                ScrollRect.Elasticity = elasticity;
            });
    }

    public void TeleportTo(UiRect toTransform, Vector2 offset = default)
    {
        var end = End(toTransform, offset);
        _tween?.Kill();
        ScrollRect.Content.Anchored = end;
    }

    protected override void OnCreated() => ScrollRect.DragBegun.Subscribe(this, OnBeginDragEvent.Raise);

    private void Block(bool block) => Blocker?.Active = block;

    private Vector2 End(UiRect target, Vector2 offset)
    {
        Canvas.ForceUpdate();
        var view = ScrollRect.Viewport;
        var middle = target.ToWorld(new(target.Size * (Corner.Middle - target.Pivot), 0));
        var way = view.Size * (Corner.Middle - view.Pivot) - view.ToLocal(middle + new Vector3(offset, 0)).XY();
        var axes = new Vector2(ScrollRect.Horizontal ? 1 : 0, ScrollRect.Vertical ? 1 : 0);
        return ScrollRect.Nearest(ScrollRect.Content.Anchored + way * axes);
    }
}
