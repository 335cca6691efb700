using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using static Draskel.Client.AnnouncementFeedUI;

namespace Draskel.Client;

/// <summary>Shows where a mate is, how he is, and what he is busy with. The local player has such a pin, too, which shows only what he is busy with and what he
/// calls out.</summary>
public sealed class SquadScreenPinController : PlayerPinController
{
    private const float FlightDelay = 3, FlightSeconds = 1.5f, HeadToFeet = 172;

    /// <summary>The area that words over the player's own head need. While they stand at his feet, the area is larger, so that they don't jump up and
    /// down.</summary>
    private static readonly At Words = At.Middle(0, 0, 200, 44), WordsWithRoom = At.Middle(0, 20, 200, 84);

    private readonly ReloadingFeedbackView _reloadingFeedback = new();
    private LastStand _fall;
    private Vector3? _door;

    /// <summary>Whether the local player is inside a building. Read together with <c>_door</c>: otherwise, a player who walks out would read for a moment that
    /// his mate outdoors is "inside".</summary>
    private bool _isPlayerInside;
    private string _channelingFeedback = "";

    /// <summary>Whether the words about the player stand at his feet, because the HUD covers the place over his head. That happens while he aims towards the
    /// lower edge of the screen: the camera looks ahead, so he stands near the upper edge.</summary>
    public bool IsLow { get; private set; }

    /// <summary>Whether the words that say what the player is busy with are hidden, because a hint stands at their place.</summary>
    public bool IsSilent { get; private set; }

    /// <summary>The area of the words that say what the player is busy with, or what he calls out. Names of mates that would overlap it are hidden.</summary>
    private readonly UiRect _said = new UiRect("Said", At.Size(190, 48)).Inactive();
    private bool _isUponSaid;

    public override bool IsDue => base.IsDue && !_isUponSaid;

    protected override bool ShowsBark => true;
    protected override bool AppearsWithIcon => false;

    /// <summary>How far outside of the picture a mate may be before his pin moves to the edge of the screen. 0 for a mate who is down: at the edge, no button
    /// covers the ring that counts his last seconds.</summary>
    protected override Vector2 Slack => IsDown ? default : base.Slack;
    protected override Vector3 Over => _door == null && (IsDown || IsDead) ? LastStandTimerView.OverFallen : base.Over;
    protected override float LabelWidth => Pin.WidthOfLabel(Pseudo, BarkDisplayer.IsShown ? BarkDisplayer.Prompt : "");
    protected override bool IsBusy => _channelingFeedback.Length + _reloadingFeedback.Text.Length > 0;

    /// <summary>A mate in another building can't be reached in a straight line, so the pin points to the door.</summary>
    protected override Vector3? Target => _door ?? base.Target;

    /// <summary>False for a mate who is down: his pin moves to the edge when needed, so that his last seconds can always be read.</summary>
    protected override bool IsInSight => _door == null && !IsDown && base.IsInSight;

    private int Sign => IsLost ? Icon.Skull
        : IsDead ? Icon.Heart
        : _door != null && !_isPlayerInside ? Icon.House
        : Icon.Person;
    private bool IsDown => _fall.IsActive && !_fall.IsGettingUp && !IsDead;

    public static SquadScreenPinController Build(EntityView view, bool isLocal)
    {
        var pin = new SquadScreenPinController { TargetWorldOffset = new(0, 2.4f, 0), IsLocal = isLocal };
        pin.Dress(view).Add(pin._said);
        return pin;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        AnnouncementFeedUI.OnFeedInfoDisplayed.Subscribe(this, (subject, type, entry) =>
        {
            if (type == TypeFeedInfo.AllyDown && subject == Entity && entry is AnnouncementFeedInfo news)
                TweenIconToPin(news.Icon, FlightSeconds, FlightDelay, Ease.InOutCubic);
        });
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Verified;
        frame.TryGet(Entity, out _fall);
        _door = IsLocal ? null : DoorBetween(frame);
        _isPlayerInside = frame.TryGet(Q.Me, out PlayerLink own) && !own.Interior.IsNone;
        _channelingFeedback = _fall.IsRecovering && IsDown ? "REVIVING..." : IsHealing(frame) ? "HEALING..." : "";
        _reloadingFeedback.Follow(frame, Entity);
        base.OnViewUpdate(game);
        if (!IsLocal)
        {
            _isUponSaid = State == PinState.InsideScreen && GameManager.Instance?.LocalView is { } player && IsUponWordsOf(player);
            return;
        }
        Covered.Place(IsLow ? WordsWithRoom : Words);
        IsLow = ScreenPinsManager.Instance!.IsCovered(Covered);
        IsSilent = !IsLow && IsUponHint;
        var showsWork = IsBusy && !IsSilent && !IsDown && !IsDead;
        _said.Active = BarkDisplayer.IsShown || showsWork;
        _said.Anchored = new(0, IsLow ? -HeadToFeet : 0);
        Cover();
    }

    private bool IsUponWordsOf(EntityView player) =>
        ScreenPinsManager.Instance!.GetSquadPin(player)?._said is { Active: true } words && RectOverlaps(words, Covered, out _, 0, 0);

