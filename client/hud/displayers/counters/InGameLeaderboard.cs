using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The three richest players, or in a deathmatch those with most kills. The last row is the local player's if he is further down.</summary>
public sealed class InGameLeaderboard : Component
{
    private const int Rows = 3;

    private LeaderboardRow[] _shown = [];
    private int _icon = Icon.Coins, _crowd;

    public IReadOnlyList<LeaderboardRow> Shown => _shown;

    public UiRect Dress(At at) => new("Leaderboard", at) { this, HudParts.Drawing(Paint) };

    /// <summary>Ranks the players by their scores. <c>all</c>: in any order. Players with equal scores keep that order.</summary>
    public void Rank(IEnumerable<LeaderboardRow> all)
    {
        LeaderboardRow[] ranked = [.. all.OrderByDescending(each => each.Score).Select((each, i) => each with { Place = i + 1 })];
        var own = Array.FindIndex(ranked, each => each.Own);
        if (own >= Rows) ranked[Rows - 1] = ranked[own];
        _shown = [.. ranked.Take(Rows)];
    }

    protected override void OnCreated()
    {
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ =>
        {
            _shown = [];
            Node.Active = Q.FV.RuntimeConfig.GameModeCode != GameMode.None;
            Refresh();
        });
        SimulationEvents.SubscribeTrue<EventGoldPickup>(this, _ => Refresh());
        SimulationEvents.SubscribeTrue<EventKilled>(this, killed =>
        {
            if (Q.FP.Has<PlayerLink>(killed.Character) || !CollectedAmountDisplay.IsGoldMode) Refresh();
        });
    }

    /// <summary>Updates the list as soon as a player joins or leaves, not only at the next score.</summary>
    protected override void OnFrame()
    {
        if (Q.IsPlaying && _crowd != Crowd()) Refresh();
    }

    /// <summary>A hash of the players who are there: it changes when one comes or goes.</summary>
    private static int Crowd()
    {
        var crowd = 0;
        foreach (var player in Q.FV.Each<PlayerLink, PlayerCharacter>()) crowd = HashCode.Combine(crowd, player);
        return crowd;
    }

    private void Refresh()
    {
        var verified = Q.FV;
        _crowd = Crowd();
        var byKills = verified.RuntimeConfig.GameModeCode == GameMode.Deathmatch;
        if (!byKills && !CollectedAmountDisplay.IsGoldMode || !Q.TryGetAllPlayers(out var players)) return;
        _icon = byKills ? Icon.Skull : Icon.Coins;
        Rank(players.Select(link =>
        {
            var isMe = Q.IsMe(link.Character);
            return new LeaderboardRow(isMe ? "You" : $"{link.Username}", byKills ? link.Kills : link.Gold, isMe);
        }));
    }

    private void Paint(Painter paint, Rect area)
    {
        if (_shown.Length > 0) Leaderboard.Draw(paint, area with { Height = Leaderboard.HeightOf(_shown.Length) }, _shown, _icon);
    }
}
