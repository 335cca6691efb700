namespace Draskel.Simulation.Tests;

public sealed class SystemOrderTests
{
    /// <summary>Signals reach systems in the order in which <c>SystemSetup</c> lists them, and the raid's rules rely on this order.</summary>
    [Theory]
    [InlineData(typeof(EnemySystem), typeof(HealthSystem))]         // an enemy is slowed by the hit that kills it
    [InlineData(typeof(MovementSystem), typeof(HealthSystem))]
    [InlineData(typeof(HealthSystem), typeof(InventorySystem))]     // the dead drop their things
    [InlineData(typeof(HealthSystem), typeof(ArmorSystem))]
    [InlineData(typeof(DeathmatchSystem), typeof(ExtractionSystem))]
    [InlineData(typeof(PlayerSpawnSystem), typeof(MapLeaderSystem))] // a player who leaves is gone before the next leader is chosen
    [InlineData(typeof(DeathmatchSystem), typeof(PlayerSystem))]    // scores are ready before bots are equipped
    public void One_comes_before_the_other(Type first, Type second)
    {
        var order = SystemSetup.CreateSystems(new RuntimeConfig()).Select(system => system.GetType()).ToList();
        Assert.InRange(order.IndexOf(first), 0, order.IndexOf(second) - 1);
    }

    [Fact]
    public void The_game_starts_and_runs()
    {
        using var test = new TestFrame(new DraskelGame(), new RuntimeConfig { Seed = 1 }, log: (level, line) => Assert.Fail(line));
        test.Step(10);
        Assert.Equal(10, test.Frame.Number);
    }
}