    protected override void PaintInside(Painter paint, Vector2 centre)
    {
        var head = centre;
        if (!IsLocal && IsDead) PaintDead(paint, centre);
        else if (!IsLocal && !IsDown && _door == null) PaintPlate(paint, centre, Theme.Own);
        else if (!IsLocal && _door != null && GameManager.Instance?.LocalView is not { IsBehind: true }) PaintAtDoor(paint, centre);

        // The words begin above the name's plate, or above the ring that counts the last seconds.
        if (!IsLocal || IsDown) head.Y -= OverPlate;
        else if (IsLow) head.Y += HeadToFeet;

        var reload = _reloadingFeedback;
        var canShoot = !IsDown && !IsDead;
        if (!IsSilent && _channelingFeedback.Length > 0) Word(_channelingFeedback, Gradient(GameSettings.ColorGradientType.Health));
        else if (!IsSilent && canShoot && reload.Text.Length > 0) Word(reload.Text, Gradient(reload.Gradient));
        BarkDisplayer.Paint(paint, head - new Vector2(0, 8));

        void Word(string text, Ramp color)
        {
            Pin.DrawWords(paint, head, text, color);
            head.Y -= OverWords;
        }
    }

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        if (IsLocal) return;
        Pin.Draw(paint, centre, Direction, Theme.Own);
        if (IsDown) PaintLastSeconds(paint, centre);
        else paint.Icon(Sign, Theme.MediumIcon, centre, Theme.Text);

        if (BarkDisplayer.IsShown) Pin.DrawLabel(paint, centre, LabelSide, Pseudo, BarkDisplayer.Prompt, Theme.Own);
        else if (IsDead) Pin.DrawLabel(paint, centre, LabelSide, Pseudo, "", Theme.Own);
        else Pin.DrawLabel(paint, centre, LabelSide, Pseudo, $"{Distance:F0}m", Theme.Own);
    }

    private static Ramp Gradient(GameSettings.ColorGradientType type) =>
        GameSettings.Instance.GetGradient(type) is { } gradient ? new Ramp(gradient.Top, gradient.Bottom) : Theme.Text;

    private void PaintAtDoor(Painter paint, Vector2 centre)
    {
        centre.Y -= OverOwnHead();
        Pin.DrawWords(paint, centre, $"{Pseudo} is {(_isPlayerInside ? "outside" : "inside")}", Theme.Own.Lighter(.25f));
        if (!IsDown || _fall.IsRecovering) return;
        centre.Y += OverPlate;
        paint.Glass(Rect.Around(centre, 2 * Pin.Radius), Pin.Radius);
        PaintLastSeconds(paint, centre);
    }

    /// <summary>How far the words at a door have to move up while the player himself stands in it, so that they don't cover the words over his own
    /// head.</summary>
    private float OverOwnHead()
    {
        const float reach = 130, below = -70;
        if (ScreenPinsManager.Instance!.GetSquadPin(GameManager.Instance!.LocalView!) is not { } own) return 0;
        var way = SelfRectTransform.Anchored - own.SelfRectTransform.Anchored;
        var room = (own.IsDown ? OverPlate : 0) + (own.IsBusy ? OverWords : 0) + (IsDown && !_fall.IsRecovering ? OverPlate : 0);
        return MathF.Abs(way.X) < reach && way.Y > below ? MathF.Max(0, room - way.Y) : 0;
    }

    private void PaintLastSeconds(Painter paint, Vector2 centre)
    {
        var left = Q.SecondsToHelp(Entity);
        var share = _fall.DelayBeforeDeath > 0 ? left / _fall.DelayBeforeDeath.ToFloat() : 0;
        Pin.DrawTime(paint, centre, share, (int)MathF.Ceiling(left), Theme.Danger);
    }

    private void PaintDead(Painter paint, Vector2 centre)
    {
        Pin.DrawWords(paint, centre - new Vector2(0, 28), Pseudo, Theme.Own.Lighter(.25f));
        if (IsLost) paint.Icon(Icon.Skull, Theme.MediumIcon, centre, Theme.Text);
    }

    /// <summary>Whether the character is using a bandage or a kit. Pills don't count: they are taken at once, and heal by themselves afterwards.</summary>
    private bool IsHealing(Frame frame) =>
        frame.Has<QuickActionItemSlot1>(Entity) && Heals(frame, frame.Ref<QuickActionItemSlot1>(Entity).QuickActionInventoryItem)
        || frame.Has<QuickActionItemSlot2>(Entity) && Heals(frame, frame.Ref<QuickActionItemSlot2>(Entity).QuickActionInventoryItem);

    private static bool Heals(Frame frame, in InventoryItem item) => !item.IsNull() && item.Data.QuickActionItem.IsInUse
        && item.Config.Find(frame) is QuickActionItemHealingBandageConfig or QuickActionItemHealingKitConfig;

    /// <summary>The door between the player and his mate. Null: they are in the same building, or both outdoors.</summary>
    private Vector3? DoorBetween(Frame frame)
    {
        if (!frame.Has<PlayerLink>(Entity) || !frame.Has<PlayerLink>(Q.Me)) return null;
        var (his, own) = (frame.Ref<PlayerLink>(Entity).Interior, frame.Ref<PlayerLink>(Q.Me).Interior);
        if (his == own) return null;
        var next = own.IsNone ? his : frame.TryGet(own, out Door way) ? way.DoorLink : EntityHandle.None;
        return frame.TryGet(next, out Transform3D place) ? place.Position.ToVector() : null;
    }
}
