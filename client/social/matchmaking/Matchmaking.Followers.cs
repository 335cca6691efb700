using Draskel.Online;

namespace Draskel.Client;

// What the server and the squad's leader decide for this player.
public sealed partial class Matchmaking
{
    internal void Listen() => me.Socket.Matched += matched =>
    {
        // `Go` changes the stage at once, so that the search can't end in another way before the match is handled. If the player's raid has already begun, `Go`
        // fails, and he doesn't follow these opponents.
        if (me.Choice.IsForMatch(matched.PlayDataId) && Go(Stage.Away)) me.InTurn(() => Receive(matched), "A match");
        else StayBehind();
    };

    /// <summary>Keeps the player at home while his squad is on its way into a raid. The other members are notified, so that they don't wait for him.</summary>
    private void StayBehind()
    {
        if (_stage == Stage.Away) return;
        CallOff();
        var answer = new SetReadyStatus(me.Id, Ready: false, StaysHome: true);
        MainThread.Forget(
            me.Squad.Answer(OpcodeForceMatchmakingStart, () => me.Squad.Say(OpcodeSetReadyStatus, answer)),
            "Telling the squad that the player stays at home");
    }

    private async Task Receive(Matched matched)
    {
        LogTolvanhex.Social.Log($"Matched with party: {matched.Token}, {matched.Users.Count} connected users");
        try
        {
            CurrentMatch = await me.Socket.JoinMatch(matched);
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            UIManager.Toast(error.Message);
            EndMatch();
            StayBehind();

            // The squad's members can only enter a match with their leader. So if the leader has failed to join it, they are told that the raid is cancelled.
            if (me.Squad.IsLeader) TellCancel();
            return;
        }
        SetOut(matched, CurrentMatch.Id, me.Game.TempRegion is { Length: > 0 } leaders ? leaders : me.Game.Region, matched.Users.Count);
    }

    internal void Follow(PartyMatchmakingInfo search)
    {
        LogTolvanhex.Social.Log("Received party data: Matchmaking search");
        LogTolvanhex.Social.Log($"Matchmaking search party: {search.PartyId}");
        me.Game.TempRegion = search.Region;
        if (Follow(search.PlayId!, search.SoloMode, Stage.Following)) me.Notices.OnMatchmakerStarted.Raise();
    }

    internal void Follow(PlayCancel cancel)
    {
        LogTolvanhex.Social.Log("Received party data: Matchmaking cancel");
        if (cancel.Automatic && Go(Stage.Called)) SetReadyStatus(false);
        else
        {
            CallOff($"{me.Squad.LeaderName} has called the search off");
            AskAgain();
        }
        me.Game.TempRegion = null;
    }

    internal void Follow(PartyMatchmakingForceStart start)
    {
        LogTolvanhex.Social.Log("Received party data: Force matchmaking start");
        LogTolvanhex.Social.Log($"Force matchmaking start party: {start.MatchId}");
        LogTolvanhex.Social.Log($"Force matchmaking start play: {start.PlayId}");
        if (!Follow(start.PlayId!, start.SoloMode, Stage.Away)) return;
        SetOut(null, start.MatchId!, start.Region ?? "", me.Squad.Members.Count, start.Duration);
    }

    /// <summary>Takes the player into a raid. If that fails, he is at home again, and can play.</summary>
    private void SetOut(Matched? matched, string room, string region, int players, float? seconds = null)
    {
        // No squad or match meets in a private room: its first player would choose the raid for all others.
        if (PrivateRooms.IsPrivate(room))
        {
            UIManager.Toast("The server has sent you to another raid than yours");
            EndMatch();
            return;
        }
        try
        {
            Begin(matched, seconds);
            me.Game.StartRaid(room, region, players, MultiplayerManager.SessionMode.Networked);
        }
        catch
        {
            EndMatch();
            throw;
        }
    }

    internal void FollowCancel()
    {
        // In the stage `Called`, the end of the search has already made the player unready. He still has to say that he doesn't come along.
        if (IsReady || _stage == Stage.Called) SetReadyStatus(false);
        me.Notices.OnRaidCancelled.Raise();
        me.Game.TempRegion = null;
    }

    /// <summary>Follows the leader to the next stage. False: the player stays at home, or in the raid that he is in.</summary>
    private bool Follow(string raidId, bool soloMode, Stage next)
    {
        if (!me.Game.IsAtHome || _stage == Stage.Away) return false;
        if (me.Choice.TryAgree(raidId, soloMode) && Go(next)) return true;
        if (next == Stage.Away) StayBehind();
        else CallOff();
        return false;
    }
}
