using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Reads the mouse buttons, and the finger on a touch screen that moves the cursor. If the system reports each press and release, a frame gets only one
/// of each button, so that none is lost.</summary>
internal sealed class WindowMouse : IDisposable
{
    /// <summary>Null: <c>ShortPresses</c> hears the buttons.</summary>
    private readonly X11MouseEvents? _events = X11MouseEvents.TryOpen();
    private readonly Queue<bool> _leftButton = [], _rightButton = [], _finger = [];
    private bool _isTouched, _isInFront;

    /// <summary>Call it once in each frame, after <c>input</c> has the place of the cursor.</summary>
    public void Read(WindowInput input)
    {
        if (_events == null)
        {
            input.LeftButton = ShortPresses.IsDown(MouseButton.Left);
            input.RightButton = ShortPresses.IsDown(MouseButton.Right);
            return;
        }
        ReadFinger(input);

        // Presses outside of the window aren't meant for the game.
        while (_events.Next(out var button, out var isDown))
        {
            if (button == X11MouseEvents.Finger) _finger.Enqueue(isDown);
            else if (button is 1 or 3 && (!isDown || Raylib.IsCursorOnScreen())) (button == 1 ? _leftButton : _rightButton).Enqueue(isDown);
        }
        if (_leftButton.TryDequeue(out var left)) input.LeftButton = left;
        if (_rightButton.TryDequeue(out var right)) input.RightButton = right;
        if (HasLeft()) LetGo(input);
    }

    public void Dispose() => _events?.Dispose();

    /// <summary>Reads the finger that moves the cursor. It counts one frame after it was heard: only then does the window know where it is. The graphics library
    /// itself reports no fingers.</summary>
    private void ReadFinger(WindowInput input)
    {
        if (_finger.TryDequeue(out var isDown)) _isTouched = isDown && Raylib.IsCursorOnScreen();
        input.Touches.Clear();
        if (_isTouched) input.Touches.Add(new(0, input.Mouse));
    }

    /// <summary>Whether another window has come to the front since the last frame.</summary>
    private bool HasLeft()
    {
        var wasInFront = _isInFront;
        _isInFront = Raylib.IsWindowFocused();
        return wasInFront && !_isInFront;
    }

    /// <summary>Releases the buttons when another window comes to the front: on a Wayland desktop, only that window may hear the release, and the character would go
    /// on shooting until the player comes back.</summary>
    private void LetGo(WindowInput input)
    {
        _leftButton.Clear();
        _rightButton.Clear();
        input.LeftButton = input.RightButton = false;
    }
}
