namespace Draskel.Generation;

/// <summary>Enemies who come while a raid goes on: once, or again and again.</summary>
public sealed class SpawningSequenceInfo : IChecked
{
    public enum LandingShape { Spread, Clump }

    public enum EnemySource { PoolSpawn, PatternSpawn }

    /// <summary>Each wave comes for one character, which is drawn at random. <c>Spread</c>: the enemies land all around this character. <c>Clump</c>: they land
    /// around a random point near it.</summary>
    public LandingShape SpawnShape { get; init; }

    /// <summary>Whether the enemies are drawn from <c>EnemyPool</c>, or are exactly those of <c>EnemyPattern</c>.</summary>
    public EnemySource SpawnType { get; init; }
    public bool OneShot { get; init; }

    /// <summary>Seconds since the start of the raid. The enemies come between these two times. With <c>OneShot</c>, they come once, after
    /// <c>PresenceTimeMin</c>.</summary>
    [Allowed(0, 100000)] public int PresenceTimeMin { get; init; }
    [Allowed(0, 100000)] public int PresenceTimeMax { get; init; }

    /// <summary>True: the seconds between two waves are drawn from the range between <c>SpawnRateMin</c> and <c>SpawnRateMax</c>. False: they are always
    /// <c>SpawnRateMin</c>.</summary>
    public bool SpawnRateRandom { get; init; }
    [Allowed(0, 100000)] public Fixed SpawnRateMin { get; init; }
    [Allowed(0, 100000)] public Fixed SpawnRateMax { get; init; }

    /// <summary>True: the number of enemies that come from <c>EnemyPool</c> is drawn from <c>SpawnAmountMin</c> on, and stays below <c>SpawnAmountMax</c>.
    /// False: it is always <c>SpawnAmountMin</c>.</summary>
    public bool SpawnAmountRandom { get; init; }
    [Allowed(0, 100)] public int SpawnAmountMin { get; init; }
    [Allowed(0, 100)] public int SpawnAmountMax { get; init; }

    /// <summary>True: the distance at which the enemies appear is drawn from <c>SpawnRangeMin</c> on, and stays below <c>SpawnRangeMax</c>. False: it is always
    /// <c>SpawnRangeMin</c>.</summary>
    public bool SpawnRangeRandom { get; init; }
    [Allowed(0, 1000)] public int SpawnRangeMin { get; init; }
    [Allowed(0, 1000)] public int SpawnRangeMax { get; init; }

    public WeightedValue<AssetRefEntityPrototype>[] EnemyPool { get; init; } = [];
    public AssetRefEntityPrototype[] EnemyPattern { get; init; } = [];

    internal EnemyWave Wave => new()
    {
        From = PresenceTimeMin, To = PresenceTimeMax, IsClump = SpawnShape == LandingShape.Clump,
        EveryFrom = OneShot ? 0 : SpawnRateMin,
        EveryTo = OneShot ? 0 : SpawnRateRandom ? SpawnRateMax : SpawnRateMin,
        CountFrom = SpawnAmountMin, CountTo = SpawnAmountRandom ? SpawnAmountMax : SpawnAmountMin,
        DistanceFrom = SpawnRangeMin, DistanceTo = SpawnRangeRandom ? SpawnRangeMax : SpawnRangeMin,
        Always = SpawnType == EnemySource.PatternSpawn ? [.. EnemyPattern] : [], Enemies = EnemyPool.ToWhole(),
    };

    public void Check(CheckReport report)
    {
        report.CheckEnemies(nameof(EnemyPool), EnemyPool.Select(enemy => enemy.Value));
        report.CheckEnemies(nameof(EnemyPattern), EnemyPattern);
        if (!OneShot && PresenceTimeMax <= PresenceTimeMin)
            report.Problem(nameof(PresenceTimeMax), $"is {PresenceTimeMax}, so that nobody ever comes. Write a time after presenceTimeMin.");
        if (SpawnType == EnemySource.PoolSpawn && Math.Max(SpawnAmountMin, SpawnAmountRandom ? SpawnAmountMax - 1 : 0) <= 0)
            report.Problem(nameof(SpawnAmountMin), "is 0: nobody ever comes. Write how many.");
        CheckRange(nameof(SpawnRateMax), SpawnRateRandom, SpawnRateMin, SpawnRateMax);
        CheckRange(nameof(SpawnAmountMax), SpawnAmountRandom, SpawnAmountMin, SpawnAmountMax);
        CheckRange(nameof(SpawnRangeMax), SpawnRangeRandom, SpawnRangeMin, SpawnRangeMax);
        if (!OneShot && SpawnRateMin <= 0) report.Problem(nameof(SpawnRateMin), "is 0: the enemies would come in every frame.");
        if (SpawnType == EnemySource.PoolSpawn) report.CheckTable(nameof(EnemyPool), EnemyPool);
        if (SpawnType == EnemySource.PatternSpawn && EnemyPattern.Length == 0)
            report.Problem(nameof(EnemyPattern), "is empty. Name at least one enemy.");

        void CheckRange(string field, bool isRandom, Fixed least, Fixed most)
        {
            if (isRandom && most < least) report.Problem(field, $"is {most}, and the least is {least}. Write a larger one.");
        }
    }
}
