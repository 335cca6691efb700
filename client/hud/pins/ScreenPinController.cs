using Draskel.Engine.Drawing;

namespace Draskel.Client;

public enum PinState { None, InsideScreen, Close, Far }

/// <summary>A mark on the screen that follows a target in the world. It stands over the target while that is in the picture, and otherwise at the edge of the
/// screen.</summary>
public abstract partial class ScreenPinController : SessionCallbacks
{
    /// <summary>How far off the screen a target's projected place may be, in screens. Without this limit, the place of a target beside the camera would be
    /// infinitely far away.</summary>
    private const float Widest = 10;
    private const float PopSeconds = .5f, UpperRow = 240;

    private Vector2 _shownAt;

    /// <summary>The pin's target was removed.</summary>
    public static Notice<ScreenPinController> OnScreenPinDestroyed { get; } = new();

    public Vector3 TargetWorldOffset { get; init; } = new(0, 2, 0);

    /// <summary>How far a pin at the edge of the screen stands from that edge.</summary>
    public Vector2 ScreenMargin { get; init; } = new(130, 110);

    /// <summary>How far beyond <c>ScreenMargin</c> a target still counts as in the picture.</summary>
    public Vector2 ClampThreshold { get; init; } = new(60, 50);

    /// <summary>The pin's scale at the end of its range, and near its target.</summary>
    public Vector2 MinMaxScale { get; init; } = new(.8f, 1);

    /// <summary>How far away the target may be for the pin's full size, and where the pin's range ends.</summary>
    public Vector2 MinMaxDisplayDistance { get; init; } = new(10, 300);

    /// <summary>The pin belongs to the local player's character.</summary>
    public bool IsLocal { get; init; }
    public FadeGroup CanvasGroup { get; } = new();

    /// <summary>In which direction the target lies, clockwise from straight up, in radians.</summary>
    public float Direction { get; private set; }

    /// <summary>How far the target is from the local player, in units.</summary>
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

    protected EntityView? TargetView { get; private set; }
    protected Node? TargetTransform { get; private set; }
    protected UiRect SelfRectTransform => (UiRect)Node;
    protected UiRect Content { get; } = new("Content", At.Full());

    /// <summary>Holds the icon of a feed's entry that flies into the pin.</summary>
    protected UiRect AnnouncementIconHolder { get; } = new("Icon holder", At.Full());
    protected bool IsTweening { get; private set; }

    /// <summary>Where the target is. Null: there is nothing to follow now.</summary>
    protected virtual Vector3? Target => TargetTransform.OrNone()?.Position;

    /// <summary>A target farther away than this is projected as if it were this near. Otherwise, a target behind the camera would jump to the opposite
    /// side.</summary>
    protected virtual float Horizon => 20;

    /// <summary>Whether the pin is hidden until the icon that flies into it has arrived. False: it is visible all the time.</summary>
    protected virtual bool AppearsWithIcon => true;

    /// <summary>Where the label stands, seen from the pin's disc: toward the middle of the screen, or below the disc under the HUD's upper row.</summary>
    protected virtual Vector2 LabelSide => SelfRectTransform.Anchored.Y > Canvas.Y / 2 - UpperRow ? new(0, 1)
        : SelfRectTransform.Anchored.X < 0 ? new(1, 0)
        : new(-1, 0);

    protected virtual float LabelWidth => 112;

    protected virtual Vector2 Slack => ClampThreshold;

    /// <summary>How far the words over the target are from it.</summary>
    protected virtual Vector3 Over => TargetWorldOffset;

    /// <summary>Whether the player sees the target itself. Then the pin stays over it, even if its words lie outside of the picture.</summary>
    protected virtual bool IsInSight => false;

    /// <summary>False: the pin is hidden, whatever its state.</summary>
    public virtual bool IsDue => true;

    public void SetTargetEntityView(EntityView view)
    {
        TargetView = view;
        TargetTransform = view.Node;
    }

    public void SetTargetTransform(Node target) => TargetTransform = target;

    /// <summary>Flies an icon into the pin from wherever it is. If <c>AppearsWithIcon</c>, the pin is hidden until the icon has arrived.</summary>
    public void TweenIconToPin(UiRect icon, float duration, float delay, Ease ease)
    {
        IsTweening = true;
        Content.Active = !AppearsWithIcon;
        Vector2 min = Corner.Middle, max = Corner.Middle, pivot = Corner.Middle, place = Vector2.Zero;
        var scale = Vector3.One;
        var way = 0f;
        Tweens.To(this, () => way, Fly, 1f, duration).Delay(delay).Ease(ease).OnStart(() =>
        {
            if (!icon.Alive()) return;
            icon.SetParent(AnnouncementIconHolder);
            min = icon.AnchorMin;
            max = icon.AnchorMax;
            pivot = icon.Pivot;
            place = icon.Anchored;
            scale = icon.LocalScale;
        }).OnComplete(() =>
        {
            if (icon.Alive()) icon.Destroy();
            Content.Active = true;
            IsTweening = false;
        });

        void Fly(float now)
        {
            way = now;
            if (!icon.Alive() || icon.Parent != AnnouncementIconHolder) return;
            (icon.AnchorMin, icon.AnchorMax) = (Vector2.Lerp(min, Corner.Middle, now), Vector2.Lerp(max, Corner.Middle, now));
            icon.Pivot = Vector2.Lerp(pivot, Corner.Middle, now);
            icon.Anchored = Vector2.Lerp(place, default, now);
            icon.LocalScale = Vector3.Lerp(scale, Vector3.One, now);
        }
    }

