using System.Numerics;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Reads the mouse, and the fingers on a touch screen. If the system reports each press and release, a frame gets only one of each button, so that none is
/// lost.</summary>
internal sealed class WindowMouse : IDisposable
{
    /// <summary>Null: <c>ShortPresses</c> hears buttons and fingers.</summary>
    private readonly X11MouseEvents? _events = X11MouseEvents.TryOpen();
    private readonly Queue<bool> _leftButton = [], _rightButton = [];
    private readonly FingerQueue _fingers = ShortPresses.Fingers;
    private bool _isInFront;

    /// <summary>From the window's top left. The cursor is the mouse, or where the first finger was last.</summary>
    private Vector2 _mouse, _cursor;

    /// <summary>Call it once in each frame, after <c>input</c> has the window's size.</summary>
    public void Read(WindowInput input)
    {
        if (_events == null)
        {
            input.LeftButton = ShortPresses.IsDown(MouseButton.Left);
            input.RightButton = ShortPresses.IsDown(MouseButton.Right);
        }
        else ReadEvents(_events, input);

        var wasInFront = _isInFront;
        _isInFront = Raylib.IsWindowFocused();
        if (wasInFront && !_isInFront) LetGo(input);
        else if (_isInFront && !wasInFront) _events?.HearFingers();
        _fingers.Read(input.Touches);
        ReadCursor(input);
    }

    public void Dispose() => _events?.Dispose();

    private void ReadEvents(X11MouseEvents events, WindowInput input)
    {
        // Presses outside of the window aren't meant for the game.
        while (events.Next(_fingers, out var button, out var isDown))
            if (button is 1 or 3 && (!isDown || Raylib.IsCursorOnScreen())) (button == 1 ? _leftButton : _rightButton).Enqueue(isDown);
        if (_leftButton.TryDequeue(out var left)) input.LeftButton = left;
        if (_rightButton.TryDequeue(out var right)) input.RightButton = right;
    }

    /// <summary>Turns all places into pixels from the bottom left. The first finger takes the cursor along.</summary>
    private void ReadCursor(WindowInput input)
    {
        var mouse = Raylib.GetMousePosition();
        if (input.Touches.Count > 0) _cursor = input.Touches[0].Position;
        else if (mouse != _mouse) _cursor = mouse;
        _mouse = mouse;
        input.Mouse = FromBelow(_cursor, input);
        for (var i = 0; i < input.Touches.Count; i++)
            input.Touches[i] = input.Touches[i] with { Position = FromBelow(input.Touches[i].Position, input) };
    }

    /// <summary>Returns a position in pixels from the bottom left. <c>place</c>: in the system's points from the top left; a point may be several pixels
    /// wide.</summary>
    private static Vector2 FromBelow(Vector2 place, WindowInput input)
    {
        place *= input.Window.Y / Math.Max(1, Raylib.GetScreenHeight());
        return new(place.X, input.Window.Y - place.Y);
    }

    /// <summary>Releases the buttons and lifts all fingers when another window comes to the front: on a Wayland desktop, only that window may hear the release, and the
    /// character would go on shooting until the player comes back.</summary>
    private void LetGo(WindowInput input)
    {
        _fingers.Clear();
        _leftButton.Clear();
        _rightButton.Clear();
        input.LeftButton = input.RightButton = false;
    }
}
