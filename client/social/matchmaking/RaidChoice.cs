namespace Draskel.Client;

/// <summary>Which raid comes next, and whether there are opponents. The leader chooses for all.</summary>
public sealed class RaidChoice(SocialPlayer me)
{
    /// <summary>What the leader has chosen while the player was in a raid or on his way there.</summary>
    SelectedRaid? chosenWhileAway;

    /// <summary>Whether the player himself wants no opponents, kept while the leader's choice holds. Null: his own choice holds.</summary>
    bool? ownSoloPlay;

    /// <summary>Whether the squad was last told that it plays without opponents. <c>SelectRaid</c> compares this with <c>soloPlay</c>, which the player has
    /// already changed by then.</summary>
    bool toldSoloPlay;

    /// <summary>Whether the chosen raid was chosen by a leader, not by the player himself. That leader may have left since then.</summary>
    public bool HasLeaderChosen { get; private set; }

    /// <summary>Chooses a raid for the squad. If the player doesn't lead it, the present choice stays: lessons call this for him, too, and he would see a raid
    /// to which his squad doesn't go.</summary>
    public void SelectRaid(string raidID)
    {
        if (!me.Squad.IsLeader && me.Game.Raids.currentPlayData != null) return;
        var isAnother = GoElsewhere(raidID) || toldSoloPlay && !me.Game.Raids.soloPlay;
        ownSoloPlay = null;
        HasLeaderChosen = false;
        if (me.Squad.IsLeader) MainThread.Forget(SendSelectedRaid(raidID), "Telling the squad which raid is chosen");
        foreach (var member in me.Squad.Members.ToArray())
            if (isAnother && member.IsReady) me.Matchmaking.SetReady(member.Id, false);
        MainThread.Forget(me.Matchmaking.Stay("You have chosen another raid"), "Calling off the way into the last choice");
        me.Matchmaking.SetReadyStatus(false);
        me.Notices.OnRaidSelected.Raise();
    }

    /// <summary>Tells the squad which raid the player has chosen, if he leads.</summary>
    internal Task Tell() => me.Squad.IsLeader && me.Game.Raids.currentPlayData is { } raid ? SendSelectedRaid(raid.id) : Task.CompletedTask;

    /// <summary>Tells the squad which raid is chosen. Without a connection, that is done after reconnecting.</summary>
    public Task SendSelectedRaid(string raidID)
    {
        if (!me.Socket.CanSpeak) return Task.CompletedTask;
        toldSoloPlay = me.Game.Raids.soloPlay;
        return me.Squad.Say(OPCODE_SET_SELECTED_RAID, new SelectedRaid(raidID, toldSoloPlay));
    }

    internal void Follow(SelectedRaid selected)
    {
        // A raid that the player is in, or on his way to, keeps its own rules to the end.
        if (me.Game.IsAtHome && !me.Matchmaking.IsInMatchOrFakeMatch) Take(selected);
        else chosenWhileAway = selected;
    }

    internal void ComeHome()
    {
        if (chosenWhileAway is { } selected && !me.Squad.IsLeader) Take(selected);
        chosenWhileAway = null;
    }

    /// <summary>Whether a raid has the same title as the chosen one. New players have easier raids with the same titles, which count as the same raid
    /// here.</summary>
    bool IsAt(string raidID) => me.Game.Raids.GetPlayData(raidID)?.Title == me.Game.Raids.currentPlayData?.Title;

    /// <summary>Whether the player has agreed to a match in this raid. Each match has opponents.</summary>
    internal bool IsForMatch(string raidID) => IsAt(raidID) && !me.Game.Raids.soloPlay;

    /// <summary>Takes over the raid that the leader begins. False: the player hasn't agreed to this raid, because another one was chosen before. He is shown
    /// which one it is now.</summary>
    internal bool IsAgreed(string raidID, bool soloMode)
    {
        if (!GoToAnother(raidID, soloMode)) return true;
        me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
        return false;
    }

    /// <summary>Restores the player's own choice whether he wants opponents, which his leader's choice had replaced.</summary>
    internal void ForgetWish()
    {
        if (ownSoloPlay is not { } own) return;
        me.Game.Raids.soloPlay = own;
        ownSoloPlay = null;
        me.Notices.OnRaidSelected.Raise();
    }

    internal void ForgetSquad()
    {
        chosenWhileAway = null;
        ForgetWish();
    }

    /// <summary>Chooses a raid. True: its title differs from that of the raid that was chosen before, so players who were ready for that one haven't agreed to
    /// it.</summary>
    bool GoElsewhere(string raidID)
    {
        var isElsewhere = !IsAt(raidID);
        me.Game.Raids.SetCurrentPlayData(raidID);
        return isElsewhere;
    }

    /// <summary>Takes over the leader's choice. True: the player hasn't agreed to it, since it is another raid, or has opponents though there were to be
    /// none.</summary>
    bool GoToAnother(string raidID, bool soloMode)
    {
        var meetsOthers = me.Game.Raids.soloPlay && !soloMode;

        // The leader also decides whether there are opponents: all machines in a raid must simulate the same one, with bots or without.
        ownSoloPlay ??= me.Game.Raids.soloPlay;
        me.Game.Raids.soloPlay = soloMode;
        HasLeaderChosen = true;
        return GoElsewhere(raidID) || meetsOthers;
    }

    void Take(SelectedRaid selected)
    {
        if (GoToAnother(selected.raidID!, selected.soloMode)) me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
    }
}
