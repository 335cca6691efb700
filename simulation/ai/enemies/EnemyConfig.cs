namespace Draskel.Simulation;

/// What an enemy is worth.
[AssetFolder("bounties"), ByName]
public sealed class EnemyConfig : Asset, IChecked
{
    /// The enemy's price, paid from the raid's budget for enemies.
    [Allowed(0, 10000)] public int cost { get; init; }

    /// Coins that it carries.
    [Allowed(0, InventoryItem.MostInStack)] public int goldValue { get; init; }

    /// The chance of a piece of loot, from 0 to 1.
    [Allowed(0, 1)] public Fixed lootRate { get; init; }

    /// Experience for the killer.
    [Allowed(0, 100000)] public int xp { get; init; }

    public void Check(CheckReport report)
    {
        if (cost <= 0) report.Problem(nameof(cost), "is 0 or less: a raid could buy endlessly many. Write 1 or more.");
    }
}
