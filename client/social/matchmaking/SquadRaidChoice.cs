using Draskel.Online;

namespace Draskel.Client;

/// <summary>Which raid comes next, and whether there are opponents. The leader chooses for all.</summary>
public sealed class SquadRaidChoice(SocialPlayer me)
{
    /// <summary>What the leader has chosen while the player was in a raid or on his way there.</summary>
    private SelectedRaid? _chosenWhileAway;

    /// <summary>Whether the player himself wants no opponents, kept while the leader's choice holds. Null: his own choice holds.</summary>
    private bool? _ownSoloPlay;

    /// <summary>Whether the squad was last told that it plays without opponents. <c>SelectRaid</c> compares this with <c>SoloPlay</c>, which the player has
    /// already changed by then.</summary>
    private bool _toldSoloPlay;

    /// <summary>Whether the chosen raid was chosen by a leader, not by the player himself. That leader may have left since then.</summary>
    public bool HasLeaderChosen { get; private set; }

    /// <summary>Chooses a raid for the squad. If the player doesn't lead it, the present choice stays: lessons call this for him, too, and he would see a raid
    /// to which his squad doesn't go.</summary>
    public void SelectRaid(string raidId)
    {
        if (!me.Squad.IsLeader && me.Game.Raids.CurrentPlayData != null) return;
        var isAnother = GoElsewhere(raidId) || _toldSoloPlay && !me.Game.Raids.SoloPlay;
        _ownSoloPlay = null;
        HasLeaderChosen = false;
        if (me.Squad.IsLeader) MainThread.Forget(SendSelectedRaid(raidId), "Telling the squad which raid is chosen");
        foreach (var member in me.Squad.Members.ToArray())
            if (isAnother && member.IsReady) me.Matchmaking.SetReady(member.Id, false);
        MainThread.Forget(me.Matchmaking.Stay("You have chosen another raid"), "Calling off the way into the last choice");
        me.Matchmaking.SetReadyStatus(false);
        me.Notices.OnRaidSelected.Raise();
    }

    /// <summary>Tells the squad which raid the player has chosen, if he leads.</summary>
    internal Task Tell() => me.Squad.IsLeader && me.Game.Raids.CurrentPlayData is { } raid ? SendSelectedRaid(raid.RaidId) : Task.CompletedTask;

    /// <summary>Tells the squad which raid is chosen. Without a connection, that is done after reconnecting.</summary>
    public async Task SendSelectedRaid(string raidId)
    {
        if (!me.Socket.CanSpeak) return;
        _toldSoloPlay = me.Game.Raids.SoloPlay;
        try
        {
            await me.Squad.Say(OpcodeSetSelectedRaid, new SelectedRaid(raidId, _toldSoloPlay));
        }
        catch (BackendUnreachableException) { }    // the connection has broken just now
    }

    internal void Follow(SelectedRaid selected)
    {
        // A raid that the player is in, or on his way to, keeps its own rules to the end.
        if (me.Game.IsAtHome && !me.Matchmaking.IsInMatchOrFakeMatch) Take(selected);
        else _chosenWhileAway = selected;
    }

    internal void ComeHome()
    {
        if (_chosenWhileAway is { } selected && !me.Squad.IsLeader) Take(selected);
        _chosenWhileAway = null;
    }

    /// <summary>Whether a raid has the same title as the chosen one. New players have easier raids with the same titles, which count as the same raid
    /// here.</summary>
    private bool IsAt(string raidId) => me.Game.Raids.GetPlayData(raidId)?.Title == me.Game.Raids.CurrentPlayData?.Title;

    /// <summary>Whether the player has agreed to a match in this raid. Each match has opponents.</summary>
    internal bool IsForMatch(string raidId) => IsAt(raidId) && !me.Game.Raids.SoloPlay;

    /// <summary>Takes over the raid that the leader begins. False: the player hasn't agreed to this raid, because another one was chosen before. He is shown
    /// which one it is now.</summary>
    internal bool TryAgree(string raidId, bool soloMode)
    {
        if (!GoToAnother(raidId, soloMode)) return true;
        me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
        return false;
    }

    /// <summary>Restores the player's own choice whether he wants opponents, which his leader's choice had replaced.</summary>
    internal void ForgetWish()
    {
        if (_ownSoloPlay is not { } own) return;
        me.Game.Raids.SoloPlay = own;
        _ownSoloPlay = null;
        me.Notices.OnRaidSelected.Raise();
    }

    internal void ForgetSquad()
    {
        _chosenWhileAway = null;
        ForgetWish();
    }

    /// <summary>Chooses a raid. True: its title differs from that of the raid that was chosen before, so players who were ready for that one haven't agreed to
    /// it.</summary>
    private bool GoElsewhere(string raidId)
    {
        var isElsewhere = !IsAt(raidId);
        me.Game.Raids.SetCurrentPlayData(raidId);
        return isElsewhere;
    }

    /// <summary>Takes over the leader's choice. True: the player hasn't agreed to it, since it is another raid, or has opponents though there were to be
    /// none.</summary>
    private bool GoToAnother(string raidId, bool soloMode)
    {
        var meetsOthers = me.Game.Raids.SoloPlay && !soloMode;

        // The leader also decides whether there are opponents: all machines in a raid must simulate the same one, with bots or without.
        _ownSoloPlay ??= me.Game.Raids.SoloPlay;
        me.Game.Raids.SoloPlay = soloMode;
        HasLeaderChosen = true;
        return GoElsewhere(raidId) || meetsOthers;
    }

    private void Take(SelectedRaid selected)
    {
        if (GoToAnother(selected.RaidId!, selected.SoloMode)) me.Matchmaking.AskAgain();
        me.Notices.OnRaidSelected.Raise();
    }
}
