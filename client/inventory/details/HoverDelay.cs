using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Whether the mouse, or the ring of the keys, has rested on a thing for long enough to show its details.
sealed class HoverDelay
{
    Vector2 cursor;
    float since;

    public bool HasMoved { get; private set; }

    /// True in one frame after the mouse has come to rest, and in every frame while the ring is on something.
    public bool IsDue { get; private set; }

    /// Called in each frame. `isBusy`: the thing under the mouse moves or is held.
    public void Follow(bool isBusy)
    {
        HasMoved = Fingers.Cursor != cursor;
        cursor = Fingers.Cursor;
        var before = since;
        since = HasMoved || isBusy ? 0 : since + Clock.Delta;
        IsDue = !isBusy && (Keys.Pointed != null || Fingers.MovedSincePress && before < Tooltip.Rest && since >= Tooltip.Rest);
    }
}
