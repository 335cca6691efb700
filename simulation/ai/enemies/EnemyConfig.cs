namespace Draskel.Simulation;

/// <summary>What an enemy is worth.</summary>
[AssetFolder("bounties"), ByName]
public sealed class EnemyConfig : Asset, IChecked
{
    /// <summary>The enemy's price, paid from the raid's budget for enemies.</summary>
    [Allowed(0, 10000)] public int Cost { get; init; }

    /// <summary>How many coins the enemy carries.</summary>
    [Allowed(0, InventoryItem.MostInStack)] public int GoldValue { get; init; }

    /// <summary>The chance that the enemy carries an item from the raid's loot, from 0 to 1.</summary>
    [Allowed(0, 1)] public Fixed LootRate { get; init; }

    /// <summary>Experience for the killer.</summary>
    [Allowed(0, 100000)] public int Xp { get; init; }

    public void Check(CheckReport report)
    {
        if (Cost <= 0) report.Problem(nameof(Cost), "is 0 or less: a raid could buy endlessly many. Write 1 or more.");
    }
}
