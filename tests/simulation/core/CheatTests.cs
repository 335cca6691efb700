using Draskel.Lockstep;
using Draskel.Trials.Cheating;

namespace Draskel.Simulation.Tests;

public sealed class CheatTests
{
    /// `headless -- cheat` does the same for as long as one likes.
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Nobody_is_harmed_by_a_changed_client_nor_does_it_gain_anything(int seed)
    {
        var trial = new CheatTrial(GameContent.Read(GameContent.Folder, new DraskelGame()).Assets, seed);
        trial.Run(2500);
        Assert.Empty(trial.Harm);
    }
}
