/*
 * Runs two skirmishes with the same content and seed in lockstep and compares their checksums
 * after each tick, so a difference is caught in the tick where it arises.
 */
using Draskel.Trials.Arena;

namespace Draskel.Simulation.Tests;

public sealed class SkirmishTests
{
    [Fact]
    public void Five_teams_fight_until_one_is_left_and_every_time_alike()
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame()).Assets;
        using var first = new Skirmish(content, seed: 1);
        using var second = new Skirmish(content, seed: 1);
        while (first.TeamsLeft > 1)
        {
            first.Step();
            second.Step();
            Assert.Equal(first.Frame.Checksum(), second.Frame.Checksum());
            // Five minutes at 60 ticks a second, so that a stalemate fails instead of looping
            // forever.
            Assert.InRange(first.Frame.Number, 0, 60 * 60 * 5);
        }

        Assert.All(["killed", "went down", "knocked back", "slowed"], happened => Assert.NotEqual(0, first.Counts[happened]));
    }
}
