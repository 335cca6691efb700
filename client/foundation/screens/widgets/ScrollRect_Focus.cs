namespace Draskel.Client;

/// <summary>Brings one thing of a long list into the middle of the view, or as near to it as the list goes.</summary>
public sealed class ScrollRect_Focus : Component
{
    Tween? idTween;

    public ScrollArea scrollRect { get => field ?? Node.Get<ScrollArea>()!; init; } = null!;

    /// <summary>Active while the list moves, so that the player doesn't press what slides by.</summary>
    public Node? _blocRaycast { get; init; }
    public Notice OnBeginDragEvent { get; } = new();

    /// <summary>Scrolls to <c>toTransform</c>, and returns the tween that does so. <c>overrideTween</c>: false scrolls nowhere, and returns the tween of the
    /// last call. Null: there was none.</summary>
    public Tween? SnapTo(UiRect toTransform, Vector2 offSet = default, float time = .5f, bool overrideTween = true)
    {
        if (!overrideTween) return idTween;
        var (start, end) = (scrollRect.Content.Anchored, End(toTransform, offSet));
        idTween?.Kill();
        var wasClamped = scrollRect.Clamped;
        var elasticity = scrollRect.Elasticity;
        if (!wasClamped)
        {
            scrollRect.Clamped = true;
            scrollRect.Elasticity = 0;
        }
        Block(true);
        return idTween = Tweens.To(this, () => start, place => scrollRect.Content.Anchored = place, end, time)
            .Ease(Ease.InOutCubic)
            .OnKill(() => Block(false))
            .OnComplete(() =>
            {
                if (wasClamped) return;
                scrollRect.Clamped = false;
                scrollRect.Elasticity = elasticity;
            });
    }

    public void TeleportTo(UiRect toTransform, Vector2 offSet = default)
    {
        var end = End(toTransform, offSet);
        idTween?.Kill();
        scrollRect.Content.Anchored = end;
    }

    protected override void OnCreated() => scrollRect.DragBegun.Subscribe(this, OnBeginDragEvent.Raise);

    void Block(bool block) => _blocRaycast?.Active = block;

    Vector2 End(UiRect target, Vector2 offset)
    {
        Canvas.ForceUpdate();
        var view = scrollRect.Viewport;
        var middle = target.ToWorld(new(target.Size * (Corner.Middle - target.Pivot), 0));
        var way = view.Size * (Corner.Middle - view.Pivot) - view.ToLocal(middle + new Vector3(offset, 0)).XY();
        var axes = new Vector2(scrollRect.Horizontal ? 1 : 0, scrollRect.Vertical ? 1 : 0);
        return scrollRect.Nearest(scrollRect.Content.Anchored + way * axes);
    }
}
