namespace Draskel.Generation;

/// Who and what still comes while a raid goes on.
public sealed class RaidWaves
{
    /// No enemy falls farther than this from the place that was drawn for him.
    private static readonly Fixed Reach = 13;

    /// At the map's edge most directions lead nowhere.
    private const int MostDirections = 9;

    private static readonly (AssetGuid Pattern, int Weight)[] Patterns =
        [(AssetGuid.Of("pattern_ring"), 40), (AssetGuid.Of("pattern_pack"), 35), (AssetGuid.Of("pattern_pincer"), 25)];

    private readonly PlayData _mode;
    private readonly EnemyTable _enemies;
    private readonly LootTable _loot;
    private readonly ItemDatabase _items;
    private readonly AssetDatabase _assets;
    private readonly ClientRandom _random;
    private readonly Sequence[] _sequences;
    private readonly List<SpawningSequenceInfo> _due = [];

    private NavMesh? _ground;
    private (FixedVector3 Min, FixedVector3 Max) _box;

    /// Items that were dropped from above have numbers of their own.
    private int _dropID = -10000;

    public RaidWaves(PlayData mode, EnemyTable enemies, LootTable loot, ItemDatabase items, AssetDatabase assets, ClientRandom random)
    {
        (_mode, _enemies, _loot, _items, _assets, _random) = (mode, enemies, loot, items, assets, random);
        _sequences = [.. mode.spawningSequenceInfos.Select(info => new Sequence(info))];
    }

    /// The waves that come now. The list is used again by the next call.
    public List<SpawningSequenceInfo> Step(float timeSpent, float seconds)
    {
        _due.Clear();
        if (_mode.gameMode != GameMode.Raid) return _due;
        foreach (var sequence in _sequences)
        {
            var info = sequence.Info;
            if (info.oneShot)
            {
                if (sequence.HasCome || timeSpent <= info.presenceTimeMin) continue;
                sequence.HasCome = true;
                _due.Add(info);
            }
            else if (timeSpent >= info.presenceTimeMin && timeSpent <= info.presenceTimeMax && (sequence.Since += seconds) >= sequence.Next)
            {
                (sequence.Since, sequence.Next) =
                    (0, Draw(info.spawnRateRandom, info.spawnRateMin.Raw / 65536f, info.spawnRateMax.Raw / 65536f));
                _due.Add(info);
            }
        }

        return _due;
    }

    /// Around somebody, or all on one side of him.
    public SpawnDroppingEnemiesCommand Wave(SpawningSequenceInfo info, FixedVector3 centre, NavMesh ground, AssetRefMapAsset map)
    {
        AssetRefEntityPrototype[] enemies = info.spawnType == SpawningSequenceInfo.SpawnType.PatternSpawn
            ? info.enemyPattern
            : [.. Enumerable.Range(0, Draw(info.spawnAmountRandom, info.spawnAmountMin, info.spawnAmountMax))
                .Select(_ => info.enemyPool.WeightedRandomValue(_random))];
        var radius = Draw(info.spawnRangeRandom, info.spawnRangeMin, info.spawnRangeMax);
        if (info.spawnShape == SpawningSequenceInfo.SpawnShape.Clump) centre += Ground(_random.InCircle() * radius);
        return new()
        {
            Map = map,
            EnemySpawnData = enemies
                .Select(enemy => new AssetRefEntityPairAtPosition(enemy.Id, Place(centre, radius, ground)))
                .ToSpawnData(),
        };
    }

    /// A handful of enemies who jump out around a place.
    public SpawnPatternCommand Ambush(FixedVector3 position)
    {
        var pattern = Patterns[_random.WeightedIndex(Patterns.Length, static place => Patterns[place].Weight)].Pattern;
        var places = _assets.Find<EntityPrototype>(pattern)?.Find<PatternEnemySpawner_Prototype>()?.Positions.Length ?? 0;
        return new()
        {
            Pattern = pattern, Position = position,
            Prototypes = [.. Enumerable.Range(0, places).Select(_ => _enemies.enemyPool.WeightedRandomValue(_random))],
        };
    }

