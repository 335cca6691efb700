namespace Draskel.Generation;

/// <summary>The enemies of a raid.</summary>
[AssetFolder("enemy-tables"), ByName]
public sealed class EnemyTable : Asset, IChecked
{
    /// <summary>The enemies that guard loot, and those that attack later in the raid. Each loot point has a budget, for which its guards are drawn.</summary>
    public WeightedValue<AssetRefEntityPrototype>[] EnemyPool { get; init; } = [];

    /// <summary>The enemy that is spread over the whole map.</summary>
    public AssetRefEntityPrototype FillEnemy { get; init; }

    /// <summary>Draws enemies until the budget is spent, or no enemy costs less than the rest of it.</summary>
    public AssetRefEntityPrototype[] GetEnemyBatch(int budget, AssetDatabase assets, ClientRandom random)
    {
        var batch = new List<AssetRefEntityPrototype>();
        var candidates = EnemyPool.Select(enemy => (Enemy: enemy, Cost: CostOf(assets, enemy.Value))).ToList();
        while (budget > 0 && candidates.Exists(candidate => candidate.Cost < budget))
        {
            candidates.RemoveAll(candidate => candidate.Cost > budget);
            var drawn = candidates[random.WeightedIndex(candidates.Count, place => candidates[place].Enemy.Weight.Raw)];
            batch.Add(drawn.Enemy.Value);
            budget -= drawn.Cost;
        }

        return [.. batch];
    }

    public void Check(CheckReport report)
    {
        report.CheckTable(nameof(EnemyPool), EnemyPool);
        report.CheckEnemies(nameof(EnemyPool), EnemyPool.Select(enemy => enemy.Value));
        report.CheckEnemies(nameof(FillEnemy), FillEnemy);

        // Reports a table without an enemy that costs 1. Enemies with a misspelt name cost `int.MaxValue`. With one of them, nothing is reported: it may be
        // meant to cost 1.
        if (EnemyPool.Length > 0 && EnemyPool.All(enemy => CostOf(report.Assets, enemy.Value) is > 1 and < int.MaxValue))
            report.Problem(nameof(EnemyPool), "has nobody who costs 1, so small places stay empty.");
        CheckCosts(report);
    }

    /// <summary>Reports enemies that cost more than any raid's whole budget.</summary>
    private void CheckCosts(CheckReport report)
    {
        var most = report.Assets.All.OfType<PlayData>().Select(static raid => raid.EnemyBudget).DefaultIfEmpty(int.MaxValue).Max();
        foreach (var enemy in EnemyPool.Select(enemy => report.Assets.Find<EntityPrototype>(enemy.Value.Id)?.Find<EnemyPrototype>()))
        {
            if (report.Assets.Find<EnemyConfig>(enemy?.Config.Id ?? default) is { } bounty && bounty.Cost > most)
                report.ProblemIn(bounty, $"\"{nameof(bounty.Cost)}\"", nameof(bounty.Cost),
                    $"is {bounty.Cost}, and no raid's enemyBudget is above {most}: he would never come. Write less.");
        }
    }

    private static int CostOf(AssetDatabase assets, AssetRefEntityPrototype enemy) =>
        assets.Find<EntityPrototype>(enemy.Id)?.Find<EnemyPrototype>() is { } part
            && assets.Find<EnemyConfig>(part.Config.Id) is { } config
            ? Math.Max(1, config.Cost)
            : int.MaxValue;
}

[AssetReference(typeof(EnemyTable))] public partial struct AssetRefEnemyTable;
