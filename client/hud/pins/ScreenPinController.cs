using Draskel.Engine.Drawing;

namespace Draskel.Client;

public enum PinState { NONE, INSIDE_SCREEN, CLOSE, FAR }

/// Follows one thing of the raid: over it while it is in the picture, at the edge of the screen while it isn't.
public abstract class ScreenPinController : SessionCallbacks
{
    /// In screens. What stands beside the camera is thrown to infinity.
    const float Widest = 10;
    const float PopSeconds = .5f, UpperRow = 240;

    /// Of a pin's search for a free place: how many are left when it stops stepping aside.
    const int PatientRounds = 4;

    /// The player's own figure, and what hangs over it, from his head.
    static readonly At figure = At.Middle(0, -40, 130, 180);

    Vector2 shownAt;

    /// Its target has gone.
    public static Notice<ScreenPinController> OnScreenPinDestroyed { get; } = new();

    public Vector3 TargetWorldOffset { get; init; } = new(0, 2, 0);

    /// From the edges of the screen.
    public Vector2 _screenMargin { get; init; } = new(130, 110);

    /// So far beyond that margin it still counts as in the picture.
    public Vector2 _clampThreshold { get; init; } = new(60, 50);

    /// How large it is at the end of its range, and near by.
    public Vector2 _minMaxScale { get; init; } = new(.8f, 1);

    /// Near, and the end of its range.
    public Vector2 _minMaxDisplayDistance { get; init; } = new(10, 300);

    /// The player's own.
    public bool isLocal { get; init; }
    public Group _canvasGroup { get; } = new();

    /// Clockwise from straight up, in radians.
    public float Direction { get; private set; }

    /// From the local player, in units.
    public float Distance { get; private set; }

    public PinState State
    {
        get;
        private set
        {
            if (field == value) return;
            field = value;
            OnStateChanged();
        }
    }

    protected EntityView? _targetView { get; private set; }
    protected Node? _targetTransform { get; private set; }
    protected UiRect _selfRectTransform => (UiRect)Node;
    protected UiRect _content { get; } = new("Content", At.Full());

    /// All that it hides, with its words.
    public UiRect Covered { get; } = new("Covered", At.Size(0, 0));

    /// A card of the feed flies its icon into it.
    protected UiRect _announcementIconHolder { get; } = new("Icon holder", At.Full());
    protected bool _isTweening { get; private set; }

    /// Where the thing is. None: there is nothing to follow now.
    protected virtual Vector3? Target => _targetTransform.OrNone()?.Position;

    /// What lies farther away is taken to be so near, or things behind the player would change sides.
    protected virtual float Horizon => 20;

    /// It is new with the news whose icon it takes. One that was there before stays while that flies.
    protected virtual bool AppearsWithIcon => true;

    /// What is written by the disc stands on the side toward the middle of the screen, and below it under the HUD's upper row.
    protected virtual Vector2 LabelSide => _selfRectTransform.Anchored.Y > Canvas.Y / 2 - UpperRow ? new(0, 1)
        : _selfRectTransform.Anchored.X < 0 ? new(1, 0) : new(-1, 0);

    protected virtual float LabelWidth => 112;

    /// The player sees it, though what hangs over it may stand outside of the picture: nothing has to point there.
    protected virtual bool IsInSight => false;

    /// Off: it isn't shown, whatever its state.
    public virtual bool IsDue => true;

    public void SetTargetEntityView(EntityView view) => (_targetView, _targetTransform) = (view, view.Node);
    public void SetTargetTransform(Node target) => _targetTransform = target;

    /// A rectangle with its lower left and its upper right corner, in the world.
    public static (Vector2 Min, Vector2 Max) GetWorldRect(UiRect rect)
    {
        var corners = rect.Corners();
        return (new(corners[0].X, corners[0].Y), new(corners[2].X, corners[2].Y));
    }

    /// Penetration: how far the pin has to move towards the middle of the screen until it is clear of the other, on either axis.
    public static bool RectOverlaps(UiRect avoided, UiRect pin, out Vector2 penetration, float screenX, float screenY)
    {
        var (a, b) = (GetWorldRect(avoided), GetWorldRect(pin));
        penetration = Vector2.Min(a.Max, b.Max) - Vector2.Max(a.Min, b.Min);
        if (penetration.X <= 0 || penetration.Y <= 0) return false;
        penetration.X += Math.Max(0, screenX > 0 ? b.Min.X - a.Min.X : a.Max.X - b.Max.X);
        penetration.Y += Math.Max(0, screenY > 0 ? b.Min.Y - a.Min.Y : a.Max.Y - b.Max.Y);
        return true;
    }

