using System.Numerics;

namespace Draskel.Engine;

/// <summary>What a finger does to a thing on the screen. A new event is at (0, 0).</summary>
public sealed record PointerEvent
{
    public int Finger { get; set; }

    /// <summary>In pixels from the bottom left.</summary>
    public Vector2 Position { get; set; }
}

/// <summary>Follows a finger from its press to its lifting, wherever it goes.</summary>
public interface IPointerHandler
{
    void Down(PointerEvent e);

    /// <summary>Called in every frame in which the finger has moved.</summary>
    void Drag(PointerEvent e);
    void Up(PointerEvent? e);
}
