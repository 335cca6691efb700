using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// Whether the player has stayed on a thing for long enough to want its details: with the mouse, or with the ring of the keys.
sealed class HoverDelay
{
    Vector2 cursor;
    float since;

    public bool HasMoved { get; private set; }

    /// True once for the mouse, and all the time for the ring.
    public bool IsDue { get; private set; }

    /// Once a frame. Busy: what lies under the mouse moves or is held.
    public void Follow(bool isBusy)
    {
        HasMoved = Fingers.Cursor != cursor;
        cursor = Fingers.Cursor;
        var before = since;
        since = HasMoved || isBusy ? 0 : since + Clock.Delta;
        IsDue = !isBusy && (Keys.Pointed != null || Fingers.MovedSincePress && before < Tooltip.Rest && since >= Tooltip.Rest);
    }
}
