using Draskel.Online;

namespace Draskel.Client;

// What the server and the squad's leader decide for this player.
public sealed partial class Matchmaking
{
    internal void Listen() => me.Socket.Matched += matched =>
    {
        // At once, before the search can end in another way.
        begun++;
        StopWaiting();
        me.InTurn(() => Receive(matched), "A match");
    };

    async Task Receive(Matched matched)
    {
        // The raid has begun without these opponents.
        if (!me.Game.IsAtHome) return;
        LogTolvanhex.Social.Log($"Matched with party: {matched.Token}, {matched.Users.Count} connected users");
        CurrentMatch = await me.Socket.JoinMatch(matched);
        Begin(matched);
        var region = me.Game.TempRegion is { Length: > 0 } leaders ? leaders : me.Game.Region;
        me.Game.StartRaid(CurrentMatch.Id, region, matched.Users.Count, MultiplayerManager.SessionMode.Networked);
    }

    internal void Follow(PartyMatchmakingInfo search, string partyID)
    {
        LogTolvanhex.Social.Log("Received party data: Matchmaking search");
        LogTolvanhex.Social.Log($"Matchmaking search party: {search.PartyID}");
        (me.Game.TempRegion, remoteTicketID, since) = (search.region, partyID, Clock.SinceStart);
        me.Game.Raids.SetCurrentPlayData(search.playID!);
        me.Notices.OnMatchmakerStarted.Raise();
    }

    internal void Follow(PlayCancel cancel)
    {
        LogTolvanhex.Social.Log("Received party data: Matchmaking cancel");
        ForgetTickets();
        if (!cancel.automatic) me.Notices.OnMatchmakerRemoved.Raise();
        me.Game.TempRegion = null;
        Unready();
    }

    internal void Follow(PartyMatchmakingForceStart start)
    {
        LogTolvanhex.Social.Log("Received party data: Force matchmaking start");
        LogTolvanhex.Social.Log($"Force matchmaking start party: {start.MatchID}");
        LogTolvanhex.Social.Log($"Force matchmaking start play: {start.playID}");

        // He is in another raid already.
        if (!me.Game.IsAtHome) return;
        me.Game.Raids.SetCurrentPlayData(start.playID!);
        Begin(null);
        Duration = TimeSpan.FromSeconds(start.duration);
        me.Game.StartRaid(start.MatchID!, start.region ?? "", me.Squad.Members.Count, MultiplayerManager.SessionMode.Networked);
    }

    internal void Follow(SelectedRaid selected)
    {
        // The raid in which he still is goes by its own rules to the end.
        if (me.Game.IsAtHome) Take(selected);
        else chosenMeanwhile = selected;
    }

    void Take(SelectedRaid selected)
    {
        if (GoElsewhere(selected.raidID!) && IsReady) Unready();
        ownSoloPlay ??= me.Game.Raids.soloPlay;
        me.Game.Raids.soloPlay = selected.soloMode;
        me.Notices.OnRaidSelected.Raise();
    }

    internal void FollowCancel()
    {
        Unready();
        me.Notices.OnRaidCancelled.Raise();
        me.Game.TempRegion = null;
    }
}
