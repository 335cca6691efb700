using Draskel.Lockstep;

namespace Draskel.Simulation.Tests;

public sealed class TeamTests
{
    [Theory]
    [InlineData(2, "ann bob+ann cleo", "0 0 1")]          // the squad's second seat is reserved
    [InlineData(2, "ann cleo bob+ann", "0 0 1")]          // but not for a player who announced nobody
    [InlineData(2, "ann+bob cleo bob+ann", "0 1 0")]
    [InlineData(1, "ann bob+ann cleo", "0 1 2")]
    public void Squads_stay_together(int size, string players, string teams)
    {
        using var raid = new Arena(config => (config.TeamSize, config.PlayerCount) = (size, 9));
        var names = new List<string>();
        foreach (var player in players.Split(' '))
        {
            var parts = player.Split('+');
            raid.Join(parts[0], data => data.Teammates.AddRange(parts[1..])).Step();
            names.Add(parts[0]);
        }

        Assert.Equal(teams, string.Join(' ', names.Select(name => raid.Frame.Ref<PlayerLink>(raid.Character(name)).TeamID)));
    }

    [Fact]
    public void A_deathmatch_brings_the_dead_back_into_their_team_and_ends_once()
    {
        using var raid = new Arena(config => (config.GameModeCode, config.PlayerCount, config.TeamSize) = (GameMode.Deathmatch, 2, 1));
        raid.Join("ann").Step().Join("bob").Play(slots: 2);
        for (var kill = 1; kill <= 15; kill++)
        {
            Assert.True(raid.Global.Playing);
            var victim = raid.Character("bob");
            raid.Frame.Signals.OnKilled(victim, raid.Character("ann"));
            Assert.NotEqual(victim, raid.Character("bob"));
            Assert.Equal(1, raid.Frame.Ref<PlayerLink>(raid.Character("bob")).TeamID);
        }

        raid.Step(3);
        Assert.False(raid.Global.Playing);
        Assert.Equal(15, raid.Frame.Ref<PlayerLink>(raid.Character("ann")).Kills);
    }

    [Fact]
    public void Every_mark_that_a_score_passes_is_rewarded_once_and_first()
    {
        using var raid = new Arena(
            config =>
            {
                config.ScoreModeCode = ScoreMode.Gold;
                foreach (var mark in (int[])[3, 5, 9]) config.KillStreakConfigs.Add(new() { Score = mark, Action = Arena.Ref<AssetRefScoreStreakConfig>("exit") });
            },
            assets: new ScoreStreakConfig_Extract { Name = "exit", Type = TypeScoreStreak.Extract });
        raid.Join("ann").Play();
        Assert.Equal(ExtractionState.HIDDEN, Zone(raid).State);

        raid.Frame.Signals.OnGoldPickup(raid.Character("ann"), 2);
        raid.Frame.Signals.OnGoldPickup(raid.Character("ann"), 4);
        Assert.Equal(2, raid.Raised<EventScoreReach>().Count());
        Assert.Equal([2, 6], raid.Raised<EventOnTeamScoreUpdated>().Select(told => told.score));
        Assert.Equal(ExtractionState.WAITING, Zone(raid).State);
    }

    private static Extraction Zone(Arena raid)
    {
        foreach (var zone in raid.Frame.Each<Extraction>()) return raid.Frame.Ref<Extraction>(zone);
        return default;
    }
}
