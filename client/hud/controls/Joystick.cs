namespace Draskel.Client;

/// A stick on the screen. Fingers push it; so do keys and the mouse, where there are any.
public class Joystick : Component, IPointer
{
    const float LongestSwipe = .2f, ShortestPush = .5f, NoDirection = 1e-5f;

    double pressedAt;
    bool isLocked, hasLeftDeadZone;

    /// Length at which the stick still counts as standing still, from 0 to 1.
    public float DeadZone { get; init; }

    /// 1 long at most.
    public Vector2 Direction { get; private set; }

    /// Flicked, in this frame only.
    public bool HasSwiped { get; private set; }
    public Vector2 SwipeDirection { get; private set; }

    public Notice OnPointerDownEvent { get; } = new();
    public Notice OnPointerUpEvent { get; } = new();

    public void Down(PointerEvent e)
    {
        (pressedAt, isLocked, hasLeftDeadZone) = (Clock.Time, false, false);
        Drag(e);
        OnPointerDownEvent.Raise();
    }

    public void Drag(PointerEvent e)
    {
        if (isLocked) return;
        var rect = (UiRect)Node;
        if (rect.ScreenToLocal(e.Position, out var at)) Push(at / (rect.Size / 2));
    }

    public void Up(PointerEvent? e)
    {
        HasSwiped = Fingers.TouchCount > 0 && Clock.Time - pressedAt <= LongestSwipe && Direction.Length() > ShortestPush;
        if (HasSwiped) SwipeDirection = Direction;
        (Direction, pressedAt) = (Vector2.Zero, 0);
        OnPointerUpEvent.Raise();
    }

    /// As a finger would that moved this far from the middle.
    public void Push(Vector2 way)
    {
        var length = way.Length();
        if (length > DeadZone) hasLeftDeadZone = true;
        Direction = length > 1 ? way / length : length <= DeadZone && !hasLeftDeadZone || length < NoDirection ? Vector2.Zero : way;
    }

    /// Back to the middle until the finger is lifted.
    public void HardReset() => (Direction, isLocked) = (Vector2.Zero, true);

    protected override void OnLateFrame() => HasSwiped = false;
}
