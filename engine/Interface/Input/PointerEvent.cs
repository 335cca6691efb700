using System.Numerics;

namespace Draskel.Engine;

/// What a finger does to a thing on the screen. A fresh one stands at (0, 0).
public sealed record PointerEvent
{
    public int Finger { get; set; }

    /// In pixels from the bottom left.
    public Vector2 Position { get; set; }
}

/// Follows a finger from its press to its lifting, wherever it goes.
public interface IPointer
{
    void Down(PointerEvent e);

    /// In every frame in which the finger moved.
    void Drag(PointerEvent e);
    void Up(PointerEvent? e);
}