    /// <summary>Builds the pin on a rectangle of its own, as large as its disc.</summary>
    protected UiRect Dress()
    {
        Content.Add(HudParts.Drawing(Paint));
        return new(GetType().Name, At.Size(2 * Pin.Radius, 2 * Pin.Radius))
        {
            this, CanvasGroup, Covered, Content, AnnouncementIconHolder,
        };
    }

    protected void PopIn() => Content.Scale(1, PopSeconds).Ease(Ease.OutBack).From(Vector3.Zero);

    protected virtual void OnStateChanged()
    {
        if (State == PinState.InsideScreen) SwitchToInsideScreenState();
        else if (State == PinState.Close) SwitchToCloseState();
        else if (State == PinState.Far) SwitchToFarState();
    }

    protected virtual void SwitchToInsideScreenState() => CanvasGroup.Alpha = 1;
    protected virtual void SwitchToCloseState() => CanvasGroup.Alpha = 1;
    protected virtual void SwitchToFarState() => CanvasGroup.Alpha = 0;

    /// <summary>Draws the pin while its target is in the picture. <c>centre</c>: right above the target.</summary>
    protected virtual void PaintInside(Painter paint, Vector2 centre) { }
    protected virtual void PaintAtEdge(Painter paint, Vector2 centre) { }

    protected override void OnStarted() => TargetView?.Destroyed.Subscribe(this, () =>
    {
        OnScreenPinDestroyed.Raise(this);
        Node.Destroy();
    });

    protected override void OnViewUpdate(Game game)
    {
        if (!IsLocal) Place();
    }

    protected override void OnFixedStep()
    {
        if (IsLocal) Place();
    }

    private void Place()
    {
        if (GameManager.Instance?.LocalView.OrNone() is not { } player || Target is not { } target || !CameraRig.Game.Alive()) return;
        var own = player.Node.Position;
        Distance = Vector3.Distance(own, target);
        var seen = Project(target);
        var inset = Canvas / 2 - ScreenMargin;
        var held = Vector2.Clamp(seen, -inset, inset);
        var beyond = Vector2.Abs(held - seen);
        if (IsLocal) Cover();
        if (beyond.X <= Slack.X && beyond.Y <= Slack.Y || IsInSight)
        {
            State = PinState.InsideScreen;
            SelfRectTransform.Anchored = seen;
            _shownAt = seen;
            Node.LocalScale = Vector3.One;
            return;
        }

        SelfRectTransform.Anchored = held;
        var away = seen - held;
        Direction = MathF.Atan2(away.X, away.Y);
        AvoidOthers(seen);

        // If the pin was pushed off the screen at the top or bottom, it starts again and moves the other way: up instead of down, or down instead of up.
        if (MathF.Abs(SelfRectTransform.Anchored.Y) > Canvas.Y / 2 - Pin.Radius)
        {
            SelfRectTransform.Anchored = held;
            AvoidOthers(seen with { Y = -seen.Y });
        }
        var (near, range) = (MinMaxDisplayDistance.X, MinMaxDisplayDistance.Y);
        if (Distance >= range)
        {
            State = PinState.Far;
            return;
        }
        State = PinState.Close;
        var share = near < range ? (Distance * Distance - range * range) / (near * near - range * range) : 0;
        Node.LocalScale = new(float.Lerp(MinMaxScale.X, MinMaxScale.Y, Math.Clamp(share, 0, 1)));
    }

    private static Vector2 Canvas => ScreenPinsManager.Instance!.Room;

    /// <summary>Where the player sees the words over the target, measured from the middle of the canvas.</summary>
    private Vector2 Project(Vector3 target)
    {
        var own = GameManager.Instance!.LocalView!.Node.Position;
        var way = target + Over - own;
        if (way.Length() > Horizon) way *= Horizon / way.Length();
        var seen = CameraRig.Game.ToViewport(own + way);
        var flat = new Vector2(seen.X, seen.Y);
        if (flat.Length() > Widest) flat *= Widest / flat.Length();
        return (flat - new Vector2(.5f)) * Canvas;
    }

    /// <summary>Draws the pin. Over a target it is moved by as much as the camera has moved since <c>Place</c>: otherwise, it would tremble.</summary>
    private void Paint(Painter paint, Rect area)
    {
        if (!IsDue || State == PinState.None) return;
        if (State != PinState.InsideScreen)
        {
            PaintAtEdge(paint, area.Centre);
            return;
        }
        var late = Target is { } target && GameManager.Instance?.LocalView.Alive() == true ? Project(target) - _shownAt : default;
        using var steady = paint.Moved(late.X, -late.Y);
        PaintInside(paint, area.Centre);
    }
}
