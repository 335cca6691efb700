using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Whether to show a thing's details: the mouse has rested on it for long enough, or the ring that the player moves with keys is on it.</summary>
internal sealed class HoverDelay
{
    private Vector2 _cursor;
    private float _since;

    public bool HasMoved { get; private set; }

    /// <summary>True in the one frame in which the mouse has rested for long enough, and in every frame while the ring that the player moves with keys is on
    /// something.</summary>
    public bool IsDue { get; private set; }

    /// <summary>Called in each frame. <c>isBusy</c>: the thing under the mouse moves or is held.</summary>
    public void Follow(bool isBusy)
    {
        HasMoved = Fingers.Cursor != _cursor;
        _cursor = Fingers.Cursor;
        var before = _since;
        _since = HasMoved || isBusy ? 0 : _since + Clock.Delta;
        IsDue = !isBusy && (Keys.Pointed != null || Fingers.MovedSincePress && before < Tooltip.Rest && _since >= Tooltip.Rest);
    }
}