    /// Takes an icon over, wherever it is, and shows itself when that has landed.
    public void TweenIconToPin(UiRect icon, float duration, float delay, Ease ease)
    {
        _isTweening = true;
        _content.Active = !AppearsWithIcon;
        var (min, max, pivot, place, scale) = (Corner.Middle, Corner.Middle, Corner.Middle, Vector2.Zero, Vector3.One);
        var way = 0f;
        Tweens.To(this, () => way, Fly, 1f, duration).Delay(delay).Ease(ease).OnStart(() =>
        {
            if (!icon.Alive()) return;
            icon.SetParent(_announcementIconHolder);
            (min, max, pivot, place, scale) = (icon.AnchorMin, icon.AnchorMax, icon.Pivot, icon.Anchored, icon.LocalScale);
        }).OnComplete(() =>
        {
            if (icon.Alive()) icon.Destroy();
            _content.Active = true;
            _isTweening = false;
        });

        void Fly(float now)
        {
            way = now;
            if (!icon.Alive() || icon.Parent != _announcementIconHolder) return;
            (icon.AnchorMin, icon.AnchorMax) = (Vector2.Lerp(min, Corner.Middle, now), Vector2.Lerp(max, Corner.Middle, now));
            (icon.Pivot, icon.Anchored) = (Vector2.Lerp(pivot, Corner.Middle, now), Vector2.Lerp(place, default, now));
            icon.LocalScale = Vector3.Lerp(scale, Vector3.One, now);
        }
    }

    /// On a rectangle of its own, not larger than its disc.
    protected UiRect Dress()
    {
        _content.Add(HudParts.Drawing(Paint));
        return new(GetType().Name, At.Size(2 * Pin.Radius, 2 * Pin.Radius))
        {
            this, _canvasGroup, Covered, _content, _announcementIconHolder,
        };
    }

    protected void PopIn() => _content.Scale(1, PopSeconds).Ease(Ease.OutBack).From(Vector3.Zero);

    protected virtual void OnStateChanged()
    {
        if (State == PinState.INSIDE_SCREEN) SwitchToInsideScreenState();
        else if (State == PinState.CLOSE) SwitchToCloseState();
        else if (State == PinState.FAR) SwitchToFarState();
    }

    protected virtual void SwitchToInsideScreenState() => _canvasGroup.Alpha = 1;
    protected virtual void SwitchToCloseState() => _canvasGroup.Alpha = 1;
    protected virtual void SwitchToFarState() => _canvasGroup.Alpha = 0;

    /// Centre: right above the thing.
    protected virtual void PaintInside(Painter paint, Vector2 centre) { }
    protected virtual void PaintAtEdge(Painter paint, Vector2 centre) { }

    protected override void OnStarted() => _targetView?.Destroyed.Subscribe(this, () =>
    {
        OnScreenPinDestroyed.Raise(this);
        Node.Destroy();
    });

    protected override void OnViewUpdate(Game game)
    {
        if (!isLocal) Place();
    }

    protected override void OnFixedStep()
    {
        if (isLocal) Place();
    }

    void Place()
    {
        if (GameManager.Instance?.LocalView.OrNone() is not { } player || Target is not { } target || !CameraRig.Game.Alive()) return;
        var own = player.Node.Position;
        Distance = Vector3.Distance(own, target);
        var seen = Project(target);
        var inset = Canvas / 2 - _screenMargin;
        var held = Vector2.Clamp(seen, -inset, inset);
        var beyond = Vector2.Abs(held - seen);
        if (isLocal) Cover();
        if (beyond.X <= _clampThreshold.X && beyond.Y <= _clampThreshold.Y || IsInSight)
        {
            State = PinState.INSIDE_SCREEN;
            (_selfRectTransform.Anchored, shownAt, Node.LocalScale) = (seen, seen, Vector3.One);
            return;
        }

        _selfRectTransform.Anchored = held;
        var away = seen - held;
        Direction = MathF.Atan2(away.X, away.Y);
        AvoidOthers(seen);

        // Where too much stands on that side of the edge, it makes room for itself the other way.
        if (MathF.Abs(_selfRectTransform.Anchored.Y) > Canvas.Y / 2 - Pin.Radius)
        {
            _selfRectTransform.Anchored = held;
            AvoidOthers(seen with { Y = -seen.Y });
        }
        var (near, range) = (_minMaxDisplayDistance.X, _minMaxDisplayDistance.Y);
        if (Distance >= range)
        {
            State = PinState.FAR;
            return;
        }
        State = PinState.CLOSE;
        var share = near < range ? (Distance * Distance - range * range) / (near * near - range * range) : 0;
        Node.LocalScale = new(float.Lerp(_minMaxScale.X, _minMaxScale.Y, Math.Clamp(share, 0, 1)));
    }

