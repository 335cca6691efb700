namespace Draskel.Generation;

public sealed partial class RaidGenerator
{
    private const int AttemptsToPlace = 10;
    private const int AttemptsToFill = 30;
    private const float FarthestFromLoot = 4;

    /// <summary>For testers: the only kind of enemy that a raid begins with. Null: those of the mode's table.</summary>
    public AssetGuid? OnlyEnemy { get; set; }

    /// <summary>Places guards around the loot. The higher a loot point's weight, the more of the mode's <c>EnemyBudget</c> is spent on its guards on
    /// average.</summary>
    private List<AssetRefEntityPairAtPosition> PopulateEnemies(
        PlayData mode, EnemyTable table, MapLayoutPrototype layout, FixedVector3[] spawns)
    {
        var points = layout.ListSpawnLoot;
        var guards = new List<AssetRefEntityPairAtPosition>();
        if (points.Length == 0) return guards;

        var budgets = new int[points.Length];
        for (var i = 0; i < mode.EnemyBudget; i++) budgets[random.WeightedIndex(points.Length, place => points[place].Weight.Raw)]++;
        for (var i = 0; i < points.Length; i++)
        {
            foreach (var enemy in table.GetEnemyBatch(budgets[i], assets, random))
            {
                if (TryPlaceNear(points[i].Position, spawns, out var place)) guards.Add(new(OnlyEnemy ?? enemy.Id, place));
            }
        }

        return guards;
    }

    /// <summary>Spreads enemies over the whole map.</summary>
    private List<AssetRefEntityPairAtPosition> PopulateFillEnemies(EnemyTable table, GameMapPrototype ground, FixedVector3[] spawns)
    {
        var points = PoissonDiscSampling.GeneratePoints(
            balancing.PoissonRadiusZombie.Raw / 65536f, ToVector(ground.MapSize), ToVector(ground.MapCenter), AttemptsToFill, random);
        return
        [
            .. points.Select(point => new FixedVector3(ToFixed(point.X), 0, ToFixed(point.Y)))
                .Where(place => IsFarFrom(spawns, place))
                .Select(place => new AssetRefEntityPairAtPosition(OnlyEnemy ?? table.FillEnemy.Id, place)),
        ];
    }

    private bool TryPlaceNear(FixedVector3 point, FixedVector3[] spawns, out FixedVector3 place)
    {
        place = default;
        for (var attempt = 0; attempt < AttemptsToPlace; attempt++)
        {
            var way = random.Direction() * random.Next(1f, FarthestFromLoot);
            place = point + new FixedVector3(ToFixed(way.X), 0, ToFixed(way.Y));
            if (IsFarFrom(spawns, place)) return true;
        }

        return false;
    }

    private bool IsFarFrom(FixedVector3[] spawns, FixedVector3 place) =>
        !Array.Exists(spawns, spawn => FixedVector3.Distance(spawn, place) < balancing.RadiusSpawnExtractEnemies);
}
