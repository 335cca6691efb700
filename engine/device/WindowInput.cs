using System.Numerics;

namespace Draskel.Engine;

/// <summary>The player's input and the state of the window in one frame. The window fills the same object again for each frame; tests fill one of their
/// own.</summary>
public sealed class WindowInput
{
    /// <summary>The window's size in pixels.</summary>
    public Vector2 Window { get; set; } = new(1920, 1080);

    /// <summary>False: the player has left the game, as on a phone, and may never come back. On desktops this is only so when the game ends.</summary>
    public bool Focused { get; set; } = true;

    /// <summary>In pixels from the bottom left.</summary>
    public Vector2 Mouse { get; set; }
    public bool LeftButton { get; set; }
    public bool RightButton { get; set; }
    public float Wheel { get; set; }
    public List<Touch> Touches { get; } = [];

    /// <summary>The keys that count as down in this frame. <c>KeyPressQueue</c> keeps some presses for a later frame.</summary>
    public HashSet<Key> Keys { get; } = [];

    /// <summary>The labels of keys that are labelled otherwise than <c>Key</c> names them, as on a French keyboard.</summary>
    public Dictionary<Key, string> Printed { get; } = [];

    /// <summary>Letters that were typed, in order.</summary>
    public List<char> Typed { get; } = [];
}

/// <summary>A finger on a touch screen, in pixels from the bottom left.</summary>
public readonly record struct Touch(int Index, Vector2 Position);

public enum Key
{
    None,
    A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
    D0, D1, D2, D3, D4, D5, D6, D7, D8, D9,
    F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12,
    Up, Down, Left, Right, Space, Enter, Tab, Escape, Backspace, Delete, Home, End, PageUp, PageDown,
    Shift, Control, Alt,
}