    /// Anywhere in the mesh's box, and from there to the nearest ground under the sky. Most triangles are slivers around rocks
    /// and walls: whoever draws one of those finds his supplies there.
    public FixedVector3 DropPlace(NavMesh ground)
    {
        if (ground != _ground) (_ground, _box) = (ground, BoxOf(ground));
        var anywhere = new FixedVector3(Between(_box.Min.X, _box.Max.X), 0, Between(_box.Min.Z, _box.Max.Z));
        ground.TryFindNearest(anywhere, out var nearest, NavMesh.NoRegion);
        return nearest;

        Fixed Between(Fixed min, Fixed max) => min + ((max - min) * Fixed.FromRaw((long)(_random.Next() * 65536)));
    }

    /// One find that falls from the sky. None where the loot table has nothing for this map.
    public SpawnDropCommand? Drop(FixedVector3 position, AssetRefMapAsset map)
    {
        var found = _loot.GetLootDropItems(1, _items, _mode.id, _random);
        if (found.Count == 0) return null;
        _dropID -= 100;
        return Drop(position, found[0] with { InstanceID = -_dropID - 4000 }, map);
    }

    /// The same with a thing that was chosen.
    public static SpawnDropCommand Drop(FixedVector3 position, InventoryItem item, AssetRefMapAsset map) => new()
    {
        Map = map,
        DropLootSpawnInfo = new() { Position = position, Items = [item], IsSolo = true, LootPointType = LootPointType.Drop },
    };

    /// Seconds from a noise until each group comes for it.
    public IEnumerable<float> AttackDelays => Enumerable.Range(0, _mode.surpriseAttackGroups).Select(static group => .5f + (5 * group));

    /// Whether enemies come to a helicopter that was called.
    public bool IsExtractionAttacked() => _random.Next(0f, 100f) < _mode.draskelSurpriseAttackRate;

    /// Seconds until the next ambush near the leader, and until the next supplies. None for a mode that has none.
    public int AmbushWait() =>
        _random.Next(_mode.constantSurpriseAttackWaitTimeInSeconds.x, _mode.constantSurpriseAttackWaitTimeInSeconds.y);
    public int? DropWait() => _mode.constantWaitDropTimeInSeconds.x > PlayData.Never
        ? null
        : _random.Next(_mode.constantWaitDropTimeInSeconds.x, _mode.constantWaitDropTimeInSeconds.y);

    private static (FixedVector3 Min, FixedVector3 Max) BoxOf(NavMesh ground)
    {
        FixedVector3[] corners = [.. Enumerable.Range(0, ground.TriangleCount).Select(ground.Triangle)
            .Where(static triangle => triangle.Region == NavMesh.NoRegion)
            .SelectMany(static triangle => new[] { triangle.A, triangle.B, triangle.C })];
        return corners.Length == 0 ? default : (
            new(corners.Min(static corner => corner.X), 0, corners.Min(static corner => corner.Z)),
            new(corners.Max(static corner => corner.X), 0, corners.Max(static corner => corner.Z)));
    }

    /// That far away in a direction in which there is ground. Failing that, on the ground nearest to the centre. Always under the sky:
    /// nobody comes out of a house, and somebody may be in a room, which lies beside the map.
    private FixedVector3 Place(FixedVector3 centre, int radius, NavMesh ground)
    {
        for (var direction = 0; direction < MostDirections; direction++)
        {
            var wanted = centre + Ground(_random.Direction() * radius);
            if (ground.TryFindNearest(wanted, out var near, NavMesh.NoRegion) && FixedVector3.SqrDistance(near, wanted) <= Reach * Reach) return near;
        }

        ground.TryFindNearest(centre, out var nearest, NavMesh.NoRegion);
        return nearest;
    }

    private static FixedVector3 Ground(System.Numerics.Vector2 way) =>
        new(Fixed.FromRaw((long)(way.X * 65536)), 0, Fixed.FromRaw((long)(way.Y * 65536)));

    private int Draw(bool isRandom, int min, int max) => isRandom ? _random.Next(min, max) : min;
    private float Draw(bool isRandom, float min, float max) => isRandom ? _random.Next(min, max) : min;

    private sealed class Sequence(SpawningSequenceInfo info)
    {
        public SpawningSequenceInfo Info => info;
        public bool HasCome { get; set; }
        public float Since { get; set; }
        public float Next { get; set; }
    }
}
