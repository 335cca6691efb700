using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using static Draskel.Client.AnnouncementFeedUI;

namespace Draskel.Client;

/// <summary>Points to supplies that were dropped from the air, or to a keycard that a player has lost, however far away they are. Once the thing is in sight,
/// the pin is hidden.</summary>
public sealed class ContainerDropPinController : ScreenPinController
{
    private const float FlightDelay = 3, FlightSeconds = 1.5f;

    /// <summary>How many containers with common supplies have a pin at most. All of them together would fill the edge of the screen; the map shows the
    /// rest.</summary>
    private const int MostSupplies = 3;

    public required bool HoldsKeyCard { get; init; }
    public required bool IsGolden { get; init; }
    public override bool IsDue => HasKeyCard || IsGolden || ScreenPinsManager.Instance!.SuppliesWithin(Distance) < MostSupplies;

    /// <summary>Whether the pin leads to a keycard that the player needs. Otherwise, its container looks like any other.</summary>
    public bool HasKeyCard => HoldsKeyCard && Q.IsRunning && KeyCards.AreSought(Q.FV);

    /// <summary>The name beside the pin.</summary>
    public string Title => HasKeyCard ? "Keycard" : IsGolden ? "Golden pod" : "Supply Drop";

    private Color Color => HasKeyCard ? Theme.Gems : Theme.Gold;

    public static ContainerDropPinController Build(EntityHandle thing, EntityView view)
    {
        var pin = new ContainerDropPinController
        {
            HoldsKeyCard = !Q.FV.TryGet(thing, out Container pod) || pod.Type == LootPointType.DropKeyCard,
            IsGolden = ScoreStreakConfigDropPod.IsGolden(Q.FV, thing),
        };
        pin.SetTargetEntityView(view);
        pin.Dress();
        return pin;
    }

    protected override void OnCreated() => AnnouncementFeedUI.OnFeedInfoDisplayed.Subscribe(this, (subject, type, entry) =>
    {
        if (type is TypeFeedInfo.SupplyDrop or TypeFeedInfo.KeyCard && subject == TargetView!.Entity && entry is AnnouncementFeedInfo news)
            TweenIconToPin(news.Icon, FlightSeconds, FlightDelay, Ease.InOutCubic);
    });

    protected override void OnEnabled() => PopIn();
    protected override void SwitchToFarState() => SwitchToCloseState();

    protected override void PaintAtEdge(Painter paint, Vector2 centre)
    {
        Pin.Draw(paint, centre, Direction, Color);
        paint.Icon(HasKeyCard ? Icon.KeyCard : Icon.Airdrop, Theme.MediumIcon, centre, Theme.Text);

        // Common supplies all have the same sign, so only one pin at the edge says what it means: that of the nearest.
        if (HasKeyCard || IsGolden || ScreenPinsManager.Instance!.NearestSuppliesAtEdge == this)
            Pin.DrawLabel(paint, centre, LabelSide, Title, $"{Distance:F0}m", Color);
        else Pin.DrawLabel(paint, centre, LabelSide, $"{Distance:F0}m", "", Theme.Text);
    }
}

/// <summary>Shows how long a safe still takes to open.</summary>
public sealed class ContainerTimeScreenPinController : ScreenPinController
{
    private EntityHandle _entityRef;
    private float _left, _whole = 1;

    public static ContainerTimeScreenPinController Build(EntityHandle container, EntityView view)
    {
        var pin = new ContainerTimeScreenPinController { MinMaxDisplayDistance = new(6, 60) };
        pin.Setup(container);
        pin.SetTargetEntityView(view);
        pin.Dress();
        return pin;
    }

    public void Setup(EntityHandle container) => _entityRef = container;

    protected override void OnFrame()
    {
        if (!Q.IsRunning || !Q.FP.TryGet(_entityRef, out Container box)) return;
        (_left, _whole) = (box.OpeningTimer.ToFloat(), box.TimeToOpen.ToFloat());
    }

    protected override void PaintInside(Painter paint, Vector2 centre) => Paint(paint, centre, null);
    protected override void PaintAtEdge(Painter paint, Vector2 centre) => Paint(paint, centre, Direction);

    private void Paint(Painter paint, Vector2 centre, float? direction)
    {
        var seconds = (int)MathF.Ceiling(Math.Max(0, _left));
        Pin.Draw(paint, centre, direction, Theme.Line);
        paint.Icon(Icon.Lock, Theme.SmallIcon, centre, Theme.Text);
        paint.Arc(centre, Pin.Radius, 6, _whole > 0 ? 1 - _left / _whole : 1, Theme.Accent);
        Pin.DrawWords(paint, centre + new Vector2(0, Pin.Radius + 22), $"{seconds / 60:00}:{seconds % 60:00}", Theme.Text);
    }
}
