namespace Draskel.Generation;

/// <summary>Enemies who come while a raid goes on: once, or again and again.</summary>
public sealed class SpawningSequenceInfo : IChecked
{
    public enum SpawnShape { Spread, Clump }

    public enum SpawnType { PoolSpawn, PatternSpawn }

    /// <summary>Each wave comes for one character, which is drawn at random. <c>Spread</c>: the enemies land all around this character. <c>Clump</c>: they land
    /// around a random point near it.</summary>
    public SpawnShape spawnShape { get; init; }

    /// <summary>Whether the enemies are drawn from <c>enemyPool</c>, or are exactly those of <c>enemyPattern</c>.</summary>
    public SpawnType spawnType { get; init; }
    public bool oneShot { get; init; }

    /// <summary>Seconds since the start of the raid. The enemies come between these two times. With <c>oneShot</c>, they come once, after
    /// <c>presenceTimeMin</c>.</summary>
    [Allowed(0, 100000)] public int presenceTimeMin { get; init; }
    [Allowed(0, 100000)] public int presenceTimeMax { get; init; }

    /// <summary>True: the seconds between two waves are drawn from the range between <c>spawnRateMin</c> and <c>spawnRateMax</c>. False: they are always
    /// <c>spawnRateMin</c>.</summary>
    public bool spawnRateRandom { get; init; }
    [Allowed(0, 100000)] public Fixed spawnRateMin { get; init; }
    [Allowed(0, 100000)] public Fixed spawnRateMax { get; init; }

    /// <summary>True: the number of enemies that come from <c>enemyPool</c> is drawn from <c>spawnAmountMin</c> on, and stays below <c>spawnAmountMax</c>.
    /// False: it is always <c>spawnAmountMin</c>.</summary>
    public bool spawnAmountRandom { get; init; }
    [Allowed(0, 100)] public int spawnAmountMin { get; init; }
    [Allowed(0, 100)] public int spawnAmountMax { get; init; }

    /// <summary>True: the distance at which the enemies appear is drawn from <c>spawnRangeMin</c> on, and stays below <c>spawnRangeMax</c>. False: it is always
    /// <c>spawnRangeMin</c>.</summary>
    public bool spawnRangeRandom { get; init; }
    [Allowed(0, 1000)] public int spawnRangeMin { get; init; }
    [Allowed(0, 1000)] public int spawnRangeMax { get; init; }

    public WeightedValue<AssetRefEntityPrototype>[] enemyPool { get; init; } = [];
    public AssetRefEntityPrototype[] enemyPattern { get; init; } = [];

    internal EnemyWave Wave => new()
    {
        From = presenceTimeMin, To = presenceTimeMax, IsClump = spawnShape == SpawnShape.Clump,
        EveryFrom = oneShot ? 0 : spawnRateMin,
        EveryTo = oneShot ? 0 : spawnRateRandom ? spawnRateMax : spawnRateMin,
        CountFrom = spawnAmountMin, CountTo = spawnAmountRandom ? spawnAmountMax : spawnAmountMin,
        DistanceFrom = spawnRangeMin, DistanceTo = spawnRangeRandom ? spawnRangeMax : spawnRangeMin,
        Always = spawnType == SpawnType.PatternSpawn ? [.. enemyPattern] : [], Enemies = enemyPool.ToWhole(),
    };

    public void Check(CheckReport report)
    {
        report.CheckEnemies(nameof(enemyPool), enemyPool.Select(enemy => enemy.Value));
        report.CheckEnemies(nameof(enemyPattern), enemyPattern);
        if (!oneShot && presenceTimeMax <= presenceTimeMin)
            report.Problem(nameof(presenceTimeMax), $"is {presenceTimeMax}, so that nobody ever comes. Write a time after presenceTimeMin.");
        if (spawnType == SpawnType.PoolSpawn && Math.Max(spawnAmountMin, spawnAmountRandom ? spawnAmountMax - 1 : 0) <= 0)
            report.Problem(nameof(spawnAmountMin), "is 0: nobody ever comes. Write how many.");
        CheckRange(nameof(spawnRateMax), spawnRateRandom, spawnRateMin, spawnRateMax);
        CheckRange(nameof(spawnAmountMax), spawnAmountRandom, spawnAmountMin, spawnAmountMax);
        CheckRange(nameof(spawnRangeMax), spawnRangeRandom, spawnRangeMin, spawnRangeMax);
        if (!oneShot && spawnRateMin <= 0) report.Problem(nameof(spawnRateMin), "is 0: the enemies would come in every frame.");
        if (spawnType == SpawnType.PoolSpawn) report.CheckTable(nameof(enemyPool), enemyPool);
        if (spawnType == SpawnType.PatternSpawn && enemyPattern.Length == 0)
            report.Problem(nameof(enemyPattern), "is empty. Name at least one enemy.");

        void CheckRange(string field, bool isRandom, Fixed least, Fixed most)
        {
            if (isRandom && most < least) report.Problem(field, $"is {most}, and the least is {least}. Write a larger one.");
        }
    }
}
