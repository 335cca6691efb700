using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// How the player gets from one squad to another.
public sealed partial class Squad
{
    private const double SecondsToMeet = 3;

    /// <summary>How long, and how often, a busy server is asked to let the player back into his squad. The splash screen stays that long.</summary>
    private const double SecondsToRejoin = 10, SecondsToRepeat = 1;

    private Task _lastMove = Task.CompletedTask;

    /// <summary>The player is leaving his squad, or is on his way from it to another one.</summary>
    private bool _isLeaving;

    /// <summary>After the game's start, takes the player back to his last squad if it still has a place for him, and otherwise founds a new one.</summary>
    internal async Task Enter()
    {
        if (me.Game.LastSquad is { Length: > 0 } last && await ComeBack(last)) return;
        await CreateSquad();
    }

    /// <summary>False: the squad is gone, or the server was busy all the time. If it was only busy, the squad stays saved in <c>LastSquad</c>.</summary>
    private async Task<bool> ComeBack(string last)
    {
        for (var end = Clock.SinceStart + SecondsToRejoin; Clock.SinceStart < end;)
        {
            try
            {
                await me.Socket.JoinParty(last, again: true);
                while (Current == null) await MainThread.NextFrame();
                return true;
            }
            catch (BackendException error) when (error.IsPassing)
            {
                LogTolvanhex.Social.Log($"The server can't let him back into his squad yet: {error.Message}");
            }
            catch (BackendException error)
            {
                LogTolvanhex.Social.Log($"The last squad is gone: {error.Message}");
                me.Game.LastSquad = "";
                return false;
            }

            for (var next = Clock.SinceStart + SecondsToRepeat; Clock.SinceStart < next;) await MainThread.NextFrame();
        }
        return false;
    }

    /// <summary>Founds a squad if the player has none.</summary>
    public Task<bool> CreateSquad() => InTurn(() => Current == null ? FoundOwnSquad() : Task.FromResult(true));

    /// <summary>Makes sure that the player has a squad. He may have none if the server was away before: then one is founded now. False: that has
    /// failed.</summary>
    public async Task<bool> Need() => Current != null || await me.TryForPlayer("creating party", CreateSquad) && Current != null;

    private Task<bool> FoundOwnSquad() => me.Try("creating party", async () =>
    {
        var party = await me.Socket.CreateParty(open: true, SquadSize);
        LogTolvanhex.Social.Log($"Created party: {party.Id}");
        await Take(party);

        // Notifies the screens that show what the squad's members wear.
        await UpdateLoadout();
        me.Notices.OnSquadCreated.Raise(party);
    });

    /// <summary>False: the server has refused, and the player stays in his squad.</summary>
    public Task<bool> JoinSquad(string partyId) => InTurn(() => me.Try("joining party", () => GoTo(partyId)));

    /// <summary>Gives the player a new squad of his own. A player who joins another player's squad needn't call this first.</summary>
    public async Task<bool> LeaveSquad()
    {
        var hasLeft = false;
        if (Current is { } party) await me.TryForPlayer("leaving party", async () => hasLeft = await InTurn(() => Leave(party)));
        return hasLeft;
    }

    /// <summary>Leaves <c>party</c> for a new squad, unless the player is in another one by now.</summary>
    private async Task<bool> Leave(Party party)
    {
        // Waits until a lost connection is back, since another player may lead the squad by then. Only the leader calls its raids off.
        await me.AwaitConnection();
        if (party.Id != Current?.Id) return true;
        return await me.Try("leaving party", async () =>
        {
            if (IsLeader)
            {
                await me.Matchmaking.CancelRaid();
                await me.Matchmaking.CancelMatchmaking(auto: false);
            }
            _isLeaving = true;
            try
            {
                await me.Socket.LeaveParty(party.Id);

                // Waits until all earlier messages are handled. Just after reconnecting, one of them may still say that the player is in this squad.
                await me.AwaitNews();
            }
            finally
            {
                _isLeaving = false;
            }
            LogTolvanhex.Social.Log("Left party");
            Forget();
            await FoundOwnSquad();
        });
    }

    public Task AcceptPlayInvite()
    {
        // The invitation is read before this move waits for its turn: while it waits, the player may be asked about another invitation.
        var squad = me.Invitations.LastPartyId;
        var inviter = me.Invitations.LastInviterId;
        return InTurn(() => Accept(squad, inviter));
    }

    private async Task<bool> Accept(string? squad, string inviter)
    {
        // If the player is in this squad already, nothing is left to do. For example, two friends have invited each other, and one of them has already
        // accepted.
        if (squad == null || squad == Current?.Id || GetSquadMember(inviter) != null) return false;
        try
        {
            await GoTo(squad);
        }
        catch (BackendException error)
        {
            SocialPlayer.Report("joining party", error);

            // If the player has invited this friend, too, the friend may be on his way here. Then no error is shown.
            var end = Clock.SinceStart + SecondsToMeet;
            while (me.Invitations.LastInvitedId == inviter && GetSquadMember(inviter) == null && Clock.SinceStart < end) await MainThread.NextFrame();
            if (GetSquadMember(inviter) == null) me.Tell(error.Message);
        }
        catch (BackendUnreachableException error)
        {
            UIManager.Toast(error.Message);
        }
        return true;
    }

    /// <summary>Runs one move after the other, since each takes several answers of the server. After two at once, the player would be in a squad unknown to the server.</summary>
    private async Task<bool> InTurn(Func<Task<bool>> move)
    {
        var before = _lastMove;
        var isOver = new TaskCompletionSource();
        _lastMove = isOver.Task;
        try
        {
            await before;
            return await move();
        }
        finally
        {
            isOver.SetResult();
        }
    }

    /// <summary>Takes the player to another squad. He stays in his own until the other squad has taken him in. If two players go to each other's squad at the
    /// same moment, the server lets one of them stay.</summary>
    private async Task GoTo(string partyId)
    {
        _isLeaving = Current != null;
        try
        {
            await me.Socket.JoinParty(partyId);

            // Waits for the squad's members, which the server sends after its answer.
            for (var end = Clock.SinceStart + SecondsToMeet; Current?.Id != partyId && Clock.SinceStart < end;) await MainThread.NextFrame();
        }
        finally
        {
            _isLeaving = false;
        }
        await me.TrySetStatus(PlayerStatusCode.Online);
        LogTolvanhex.Social.Log($"Joined party: {partyId}");
    }
}
