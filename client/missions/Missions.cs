namespace Draskel.Client.Subjects;

/// <summary>The missions that the player is asked to complete, and the lessons and dialogues that teach him.</summary>
public static class Missions
{
    public static Node[] Managers() =>
    [
        new("Missions") { new MissionManager(), new DeedReporter() },
        new("Lessons") { new FTUEDialogueMissionManager(), new ManageTutorial() },
        new("Dialogues") { new DialogueManager() }, DialogueUIManager.Build(), DialogueUIFullManager.Build(),
        new UiRect("Hints", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Dialogue, TakesHits = false }, new AimingHand().Dress(),
            new TutorialTipUI().Dress(At.Bottom(0, 340, 100, TutorialTipUI.Height)),
        },
    ];

    public static UiRect[] Screens() => [HelperScreen.Build(), BuildPopup()];

    /// <summary>Builds the card with a mission's progress. It is drawn over all screens, since some missions are completed on a screen.</summary>
    private static UiRect BuildPopup()
    {
        var popup = new MissionUIProgress { MustWait = static () => IsPlayerBusy };
        return new("Mission progress", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Banners, TakesHits = false },
            new UiRect("Lane", At.Top(0, -256, MissionUIProgress.Width, MissionUIProgress.Height))
            {
                popup.Dress(),
            },
        };
    }

    /// <summary>Whether the player looks at something more important than the progress of a mission.</summary>
    private static bool IsPlayerBusy
    {
        get
        {
            // On board the helicopter, the player looks at the flight and at what he brings home.
            if (Q.IsPlaying && Q.FP.IsAboard(Q.Me)) return true;
            if (UIManager.Instance is { IsCovered: true }) return true;
            if (HUDManager.Instance is { AnnouncementDisplayer.IsCallingOut: true }) return true;
            return UIManager.Instance?.GetVisibleScreen() is { ShowsHealth: true } or { TakesStage: true };
        }
    }
}
