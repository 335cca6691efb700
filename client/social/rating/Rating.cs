using System.Text.Json;
using Draskel.Online;

namespace Draskel.Client;

/// How well the player does against others. The server keeps it.
public sealed class Rating(SocialPlayer me)
{
    const string LEADERBOARD_ELO = "leaderboard_elo";

    public int Elo { get; private set; }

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

    public async Task<bool> AddOrRemoveELO(long score)
    {
        var before = Elo;
        if (!await AddScoreToLeaderboard(score, LEADERBOARD_ELO)) return false;
        me.Notices.OnELOChanged.Raise(before, Elo);
        return true;
    }
}
