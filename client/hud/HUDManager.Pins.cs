using Draskel.Engine.Widgets;

namespace Draskel.Client;

// Sets up the pins, the map and the panel of short calls, and tells pins which parts of the HUD they must not cover.
public sealed partial class HUDManager
{
    public ScreenPinsManager Pins { get; } = ScreenPinsManager.Build();

    /// <summary>Holds the pins that point to the headquarters' buildings.</summary>
    public UiRect BuildingPins { get; } = new("Building pins", At.Full());
    public MapExplorerUI Map { get; } = new();
    public BarkingWidgetController? Calls { get; private set; }

    private static IEnumerable<UiRect> Fixed(Node layer) => layer.Children.OfType<UiRect>().Where(static part => part.AnchorMin == part.AnchorMax);

    /// <summary>Adds the pins behind everything else of their layer, and tells them which parts of the HUD they must not cover.</summary>
    protected override void OnStarted()
    {
        var (raid, home) = (InRaidHUD.Node, InLobbyHUD.Node);
        Pins.AvoidAtHome(Fixed(home));
        BuildingPins.Add(_buildingPins);
        home.Add(BuildingPins);
        BuildingPins.SetFirst();

        foreach (var part in Fixed(raid).Where(static part => part.Get<ExitCompass>() == null && part.Get<MissionTrackerUI>() == null).ToList())
            Pins.Avoid(part);
        AvoidLoosePieces(raid);
        Seat(raid);
        raid.Add(Pins.Countdown);
        raid.Add(Pins.Hint);
        raid.Add(Pins.Ring);
        raid.Add(Pins.Node);
        Pins.Node.Index = 0;
        var calls = BarkingWidgetController.Build();
        raid.Add(calls);
        calls[0].Add(Pins.Avoid(new UiRect("Room", At.Full(0, -30, -40, 0))));
        raid.Add(Map.Dress());
        KeepApart(Calls = calls[1].Get<BarkingWidgetController>()!);
        Pins.HideNamesUnder(Pins.Avoid(Map.Button));
        Pins.HideNamesUnder(Pins.Avoid(Map.Cross));
        Pins.HideNamesUnder(Pins.Avoid(Map.Settings));
        Pins.Middle.Add(Pins.Countdown);
        foreach (var part in raid.Children.Where(part => (part == Pins.Node || part.Get<Canvas>() == null) && part.Get<FadeGroup>() == null))
        {
            _others.Add(new());
            part.Add(_others[^1]);
        }
    }

    /// <summary>Calls and map don't fit side by side: opening one closes the other.</summary>
    private void KeepApart(BarkingWidgetController calls)
    {
        calls.Shown.Subscribe(this, () => Map.DisplayTacticalMap(false));
        Map.Shown.Subscribe(this, () =>
        {
            if (calls.IsShown) calls.Hide();
        });
    }

    /// <summary>Tells pins to keep clear of small things that hang on other parts of the HUD, such as the words below the gauge. They also keep clear of the
    /// first line of each feed, and of the controls.</summary>
    private void AvoidLoosePieces(Node raid)
    {
        GoalDisplay.Node.Add(Pins.HideNamesUnder(Pins.Avoid(new UiRect("Room", At.Full(-200, 0, -60, -84)))));
        raid.InChildren<ExitCompass>(inactive: true)?.Compass.Add(Pins.Avoid(new UiRect("Room", At.Full(0, 0, 0, -44))));
        raid.InChildren<BackpackButton>()!.Node.Add(Pins.HideNamesUnder(Pins.Avoid(new UiRect("Room", At.Full(0, 0, 0, -36)))));
        raid.InChildren<AmmoDisplayer>()!.Node.Add(Pins.HideNamesUnder(Pins.Avoid(new UiRect("Room", At.Full(0, -8, -110, -8)))));
        Pins.HideNamesUnder((UiRect)raid.InChildren<HUDWeaponPreviewDisplayer>()!.Node);
        Pins.HideNamesUnder((UiRect)raid.InChildren<InGameLeaderboard>()!.Node);
        Pins.HideNamesUnder(raid.InChildren<ReviveAvailabilityNotice>()!.Pill);
        AnnouncementDisplayer.Node.Add(Pins.Avoid(new UiRect("Room for news", At.TopLeft(240, -212, 420, 64))));
        AnnouncementDisplayer.Node.Add(Pins.Avoid(new UiRect("Room for kills", At.TopRight(-150, -199, 260, 38))));
        if (PlayerControlsManager.Instance is not { } controls) return;
        controls.DashButton.Node.Add(Pins.HideNamesUnder(Pins.Avoid(new UiRect("Room", At.Full(-8, -8, -8, -16)))));
        foreach (var button in (JuicyButton[])[controls.QuickActionButton1, controls.QuickActionButton2])
            Pins.HideNamesUnder(Pins.Avoid((UiRect)button.Node));
        Pins.Avoid(controls.MovementJoystick.Background);
        if (InteractionPrompts.Instance is not { } offers) return;
        Pins.HideNamesUnder(Pins.Avoid(offers.ContextualActionButton.Room));
        Pins.Middle.AddRange([Pins.HideNamesUnder(offers.SecondContextualActionButton.Room), Pins.HideNamesUnder(offers.CompareButton.Room)]);
    }

    private void Seat(Node raid)
    {
        var news = AnnouncementDisplayer;
        var tasks = raid.InChildren<MissionTrackerUI>(inactive: true)!;
        HudLayout.AtLeft(Map.Panel, MapExplorerUI.Top, () => Map.Height, MapExplorerUI.Beside);
        HudLayout.AtLeft((UiRect)news.AnnouncementUI.Node, 180, () => HeightOf(news.AnnouncementUI, Announcement.Height));
        HudLayout.AtLeft((UiRect)tasks.Node, 490, () => tasks.Height);
        HudLayout.AtRight((UiRect)news.KillFeedUI.Node, 180, () => HeightOf(news.KillFeedUI, KillFeedRow.Height));
        HudLayout.AtRight(news.NotificationRect, 430, () => news.NotificationRect.Active ? Announcement.Height : 0);
        HudLayout.InMiddle(news.BigAnnouncementRect, 212, () => news.IsCallingOut ? EventBanner.Height + AnnouncementDisplayer.SecondLine : 0);
        if (UIManager.Instance is not { } screens) return;
        var notices = screens.NotificationContainer;
        screens.HoldsNotices = () => news.IsCallingOut || screens.IsCovered || UnlockFeatureUI.Node.Active || IsReadingAtHome();
        HudLayout.InMiddle(notices, 212, () => notices.Children is [UiRect notice, ..] ? notice.Size.Y : 0, NotificationPopup.BelowContainer);
        var waiting = (UiRect)screens.ReconnectText;
        HudLayout.InMiddle(waiting, 188, () => waiting.Active ? waiting.Size.Y : 0);

        // A dialog darkens the banner behind it, which would be gone by the time the player has read the dialog.
        bool IsReadingAtHome() => GameManager.IsAtHome && (screens.ReconnectText.Active || DialogueManager.Instance is { Current: not null }
            || screens.GetScreen<DialogScreen>() is { IsOpen: true });

        static float HeightOf(AnnouncementFeedUI feed, float entry) => feed.Entries.Count * (entry + AnnouncementDisplayer.Gap) - AnnouncementDisplayer.Gap;
    }
}
