/*
 * Plays trials of three kinds from fixed seeds and passes when Harm is still empty once Run has
 * returned.
 */
using Draskel.Accounts;
using Draskel.Trials.Cheating;

namespace Draskel.Simulation.Tests;

public sealed class CheatTests
{
    /// <summary>
    /// xUnit makes a new instance of the class for each case, so the field is static: the content
    /// is read once, when a case first asks for it, and the cases share that one database.
    /// </summary>
    private static readonly Lazy<AssetDatabase> Content = new(() => RuleContext.ReadContent().Assets);

    /// <summary>A short trial with a changed client. <c>headless -- cheat</c> runs such trials for as long as you like.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Nobody_is_harmed_by_a_changed_client_nor_does_it_gain_anything(int seed)
    {
        var trial = new CheatTrial(Content.Value, seed);
        trial.Run(2500);
        Assert.Empty(trial.Harm);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(4)]
    public void Nor_by_one_that_leads(int seed)
    {
        var trial = new LeaderCheatTrial(Content.Value, seed);
        trial.Run(2000);
        Assert.Empty(trial.Harm);
    }

    [Fact]
    public void Nor_before_he_has_taken_a_step()
    {
        var trial = new FirstPlayerCheatTrial(Content.Value, seed: 5);
        trial.Run();
        Assert.Empty(trial.Harm);
    }
}
