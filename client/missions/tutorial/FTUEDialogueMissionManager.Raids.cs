namespace Draskel.Client;

// Explains what new players need before, in and after their first raids, and tracks how far they come.
public sealed partial class FTUEDialogueMissionManager
{
    private const float DialogueDelay = .2f;
    private const string KeyCardPreference = "explained_key_card";

    /// <summary>Explains to a new player how to get out of a raid. True: a screen with the explanation has opened, and leads on into the raid.</summary>
    public bool DisplayInfoRaid() =>
        Explain(Chapter == Script.IndexStoryForExtractInfo, HelperScreen.TypeHelper.Extract, "Display Tutorial Raid");

    /// <summary>Explains the keycard once, when the player can first look for one. If friends have taken him to their maps before, that may be late in the
    /// story.</summary>
    public bool DisplayInfoKeyCard()
    {
        var game = GameManager.Instance!;
        var seeksFirst = game.Story.HasReached(Script.IndexStoryForKeyCardInfo) && game.SeeksKeyCard && game.IsWorldLock(1);
        if (Prefs.Get(KeyCardPreference, 0) != 0) return false;
        if (!Explain(seeksFirst, HelperScreen.TypeHelper.KeyCard, "Display Tutorial KeyCard")) return false;
        Prefs.Set(KeyCardPreference, 1);
        return true;
    }

    /// <summary>Called after each raid that was won. Only the first one has something to explain.</summary>
    public void TryHelpEndScreen()
    {
        if (!IsOff && PlayerStatisticsManager.Instance?.LocalPlayersGameStatistics.RaidCompleted == 1)
            Say(Script.FirstEndScreenLoot, first: true);
    }

    public void TrackEvent(string eventKey) => Tracking.TrackEvent(eventKey);
    public void TrackEventReadyToPlayDesert1() => Tracking.SetUserProperty("FTUE_2_ready_to_play", 1);
    public void SetTrackingEventDropDesert2() => Tracking.SetUserProperty("FTUE_5_desert2_drop", 1);
    public void StartRaidApoTrackEvent() => Tracking.SetUserProperty("FTUE_7_apo_drop", 1);
    public void EndRaidApoTrackEvent() => Tracking.SetUserProperty("FTUE_8_apo_finished", 1);

    public void FinishDesert2TrackEvent()
    {
        Tracking.SetUserProperty("FTUE_6_desert2_finished", 1);
        AddTimeSpentEndDesert1();
    }

    public void AddTimeSpentEndDesert1()
    {
        if (GlobalAccessor.TryGetTimeSpentInRaid(out var seconds)) Tracking.AddUserProperty("RAID_Time_Spent_total", MathF.Floor(seconds));
    }

    private static bool IsFirstRaid => Chapter == Script.IndexStoryForFirstRaid;

    /// <summary>Whether this is the raid in which the player looks for his first keycard. A friend may have taken him to another map, where there is
    /// none.</summary>
    private static bool IsSecondRaid => Chapter == Script.IndexStoryForSecondRaid && GameManager.Instance is { SeeksKeyCard: true };

    private static bool Explain(bool isDue, HelperScreen.TypeHelper helper, string line)
    {
        if (IsOff || !isDue || Screens.GetScreen<HelperScreen>() is not { } screen) return false;
        LogTolvanhex.Game.Log(line);
        screen.DisplayHelper(helper);
        return true;
    }

    private void SubscribeToRaids()
    {
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ =>
        {
            if (!IsOff) Invoke(TryDialogue, DialogueDelay);
        });
        SimulationEvents.SubscribeTrue<EventScoreReach>(this, OnLocalScoreReach);
    }

    private void TryDialogue()
    {
        if (IsFirstRaid)
        {
            Say(Script.FirstDropInRaidDialogue);
            Check(Script.FinishFirstRaidMission);
        }
        if (IsSecondRaid) Say(Script.SecondDropInRaidDialogue);
    }

    /// <summary>Explains what the squad has earned with its score. A player who has died can't use it any more, and gets no explanation.</summary>
    private void OnLocalScoreReach(EventScoreReach reached)
    {
        if (IsOff || Chapter == Accounts.Chapter.Arrival) return;
        if (!GameManager.Instance!.IsInSameTeamAsLocal(reached.TeamId) || Q.FP.IsDead(Q.Me)) return;
        switch (reached.Type)
        {
            case TypeScoreStreak.DropPod when IsFirstRaid: Say(Script.FirstDropPodReach); break;
            case TypeScoreStreak.DropPod when IsSecondRaid: Say(Script.DropPodReach); break;
            case TypeScoreStreak.DropPodKey when IsSecondRaid: Check(Script.DropPodKeyReach); break;
            case TypeScoreStreak.Extract when IsFirstRaid: Say(Script.GoToFirstExtractDialogue); break;
            case TypeScoreStreak.Extract when IsSecondRaid: Say(Script.ExtractReach); break;
        }
    }
}
