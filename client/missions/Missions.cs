namespace Draskel.Client.Subjects;

/// What the player is asked to do, and the lessons and dialogues that teach him.
public static class Missions
{
    public static Node[] Managers() =>
    [
        new("Missions") { new MissionManager(), new DeedReporter() }, new("Lessons") { new FTUEDialogueMissionManager(), new ManageTutorial() },
        new("Dialogues") { new DialogueManager() }, DialogueUIManager.Build(), DialogueUIFullManager.Build(),
        new UiRect("Hints", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Dialogue, TakesHits = false }, new AimingHand().Dress(),
            new TutorialTipUI().Dress(At.Bottom(0, 340, 100, TutorialTipUI.Height)),
        },
    ];

    public static UiRect[] Screens() => [HelperFTUR_Screen.Build(), BuildPopup()];

    /// Drawn over all screens, since some missions are completed on one.
    static UiRect BuildPopup()
    {
        var popup = new MissionUIProgress
        {
            // A player who flies out looks at his helicopter, and at what he brings home.
            MustWait = static () => Q.IsPlaying && Q.FP.IsAboard(Q.Me) || UIManager.Instance is { IsCovered: true }
                || HUDManager.Instance is { AnnouncementDisplayer.IsCallingOut: true }
                || UIManager.Instance?.GetVisibleScreen() is { ShowsHealth: true } or { TakesStage: true },
        };
        return new("Mission progress", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Banners, TakesHits = false },
            new UiRect("Lane", At.Top(0, -256, MissionUIProgress.Width, MissionUIProgress.Height))
            {
                popup.Dress(),
            },
        };
    }
}
