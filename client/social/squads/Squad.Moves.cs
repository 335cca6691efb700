using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// How the player gets from one squad to another.
public sealed partial class Squad
{
    const double SecondsToMeet = 3;

    /// Where the server can't let him in just then. The player waits for it behind the splash screen.
    const double SecondsToRejoin = 10, SecondsToRepeat = 1;

    Task lastMove = Task.CompletedTask;

    /// From the moment when the server is told.
    bool isLeaving;

    /// After a start of the game: back to the friend with whom the player was before, if there is still a place.
    internal async Task Enter()
    {
        if (me.Game.LastSquad is { Length: > 0 } last && await ComeBack(last)) return;
        await CreateSquad();
    }

    /// False: it is gone. Or the server has been busy all the time, and his next start asks again.
    async Task<bool> ComeBack(string last)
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

    /// If he has none.
    public Task<bool> CreateSquad() => InTurn(() => Current == null ? Found() : Task.FromResult(true));

    /// For what he can't do without one. The server may have been away when he should have got his own, and only whoever asks again gets it.
    public async Task<bool> Need() => Current != null || await me.TryForHim("creating party", CreateSquad) && Current != null;

    Task<bool> Found() => me.Try("creating party", async () =>
    {
        var party = await me.Socket.CreateParty(open: true, SQUAD_SIZE);
        LogTolvanhex.Social.Log($"Created party: {party.Id}");
        await Take(party);

        // Its record of the player is a new one, and nobody can be ready without his weapon in it.
        await UpdateLoadout();
        me.Notices.OnSquadCreated.Raise(party);
    });

    /// False: the player has no squad now. Otherwise it fills as soon as the server tells who is in it.
    public Task<bool> JoinSquad(string partyId) => InTurn(() => me.Try("joining party", () => GoTo(partyId)));

    /// The player then has a new squad of his own. Who goes to somebody else's needn't leave first.
    public async Task<bool> LeaveSquad()
    {
        var hasLeft = false;
        if (Current is { } party) await me.TryForHim("leaving party", async () => hasLeft = await InTurn(() => Leave(party)));
        return hasLeft;
    }

    /// He may have left it for another one meanwhile.
    async Task<bool> Leave(Party party)
    {
        // Somebody else may lead it when his line is back, and calls his own raids off.
        await me.AwaitLine();
        if (party.Id != Current?.Id) return true;
        return await me.Try("leaving party", async () =>
        {
            if (IsLeader)
            {
                await me.Matchmaking.CancelRaid();
                await me.Matchmaking.CancelMatchmaking(auto: false);
            }
            isLeaving = true;
            try
            {
                await me.Socket.LeaveParty(party.Id);

                // If the line was just taken up again, the news that he is in this squad may still wait.
                await me.AwaitNews();
            }
            finally
            {
                isLeaving = false;
            }
            LogTolvanhex.Social.Log("Left party");
            Forget();
            await Found();
        });
    }

    public Task AcceptPlayInvite()
    {
        // Of whoever asks while this one waits for its turn, nobody has spoken yet.
        var (squad, inviter) = (me.Invitations.LastPartyId, me.Invitations.LastInviterId);
        return InTurn(() => Accept(squad, inviter));
    }

    async Task<bool> Accept(string? squad, string inviter)
    {
        // Friends who have invited each other need only one of the two invitations.
        if (squad == null || squad == Current?.Id || GetSquadMember(inviter) != null) return false;
        try
        {
            await GoTo(squad);
        }
        catch (BackendException error)
        {
            SocialPlayer.Report("joining party", error);

            // Who has been invited too may be on his way here, and then there is nothing to complain about.
            for (var end = Clock.SinceStart + SecondsToMeet; me.Invitations.LastInvitedId == inviter && GetSquadMember(inviter) == null && Clock.SinceStart < end;)
                await MainThread.NextFrame();
            if (GetSquadMember(inviter) == null) me.Tell(error.Message);
        }
        catch (BackendUnreachableException error)
        {
            UIManager.Toast(error.Message);
        }
        return true;
    }

    /// Each move takes several answers of the server. After two at once the player would be in a squad of which it knows nothing.
    async Task<bool> InTurn(Func<Task<bool>> move)
    {
        var (before, isOver) = (lastMove, new TaskCompletionSource());
        lastMove = isOver.Task;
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

    /// He stays where he is until there is a place for him, and his mates keep him. Of two who go to each other at the same moment the server lets one stay.
    async Task GoTo(string partyId)
    {
        isLeaving = Current != null;
        try
        {
            await me.Socket.JoinParty(partyId);

            // Until the server has told who is there.
            for (var end = Clock.SinceStart + SecondsToMeet; Current?.Id != partyId && Clock.SinceStart < end;) await MainThread.NextFrame();
        }
        finally
        {
            isLeaving = false;
        }
        await me.TrySetStatus(PlayerStatusCode.Online);
        LogTolvanhex.Social.Log($"Joined party: {partyId}");
    }
}
