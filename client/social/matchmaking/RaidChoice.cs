namespace Draskel.Client;

/// Which raid comes next, and whether there are opponents. The leader chooses for all.
public sealed class RaidChoice(SocialPlayer me)
{
    /// By the leader, while the player was in a raid or on his way there.
    SelectedRaid? chosenMeanwhile;

    /// Whether the player himself wants no opponents. None while his own wish holds, and not a leader's.
    bool? ownSoloPlay;

    /// What the squad heard last. When a raid is chosen, the leader's switch has been turned already.
    bool toldSoloPlay;

    /// The raid, and he may be gone by now.
    public bool HasLeaderChosen { get; private set; }

    /// Lessons ask members, too: it would only look as if the squad went there.
    public void SelectRaid(string raidID)
    {
        if (!me.Squad.IsLeader && me.Game.Raids.currentPlayData != null) return;
        var isAnother = GoElsewhere(raidID) || toldSoloPlay && !me.Game.Raids.soloPlay;
        (ownSoloPlay, HasLeaderChosen) = (null, false);
        if (me.Squad.IsLeader) MainThread.Forget(SendSelectedRaid(raidID), "Telling the squad which raid is chosen");
        foreach (var member in me.Squad.Members.ToArray())
            if (isAnother && member.IsReady) me.Matchmaking.SetReady(member.Id, false);
        MainThread.Forget(me.Matchmaking.Stay("You have chosen another raid"), "Calling off the way into the last choice");
        me.Matchmaking.SetReadyStatus(false);
        me.Notices.OnRaidSelected.Raise();
    }

    /// To whoever follows the player.
    internal Task Tell() => me.Squad.IsLeader && me.Game.Raids.currentPlayData is { } raid ? SendSelectedRaid(raid.id) : Task.CompletedTask;

    /// Without a line they hear it when that is back.
    public Task SendSelectedRaid(string raidID)
    {
        if (!me.Socket.CanSpeak) return Task.CompletedTask;
        toldSoloPlay = me.Game.Raids.soloPlay;
        return me.Squad.Say(OPCODE_SET_SELECTED_RAID, new SelectedRaid(raidID, toldSoloPlay));
    }

    internal void Follow(SelectedRaid selected)
    {
        // The raid for which he has set out goes by its own rules to the end.
        if (me.Game.IsAtHome && !me.Matchmaking.IsInMatchOrFakeMatch) Take(selected);
        else chosenMeanwhile = selected;
    }

    internal void ComeHome()
    {
        if (chosenMeanwhile is { } selected && !me.Squad.IsLeader) Take(selected);
        chosenMeanwhile = null;
    }

    /// The place that is chosen. Easier raids for newcomers are at the same ones.
    bool IsAt(string raidID) => me.Game.Raids.GetPlayData(raidID)?.Title == me.Game.Raids.currentPlayData?.Title;

    /// There are opponents in every match.
    internal bool IsForMatch(string raidID) => IsAt(raidID) && !me.Game.Raids.soloPlay;

    /// False: he was ready for another raid, and reads now which one it is.
    internal bool IsAgreed(string raidID, bool soloMode)
    {
        if (!GoToAnother(raidID, soloMode)) return true;
        me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
        return false;
    }

    /// The leader's: in his next raid the player has opponents as he likes it himself.
    internal void ForgetWish()
    {
        if (ownSoloPlay is not { } own) return;
        (me.Game.Raids.soloPlay, ownSoloPlay) = (own, null);
        me.Notices.OnRaidSelected.Raise();
    }

    internal void ForgetSquad()
    {
        chosenMeanwhile = null;
        ForgetWish();
    }

    /// True: another place. Whoever was ready for the last one hasn't agreed to it.
    bool GoElsewhere(string raidID)
    {
        var isElsewhere = !IsAt(raidID);
        me.Game.Raids.SetCurrentPlayData(raidID);
        return isElsewhere;
    }

    /// The leader's. True: another place, or opponents where there were to be none.
    bool GoToAnother(string raidID, bool soloMode)
    {
        var meetsOthers = me.Game.Raids.soloPlay && !soloMode;

        // Both machines have to step the same raid, with bots or without.
        ownSoloPlay ??= me.Game.Raids.soloPlay;
        (me.Game.Raids.soloPlay, HasLeaderChosen) = (soloMode, true);
        return GoElsewhere(raidID) || meetsOthers;
    }

    void Take(SelectedRaid selected)
    {
        if (GoToAnother(selected.raidID!, selected.soloMode)) me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
    }
}
