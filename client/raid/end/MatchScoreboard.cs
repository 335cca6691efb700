using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>How often each team of a match has killed, the best first.</summary>
public sealed class MatchScoreboard : Component
{
    private LeaderboardRow[] _teams = [];

    public IReadOnlyList<LeaderboardRow> Teams => _teams;

    public UiRect Dress(At at) => new UiRect("Teams", at) { this, HudParts.Drawing(Paint) }.Inactive();

    public void Fill()
    {
        _teams = [];
        if (!Q.TryGetDeathmatchScores(out var scores) || !Q.TryGetAllPlayers(out var players)) return;

        // A team may have several entries. Only the first one counts.
        _teams = [.. scores.DistinctBy(static team => team.TeamId).OrderByDescending(static team => team.Score).Select(team => new LeaderboardRow(
            string.Join(" and ", players.Where(player => player.TeamId == team.TeamId).Select(static player => $"{player.Username}")),
            team.Score, GameManager.Instance!.IsInSameTeamAsLocal(team.TeamId)))];
    }

    private void Paint(Painter paint, Rect area)
    {
        if (_teams.Length > 0) Leaderboard.Draw(paint, area with { Height = Leaderboard.HeightOf(_teams.Length) }, _teams, Icon.Skull);
    }
}
