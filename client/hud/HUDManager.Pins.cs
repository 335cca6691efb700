namespace Draskel.Client;

/// What leads players, and what they call out: pins, the map, and the panel of calls.
public sealed partial class HUDManager
{
    public ScreenPinsManager Pins { get; } = ScreenPinsManager.Build();

    /// Of the headquarters.
    public UiRect BuildingPins { get; } = new("Building pins", At.Full());
    public MapExplorerUI Map { get; } = new();

    static IEnumerable<UiRect> Fixed(Node layer) => layer.Children.OfType<UiRect>().Where(static part => part.AnchorMin == part.AnchorMax);

    /// Pins lie behind everything else of their layer, and keep clear of it.
    protected override void OnStarted()
    {
        var (raid, home) = (InRaidHUD.Node, InLobbyHUD.Node);
        Pins.AvoidAtHome(Fixed(home));
        home.Add(BuildingPins);
        BuildingPins.SetFirst();

        foreach (var part in Fixed(raid).Where(static part => part.Get<Boussole>() == null && part.Get<MissionTrackerUI>() == null).ToList())
            Pins.Avoid(part);
        AvoidLoosePieces(raid);
        raid.Add(Pins.Countdown);
        raid.Add(Pins.Node);
        Pins.Node.Index = 0;
        var calls = BarkingWidgetController.Build();
        raid.Add(calls);
        calls[0].Add(Pins.Avoid(new UiRect("Room", At.Full(0, -30, -40, 0))));
        raid.Add(Map.Dress());
        Pins.Cover(Pins.Avoid(Map.Button));
        Pins.Middle.AddRange([Pins.Countdown, Map.Panel]);
        foreach (var part in raid.Children.Where(part => (part == Pins.Node || part.Get<Canvas>() == null) && part.Get<Group>() == null))
        {
            others.Add(new());
            part.Add(others[^1]);
        }
    }

    /// What hangs below the gauge, the compass and the backpack or beside the ammunition, the first line of each feed,
    /// and what lies on the canvas of the controls.
    void AvoidLoosePieces(Node raid)
    {
        _goalDisplay.Node.Add(Pins.Cover(Pins.Avoid(new UiRect("Room", At.Full(-200, 0, -60, -84)))));
        raid.InChildren<Boussole>(inactive: true)?.Compass.Add(Pins.Avoid(new UiRect("Room", At.Full(0, 0, 0, -44))));
        Pins.Avoid(raid.InChildren<MissionTrackerUI>(inactive: true)!._parentDisplayer);
        raid.InChildren<BackpackButton>()!.Node.Add(Pins.Cover(Pins.Avoid(new UiRect("Room", At.Full(0, 0, 0, -36)))));
        raid.InChildren<AmmoDisplayer>()!.Node.Add(Pins.Avoid(new UiRect("Room", At.Full(0, -8, -110, -8))));
        Pins.Cover((UiRect)raid.InChildren<InGameLeaderboard>()!.Node);
        AnnouncementDisplayer.Node.Add(Pins.Avoid(new UiRect("Room for news", At.TopLeft(240, -212, 420, 64))));
        AnnouncementDisplayer.Node.Add(Pins.Avoid(new UiRect("Room for kills", At.TopRight(-150, -199, 260, 38))));
        Pins.Avoid(AnnouncementDisplayer._notificationRect);
        if (PlayerControlsManager.Instance is not { } controls) return;
        foreach (var button in (JuicyButton[])[controls.DashButton, controls.QuickActionButton_1, controls.QuickActionButton_2])
            Pins.Avoid((UiRect)button.Node);
        Pins.Avoid(controls.MovementJoystick.background);
        if (Offers.Instance is not { } offers) return;
        Pins.Cover(Pins.Avoid(offers._contextualActionButton.Room));
        Pins.Middle.AddRange([offers._secondContextualActionButton.Room, offers.CompareButton.Room]);
    }
}
