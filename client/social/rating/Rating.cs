using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

/// <summary>How well the player does against others. The server keeps it.</summary>
public sealed class Rating(SocialPlayer me)
{
    private const string LeaderboardElo = "leaderboard_elo";

    private Task<bool> _settling = Task.FromResult(true);

    public int Elo { get; private set; }

    private static EloTier[] Tiers => Content.Asset<EloTier[]>("ratings");

    /// <summary>Null: the rating is below the first tier.</summary>
    public EloTier? CurrentEloTier => Array.FindLast(Tiers, tier => tier.RequiredElo <= Elo);

    /// <summary>The current tier if there is no higher one.</summary>
    public EloTier? NextEloTier => Array.Find(Tiers, tier => tier.RequiredElo > Elo) ?? CurrentEloTier;

    public Task UpdateELO() => ReadElo();

    public async Task<bool> AddScoreToLeaderboard(long score, string leaderboardId) =>
        !string.IsNullOrEmpty(leaderboardId) && await Add(score, leaderboardId, UnconfirmedRating.NewId()) == null;

    /// <summary>For the setup of a server that has no leaderboard yet.</summary>
    public async Task CreateLeaderboard()
    {
        var body = JsonSerializer.Serialize(new { id = LeaderboardElo, authoritative = false, reset = "null", metadata = new { } });
        Log.Info(body);
        try
        {
            await me.Client.Call(Procedure.CreateLeaderboard, body);
            Log.Info("Leaderboard created");
        }
        catch (BackendException error)
        {
            Log.Error(error.Message);
        }
    }

    /// <summary>Changes the player's rating by <c>score</c>. The change is saved before it is sent: if the server is away or the game crashes, it is sent
    /// later. <c>raid</c>: the raid that has changed the rating. A player whose game crashes at the raid's end may come back and see that end again, but it
    /// counts once. Empty: no raid.</summary>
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

    /// <summary>Called after the login.</summary>
    internal async Task Enter()
    {
        await UpdateELO();
        if (Owed.Changes.Length > 0) await Settle();
    }

    private UnconfirmedRating Owed => me.Game.OwedBy(me.Client.Server, me.Id);

    private Task<bool> Settle() => _settling.IsCompleted ? _settling = SendOwed() : _settling;

    /// <summary>False: the server has refused to say.</summary>
    private async Task<bool> ReadElo()
    {
        try
        {
            var ranks = await me.Client.ReadRank(LeaderboardElo, me.Id);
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

    /// <summary>Null: the server has taken the change. Otherwise, why it has refused.</summary>
    private async Task<BackendException?> Add(long score, string leaderboardId, string change)
    {
        try
        {
            var body = JsonSerializer.Serialize(new { id = leaderboardId, score, ownerId = me.Id, change });
            await me.Client.Call(Procedure.AddScoreToLeaderboard, body);
        }
        catch (BackendException error)
        {
            Log.Error(error.Message);
            return error;
        }
        await UpdateELO();
        return null;
    }

    /// <summary>An older version of the game may have sent the first owed change without an id. If the rating has changed since then, the server has counted
    /// that change, and it is dropped here. False: the rating can't be read.</summary>
    private async Task<bool> ForgetCounted()
    {
        if (Owed is not { Before: { } before, Changes.Length: > 0 }) return true;
        if (!await ReadElo()) return false;
        var owed = Owed;
        me.Game.Keep(owed with { Before = null, Changes = Elo == before ? owed.Changes : owed.Changes[1..] });
        return true;
    }

    /// <summary>False: the server hasn't taken the last change.</summary>
    private async Task<bool> SendOwed()
    {
        if (!await ForgetCounted()) return false;
        var isTaken = true;
        while (Owed is { Changes: [var change, ..] } owed)
        {
            // Saves the change together with its id before it is sent. If an older version of the game has saved the change without an id, it has just got a
            // new one.
            me.Game.Keep(owed);
            var before = Elo;
            var refusal = await Add(change, LeaderboardElo, owed.Id);

            // The server can't take the change yet: its database is away, or it gets too many changes at once. The change stays owed, and is sent later.
            if (refusal is { IsPassing: true }) return false;
            isTaken = refusal == null;

            // Another raid may have ended while the server was asked.
            owed = Owed;
            me.Game.Keep(owed with { Id = UnconfirmedRating.NewId(), Changes = owed.Changes[1..] });
            if (isTaken) me.Notices.OnELOChanged.Raise(before, Elo);
        }
        return isTaken;
    }
}
