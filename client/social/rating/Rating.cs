using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

/// How well the player does against others. The server keeps it.
public sealed class Rating(SocialPlayer me)
{
    const string LEADERBOARD_ELO = "leaderboard_elo";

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
            if (await me.Client.ReadRank(LEADERBOARD_ELO, me.Id) is [{ Score.Length: > 0 } own, ..])
            {
                Elo = int.Parse(own.Score);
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

    public async Task<bool> AddScoreToLeaderboard(long score, string leaderboardID)
    {
        if (string.IsNullOrEmpty(leaderboardID)) return false;
        try
        {
            await me.Client.Call("addScoreToLeaderboard", JsonSerializer.Serialize(new { id = leaderboardID, score, ownerId = me.Id }));
        }
        catch (BackendError error)
        {
            Log.Error(error.Message);
            return false;
        }
        await UpdateELO();
        return true;
    }

    /// For whoever sets up a server that has none yet.
    public async Task CreateLeaderboard()
    {
        var body = JsonSerializer.Serialize(new { id = LEADERBOARD_ELO, authoritative = false, reset = "null", metadata = new { } });
        Log.Info(body);
        try
        {
            await me.Client.Call("createLeaderboard", body);
            Log.Info("Leaderboard created");
        }
        catch (BackendError error)
        {
            Log.Error(error.Message);
        }
    }

    public async Task<bool> AddOrRemoveELO(long score)
    {
        var before = Elo;
        if (!await AddScoreToLeaderboard(score, LEADERBOARD_ELO)) return false;
        me.Notices.OnELOChanged.Raise(before, Elo);
        return true;
    }
}
