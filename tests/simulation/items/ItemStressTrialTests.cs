using Draskel.Trials.Items;

namespace Draskel.Simulation.Tests;

public sealed class ItemStressTrialTests
{
    /// <summary><c>headless -- items</c> does the same for as long as one likes.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_players_ask_for_nothing_is_lost_or_doubled(int seed)
    {
        using var traffic = new ItemStressTrial(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets, seed);
        string[] usual =
            ["moved", "changed places", "stacked", "put on", "taken off", "dropped", "dropped from a slot", "picked up", "gadgets used"];

        // If designers change the items, some of the `usual` events may take more commands to happen.
        while (traffic.Sent < 5000 || (traffic.Sent < 100_000 && !usual.All(HasHappened))) Assert.Null(traffic.Step());

        Assert.All(usual, happened => Assert.True(HasHappened(happened), happened));

        bool HasHappened(string deed) => traffic.Counts.GetValueOrDefault(deed) > 0;
    }
}
