namespace Draskel.Client.Subjects;

/// What the player is asked to do, and how he learns it.
public static class Missions
{
    public static Node[] Managers() => [new("Missions") { new MissionManager(), new Witness() }];
    public static UiRect[] Screens() => [HelperFTUR_Screen.Build(), BuildPopup()];

    /// Over all screens, since some missions are done there.
    static UiRect BuildPopup()
    {
        var popup = new MissionUIProgress
        {
            MustWait = static () => UIManager.Instance is { IsCovered: true } || HUDManager.Instance is { AnnouncementDisplayer.IsCallingOut: true },
        };
        return new("Mission progress", At.Full())
        {
            new Canvas { SortingOrder = Orders.Banners, TakesHits = false },
            popup.Dress(At.Top(0, -256, MissionUIProgress.Width, MissionUIProgress.Height)),
        };
    }
}
