using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

/// How well the player does against others. The server keeps it.
public sealed class Rating(SocialPlayer me)
{
    const string LEADERBOARD_ELO = "leaderboard_elo";

    Task<bool> settling = Task.FromResult(true);

    public int Elo { get; private set; }

    static EloTier[] Tiers => Content.Asset<EloTier[]>("ratings");

    /// None below the first one.
    public EloTier? CurrentEloTier => Array.FindLast(Tiers, tier => tier.requiredElo <= Elo);

    /// The current one again when there is nothing higher.
    public EloTier? NextEloTier => Array.Find(Tiers, tier => tier.requiredElo > Elo) ?? CurrentEloTier;

    public async Task UpdateELO()
    {
        try
        {
            if (await me.Client.ReadRank(LEADERBOARD_ELO, me.Id) is [var own, ..] && int.TryParse(own.Score, out var elo))
            {
                Elo = elo;
                return;
            }
        }
        catch (BackendError error)
        {
            SocialPlayer.Report("updating ELO", error);
            return;
        }
        Elo = 0;
        Log.Info("No ELO found");
    }

    public async Task<bool> AddScoreToLeaderboard(long score, string leaderboardID) =>
        !string.IsNullOrEmpty(leaderboardID) && await Add(score, leaderboardID) == null;

    /// For whoever sets up a server that has none yet.
    public async Task CreateLeaderboard()
    {
        var body = JsonSerializer.Serialize(new { id = LEADERBOARD_ELO, authoritative = false, reset = "null", metadata = new { } });
        Log.Info(body);
        try
        {
            await me.Client.Call(Procedure.createLeaderboard, body);
            Log.Info("Leaderboard created");
        }
        catch (BackendError error)
        {
            Log.Error(error.Message);
        }
    }

    /// Written down first: should the server be away or the game crash, the change counts as soon as both are there again.
    /// `raid`: who crashes at its end may come back and see it end again, but it counts once.
    public Task<bool> AddOrRemoveELO(long score, string raid = "")
    {
        var owed = me.Game.OwedRating is { } known && known.UserId == me.Id ? known : new(me.Id, null, []);
        if (raid != "" && raid == owed.Raid) return Task.FromResult(true);
        me.Game.OwedRating = owed with { Changes = [.. owed.Changes, score], Raid = raid == "" ? owed.Raid : raid };
        return Settle();
    }

    internal void Listen() => me.Socket.Connected += () =>
    {
        if (Owed != null) MainThread.Forget(Settle(), "Settling the rating");
    };

    /// After the login.
    internal async Task Enter()
    {
        await UpdateELO();
        if (Owed != null) await Settle();
    }

    /// Of this player: there may be others on other servers.
    OwedRating? Owed => me.Game.OwedRating is { Changes.Length: > 0 } owed && owed.UserId == me.Id ? owed : null;

    Task<bool> Settle() => settling.IsCompleted ? settling = SendOwed() : settling;

    /// None: it is taken. Otherwise why the server has refused.
    async Task<BackendError?> Add(long score, string leaderboardID)
    {
        try
        {
            await me.Client.Call(Procedure.addScoreToLeaderboard, JsonSerializer.Serialize(new { id = leaderboardID, score, ownerId = me.Id }));
        }
        catch (BackendError error)
        {
            Log.Error(error.Message);
            return error;
        }
        await UpdateELO();
        return null;
    }

    /// False: the server has refused the last one.
    async Task<bool> SendOwed()
    {
        var isTaken = true;
        while (Owed is { } owed)
        {
            // An answer was lost, but perhaps not the change.
            if (owed.Before != null) await UpdateELO();
            var before = owed.Before ?? Elo;
            if (Elo == before)
            {
                // Another raid may have ended while the server was asked.
                me.Game.OwedRating = Owed! with { Before = before };
                var refusal = await Add(owed.Changes[0], LEADERBOARD_ELO);

                // Its own fault, as a database that is away, or more wins at once than it takes. They stay owed.
                if (refusal is { StatusCode: >= 500 or 429 }) return false;
                isTaken = refusal == null;
            }
            me.Game.OwedRating = Owed! with { Before = null, Changes = Owed!.Changes[1..] };
            if (isTaken) me.Notices.OnELOChanged.Raise(before, Elo);
        }
        return isTaken;
    }
}
