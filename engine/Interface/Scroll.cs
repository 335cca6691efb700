using System.Numerics;

namespace Draskel.Engine;

/// Moves its content under a finger or the wheel, and clips what is drawn and hit.
public class Scroll : Component
{
    public UiRect Content { get; set; } = null!;
    public UiRect Viewport { get; set; } = null!;
    public bool Horizontal { get; set; }
    public bool Vertical { get; set; } = true;
    public bool Clamped { get; set; }
    public float Elasticity { get; set; } = .1f;

    /// One is the top.
    public Vector2 Normalized { get; set; } = Vector2.One;
    public Notice DragBegun { get; } = new();
}

/// Pages below each other that a scroll view snaps to. Page 0 is the lowest.
public class Pager : Component
{
    public int StartingPage { get; set; }
    public int Page { get; private set; }

    public void Rebuild() { }
    public void ScrollToTop() { }
    public void JumpTo(int page) => Page = page;
    public void Next() { }
    public void Previous() { }
}
