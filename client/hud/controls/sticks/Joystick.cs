namespace Draskel.Client;

public enum AxisOptions { Both = 0, Horizontal = 1, Vertical = 2 }

/// <summary>A stick on the screen: turns a press and drag on its round background into a direction. Before snapping, the direction is 1 long at most.</summary>
public class Joystick : Component, IPointerHandler
{
    private const float LongestSwipeSeconds = .2f, ShortestSwipe = .5f, NoLength = 1e-5f;

    /// <summary>Half the width of one of the eight directions to which a stick can snap, in degrees.</summary>
    private const float HalfSector = 22.5f;

    private float _timePressed;
    private bool _needsToRelease, _hasExceededDeadZone;

    public required UiRect Background { get; init; }
    public required UiRect Handle { get; init; }

    /// <summary>How far the handle travels, as a share of the background's radius.</summary>
    public float HandleRange { get; set => field = Math.Abs(value); } = 1;

    /// <summary>How far a finger has to push the stick before it counts, as a share of the background's radius. From then on, shorter pushes of the same press
    /// count, too.</summary>
    public float DeadZone { get; set => field = Math.Abs(value); }
    public AxisOptions AxisOptions { get; set; }
    public bool SnapX { get; set; }
    public bool SnapY { get; set; }

    /// <summary>How far the stick is pushed, before snapping. It stays as it is while the stick is switched off.</summary>
    public Vector2 Input { get; set; }

    public float Horizontal => SnapX ? Snap(Input.X, isOffAxis: AngleFromUp is < HalfSector or > 180 - HalfSector) : Input.X;
    public float Vertical => SnapY ? Snap(Input.Y, isOffAxis: AngleFromUp is > 90 - HalfSector and < 90 + HalfSector) : Input.Y;
    public Vector2 Direction => new(Horizontal, Vertical);

    /// <summary>The finger that has pressed the stick last.</summary>
    public int HeldBy { get; private set; }

    /// <summary>The stick was flicked in this frame.</summary>
    public bool HasSwiped { get; private set; }
    public Vector2 SwipeDirection { get; private set; }

    public Notice OnPointerDownEvent { get; } = new();
    public Notice OnPointerUpEvent { get; } = new();
    public Notice OnDragEvent { get; } = new();
    public Notice<Vector2> OnSwipe { get; } = new();

    protected UiRect BaseRect => (UiRect)Node;
    protected Vector2 Radius => Background.Size / 2;

    private float AngleFromUp => float.RadiansToDegrees(Math.Abs(MathF.Atan2(Input.X, Input.Y)));

    public virtual void OnPointerDown(PointerEvent e)
    {
        _timePressed = Clock.Time;
        _needsToRelease = false;
        _hasExceededDeadZone = false;
        HeldBy = e.Finger;
        OnDrag(e);
        OnPointerDownEvent.Raise();
    }

    public void OnDrag(PointerEvent e)
    {
        if (_needsToRelease || !Background.ScreenToLocal(e.Position, out var fromCentre)) return;
        var axes = new Vector2(AxisOptions == AxisOptions.Vertical ? 0 : 1, AxisOptions == AxisOptions.Horizontal ? 0 : 1);
        Input = fromCentre / Radius * axes;
        var magnitude = Input.Length();
        HandleInput(magnitude, magnitude > NoLength ? Input / magnitude : Vector2.Zero);
        Handle.Anchored = Input * Radius * HandleRange;
        OnDragEvent.Raise();
    }

    /// <summary><c>e</c>: null if code lets the stick go, not a finger.</summary>
    public virtual void OnPointerUp(PointerEvent? e = null)
    {
        // Only fingers flick: a mouse button that is let go quickly has no such meaning.
        if (Fingers.TouchCount > 0 && Clock.Time - _timePressed <= LongestSwipeSeconds && Input.Length() > ShortestSwipe)
        {
            OnSwipe.Raise(Input);
            HasSwiped = true;
            SwipeDirection = Input;
        }
        Input = Vector2.Zero;
        Handle.Anchored = Vector2.Zero;
        _timePressed = 0;
        OnPointerUpEvent.Raise();
    }

    /// <summary>Puts the handle back to the middle, where it stays until the stick is pressed again.</summary>
    public virtual void HardReset()
    {
        Input = Vector2.Zero;
        Handle.Anchored = Vector2.Zero;
        _needsToRelease = true;
    }

    /// <summary>The pixel at which a finger pushes the stick this far.</summary>
    public Vector2 ScreenPointOf(Vector2 push) => UiCamera.ToScreen(Background.ToWorld(new(push * Radius, 0)));

    /// <summary>Where the background has to be anchored to lie under this pixel.</summary>
    public Vector2 ScreenPointToAnchoredPosition(Vector2 screen) =>
        BaseRect.ScreenToLocal(screen, out var local) ? local + (BaseRect.Pivot - Background.AnchorMax) * BaseRect.Size : Vector2.Zero;

    void IPointerHandler.Down(PointerEvent e) => OnPointerDown(e);
    void IPointerHandler.Drag(PointerEvent e) => OnDrag(e);
    void IPointerHandler.Up(PointerEvent? e) => OnPointerUp(e);

    protected virtual void HandleInput(float magnitude, Vector2 normalised)
    {
        _hasExceededDeadZone |= magnitude > DeadZone;
        if (!_hasExceededDeadZone) Input = Vector2.Zero;
        else if (magnitude > 1) Input = normalised;
    }

    /// <summary>Pulls the background along with a finger that is more than <c>threshold</c> away from its middle. Only some kinds of sticks do so.</summary>
    protected void Follow(float magnitude, Vector2 normalised, float threshold)
    {
        if (magnitude > threshold) Background.Anchored += normalised * (magnitude - threshold) * Radius;
    }

    protected override void OnStarted()
    {
        if (Node.InParents<Canvas>() == null) Log.Error("The Joystick is not placed inside a canvas", Node);
        Background.Pivot = Handle.AnchorMin = Handle.AnchorMax = Handle.Pivot = Corner.Middle;
        Handle.Anchored = Vector2.Zero;
    }

    protected override void OnEnabled() => UIScreen.OnOpen.Subscribe(this, OnScreenOpened);
    protected override void OnDisabled() => UIScreen.OnOpen.Unsubscribe(OnScreenOpened);
    protected override void OnLateFrame() => HasSwiped = false;

    private void OnScreenOpened(UIScreen screen) => HardReset();

    private float Snap(float value, bool isOffAxis) => AxisOptions == AxisOptions.Both && isOffAxis ? 0 : Math.Sign(value);
}