    static Vector2 Canvas => ScreenPinsManager.Instance!.Room;

    /// From the middle of the canvas.
    Vector2 Project(Vector3 target)
    {
        var own = GameManager.Instance!.LocalView!.Node.Position;
        var way = target + TargetWorldOffset - own;
        if (way.Length() > Horizon) way *= Horizon / way.Length();
        var seen = CameraRig.Game.ToViewport(own + way);
        var flat = new Vector2(seen.X, seen.Y);
        if (flat.Length() > Widest) flat *= Widest / flat.Length();
        return (flat - new Vector2(.5f)) * Canvas;
    }

    /// Off whatever else stands there, towards the middle of the screen. Behind one thing there may be another.
    void AvoidOthers(Vector2 seen)
    {
        var (parts, rounds) = (ScreenPinsManager.Instance!.UIElementsToAvoid, 8);
        Cover();
        for (var hasMoved = true; hasMoved && rounds > 0; rounds--)
        {
            hasMoved = false;
            for (var i = 0; i < parts.Count; i++)
            {
                if (!parts[i].ActiveInTree || !RectOverlaps(parts[i], Covered, out var depth, seen.X, seen.Y)) continue;
                Move(depth.X < depth.Y ? new(seen.X > 0 ? -depth.X : depth.X, 0) : new(0, seen.Y > 0 ? -depth.Y : depth.Y));
                hasMoved = true;
            }
            if (isLocal) continue;
            hasMoved |= AvoidEarlierPins(seen) | AvoidPlayer();

            // Between two things side by side there may be no room: then it goes past both.
            foreach (var part in ScreenPinsManager.Instance!.Middle) hasMoved |= rounds > PatientRounds ? StepAside(part) : GoPast(part, seen);
        }
    }

    /// They stack towards the middle: below each other, or side by side under the HUD's upper row.
    bool AvoidEarlierPins(Vector2 seen)
    {
        var hasMoved = false;
        foreach (var node in Node.Parent!.Children)
        {
            if (node == Node) break;
            if (node.Get<ScreenPinController>() is not { State: PinState.CLOSE, isLocal: false, IsDue: true } other || !node.Active) continue;
            if (!RectOverlaps(other.Covered, Covered, out var depth, seen.X, seen.Y)) continue;
            Move(LabelSide.Y == 0 ? new(0, seen.Y > 0 ? -depth.Y : depth.Y) : new(seen.X > 0 ? -depth.X : depth.X, 0));
            hasMoved = true;
        }
        return hasMoved;
    }

    /// The camera leads the aim, which can bring the player's own figure under a pin.
    bool AvoidPlayer() =>
        ScreenPinsManager.Instance!.GetSquadPin(GameManager.Instance!.LocalView!)?.Covered is { } own && StepAside(own);

    bool StepAside(UiRect avoided)
    {
        if (!avoided.ActiveInTree || !RectOverlaps(avoided, Covered, out _, 0, 0)) return false;
        var (other, pin) = (GetWorldRect(avoided), GetWorldRect(Covered));
        var (toRight, toLeft) = (other.Max.X - pin.Min.X, pin.Max.X - other.Min.X);
        Move(new(toRight < toLeft ? toRight : -toLeft, 0));
        return true;
    }

    bool GoPast(UiRect avoided, Vector2 seen)
    {
        if (!avoided.ActiveInTree || !RectOverlaps(avoided, Covered, out var depth, seen.X, seen.Y)) return false;
        Move(new(0, seen.Y > 0 ? -depth.Y : depth.Y));
        return true;
    }

    void Move(Vector2 way)
    {
        _selfRectTransform.Anchored += way * ScreenPinsManager.UnitsOfCanvas;
        Cover();
    }

    /// Where its label stands depends on where it is.
    protected void Cover()
    {
        var (side, width) = (LabelSide, LabelWidth);
        Covered.Place(isLocal ? figure : side.Y == 0 ? At.Middle(side.X * width / 2, 0, width + 2 * Pin.Reach, 2 * Pin.Reach)
            : At.Middle(0, -26, MathF.Max(width, 120), 104 + Pin.Reach));
    }

    /// The camera has moved since the pin was placed: what hangs over somebody would tremble.
    void Paint(Painter paint, Rect area)
    {
        if (!IsDue || State == PinState.NONE) return;
        if (State != PinState.INSIDE_SCREEN)
        {
            PaintAtEdge(paint, area.Centre);
            return;
        }
        var late = Target is { } target && GameManager.Instance?.LocalView.Alive() == true ? Project(target) - shownAt : default;
        using var steady = paint.Moved(late.X, -late.Y);
        PaintInside(paint, area.Centre);
    }
}
