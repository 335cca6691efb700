using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The three richest players, or in a deathmatch those with most kills. The last row is the local player's if he is further down.</summary>
public sealed class InGameLeaderboard : Component
{
    const int Rows = 3;

    LeaderboardRow[] shown = [];
    int icon = Icon.Coins, crowd;

    public IReadOnlyList<LeaderboardRow> Shown => shown;

    public UiRect Dress(At at) => new("Leaderboard", at) { this, HudParts.Drawing(Paint) };

    /// <summary>Ranks the players by their scores. <c>all</c>: in any order. Players with equal scores keep that order.</summary>
    public void Rank(IEnumerable<LeaderboardRow> all)
    {
        LeaderboardRow[] ranked = [.. all.OrderByDescending(each => each.Score).Select((each, i) => each with { Place = i + 1 })];
        var own = Array.FindIndex(ranked, each => each.Own);
        if (own >= Rows) ranked[Rows - 1] = ranked[own];
        shown = [.. ranked.Take(Rows)];
    }

    protected override void OnCreated()
    {
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ =>
        {
            shown = [];
            Node.Active = Q.FV.RuntimeConfig.GameModeCode != GameMode.None;
            Refresh();
        });
        SimulationEvents.SubscribeTrue<EventGoldPickup>(this, _ => Refresh());
        SimulationEvents.SubscribeTrue<EventKilled>(this, killed =>
        {
            if (Q.FP.Has<PlayerLink>(killed.character) || !CollectedAmountDisplay.IsGoldMode) Refresh();
        });
    }

    /// <summary>Updates the list as soon as a player joins or leaves, not only at the next score.</summary>
    protected override void OnFrame()
    {
        if (Q.IsPlaying && crowd != Crowd()) Refresh();
    }

    /// <summary>A hash of the players who are there: it changes when one comes or goes.</summary>
    static int Crowd()
    {
        var crowd = 0;
        foreach (var player in Q.FV.Each<PlayerLink, PlayerCharacter>()) crowd = HashCode.Combine(crowd, player);
        return crowd;
    }

    void Refresh()
    {
        var verified = Q.FV;
        crowd = Crowd();
        var byKills = verified.RuntimeConfig.GameModeCode == GameMode.Deathmatch;
        if (!byKills && !CollectedAmountDisplay.IsGoldMode || !Q.TryGetAllPlayers(out var players)) return;
        icon = byKills ? Icon.Skull : Icon.Coins;
        Rank(players.Select(link =>
        {
            var isMe = Q.IsMe(link.Character);
            return new LeaderboardRow(isMe ? "You" : $"{link.Username}", byKills ? link.Kills : link.Gold, isMe);
        }));
    }

    void Paint(Painter paint, Rect area)
    {
        if (shown.Length > 0) Leaderboard.Draw(paint, area with { Height = Leaderboard.HeightOf(shown.Length) }, shown, icon);
    }
}
