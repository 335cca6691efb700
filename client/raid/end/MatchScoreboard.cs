using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>How often each team of a match has killed, the best first.</summary>
public sealed class MatchScoreboard : Component
{
    LeaderboardRow[] teams = [];

    public IReadOnlyList<LeaderboardRow> Teams => teams;

    public UiRect Dress(At at) => new UiRect("Teams", at) { this, HudParts.Drawing(Paint) }.Inactive();

    public void Fill()
    {
        teams = [];
        if (!Q.TryGetDeathmatchScores(out var scores) || !Q.TryGetAllPlayers(out var players)) return;

        // A team may have several entries. Only the first one counts.
        teams = [.. scores.DistinctBy(static team => team.TeamID).OrderByDescending(static team => team.Score).Select(team => new LeaderboardRow(
            string.Join(" and ", players.Where(player => player.TeamID == team.TeamID).Select(static player => $"{player.Username}")),
            team.Score, GameManager.Instance!.IsInSameTeamAsLocal(team.TeamID)))];
    }

    void Paint(Painter paint, Rect area)
    {
        if (teams.Length > 0) Leaderboard.Draw(paint, area with { Height = Leaderboard.HeightOf(teams.Length) }, teams, Icon.Skull);
    }
}
