using System.Numerics;

namespace Draskel.Engine;

/// <summary>Makes the scroll view on the same node snap to pages: the active children of its content, each as large as the view. The first child is page 0, the
/// lowest.</summary>
public class Pager : Component
{
    // Canvas units a second. A drag that ends faster turns the page, however short it was.
    private const float Flick = 600;

    private ScrollArea? _scroll;
    private int _count;

    public int StartingPage { get; set; }
    public int Page { get; private set; }

    private Vector2 Place => new(0, -Page * _scroll!.Viewport.Size.Y);

    /// <summary>Counts the pages again, lays them out and opens the starting one.</summary>
    public void Rebuild()
    {
        _scroll = Node.Get<ScrollArea>();
        if (_scroll == null) return;
        _scroll.Pager = this;
        _count = 0;
        foreach (var child in _scroll.Content.Children) if (IsPage(child)) _count++;

        _scroll.Content.Place(new(Vector2.Zero, new(1, _count), Vector2.Zero, Vector2.Zero));
        var place = 0;
        foreach (var child in _scroll.Content.Children)
            if (IsPage(child))
                ((UiRect)child).Place(new(new(0, (float)place / _count), new(1, (float)++place / _count), Vector2.Zero, Vector2.Zero));
        JumpTo(StartingPage);
    }

    /// <summary>Opens the page without a glide.</summary>
    public void JumpTo(int page)
    {
        GoTo(page);
        _scroll?.JumpTo(Place);
    }

    /// <summary>Turns to the page that holds the node.</summary>
    internal void TurnTo(Node child)
    {
        var page = 0;
        foreach (var each in _scroll!.Content.Children)
        {
            if (!IsPage(each)) continue;
            if (each == child || child.IsBelow(each)) GoTo(page);
            page++;
        }
    }

    /// <summary>Turns to the page below.</summary>
    public void Next() => GoTo(Page - 1);

    internal override void SwitchedOn() => Rebuild();

    internal void Turn(float notches) => GoTo(Page + Math.Sign(notches));

    /// <summary>Turns to a page after a drag: to the next one if it was a flick, otherwise to the nearest.</summary>
    internal void Choose(float speed)
    {
        var place = _scroll!.Normalized.Y * (_count - 1);
        if (MathF.Abs(speed) < Flick) GoTo((int)MathF.Round(place));
        else GoTo((int)(speed < 0 ? MathF.Ceiling(place) : MathF.Floor(place)));
    }

    internal void Step()
    {
        if (!_scroll!.IsDragged) _scroll.GlideTo(Place);
    }

    private void GoTo(int page) => Page = Math.Clamp(page, 0, Math.Max(0, _count - 1));

    private static bool IsPage(Node child) => child is UiRect { Active: true };
}
