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

    public Task UpdateELO() => ReadElo();

    public async Task<bool> AddScoreToLeaderboard(long score, string leaderboardID) =>
        !string.IsNullOrEmpty(leaderboardID) && await Add(score, leaderboardID, OwedRating.NewId()) == null;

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
        catch (BackendException error)
        {
            Log.Error(error.Message);
        }
    }

    /// Written down first: should the server be away or the game crash, the change counts as soon as both are there again.
    /// `raid`: who crashes at its end may come back and see it end again, but it counts once.
    public Task<bool> AddOrRemoveELO(long score, string raid = "")
    {
        var owed = Owed;
        if (raid != "" && raid == owed.Raid) return Task.FromResult(true);
        me.Game.Keep(owed with { Changes = [.. owed.Changes, score], Raid = raid == "" ? owed.Raid : raid });
        return Settle();
    }

    internal void Listen() => me.Socket.Connected += () =>
    {
        if (Owed.Changes.Length > 0) MainThread.Forget(Settle(), "Settling the rating");
    };

    /// After the login.
    internal async Task Enter()
    {
        await UpdateELO();
        if (Owed.Changes.Length > 0) await Settle();
    }

    OwedRating Owed => me.Game.OwedBy(me.Client.Server, me.Id);

    Task<bool> Settle() => settling.IsCompleted ? settling = SendOwed() : settling;

    /// False: the server hasn't said.
    async Task<bool> ReadElo()
    {
        try
        {
            var ranks = await me.Client.ReadRank(LEADERBOARD_ELO, me.Id);
            if (ranks is not [var own, ..] || !int.TryParse(own.Score, out var elo))
            {
                elo = 0;
                Log.Info("No ELO found");
            }
            Elo = elo;
            return true;
        }
        catch (BackendException error)
        {
            SocialPlayer.Report("updating ELO", error);
            return false;
        }
    }

    /// None: it is taken. Otherwise why the server has refused.
    async Task<BackendException?> Add(long score, string leaderboardID, string change)
    {
        try
        {
            await me.Client.Call(Procedure.addScoreToLeaderboard, JsonSerializer.Serialize(new { id = leaderboardID, score, ownerId = me.Id, change }));
        }
        catch (BackendException error)
        {
            Log.Error(error.Message);
            return error;
        }
        await UpdateELO();
        return null;
    }

    /// What an older game has sent counts already if the rating is another one since. False: the server hasn't said.
    async Task<bool> ForgetCounted()
    {
        if (Owed is not { Before: { } before, Changes.Length: > 0 }) return true;
        if (!await ReadElo()) return false;
        var owed = Owed;
        me.Game.Keep(owed with { Before = null, Changes = Elo == before ? owed.Changes : owed.Changes[1..] });
        return true;
    }

    /// False: the server has refused the last one.
    async Task<bool> SendOwed()
    {
        if (!await ForgetCounted()) return false;
        var isTaken = true;
        while (Owed is { Changes: [var change, ..] } owed)
        {
            // With its id, which an older game hasn't given it.
            me.Game.Keep(owed);
            var before = Elo;
            var refusal = await Add(change, LEADERBOARD_ELO, owed.Id);

            // Its own fault, as a database that is away, or more wins at once than it takes. They stay owed.
            if (refusal is { IsPassing: true }) return false;
            isTaken = refusal == null;

            // Another raid may have ended while the server was asked.
            owed = Owed;
            me.Game.Keep(owed with { Id = OwedRating.NewId(), Changes = owed.Changes[1..] });
            if (isTaken) me.Notices.OnELOChanged.Raise(before, Elo);
        }
        return isTaken;
    }
}
