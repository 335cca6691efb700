using System.Numerics;

namespace Draskel.Generation;

/// <summary>Draws a raid's content from its mode. The same seed gives the same raid on every machine, so no step may depend on the last bit of a sine
/// or on the order of a hash table.</summary>
public sealed partial class RaidGenerator(AssetDatabase assets, ItemDatabase items, BalancingSettings balancing, ClientRandom random)
{
    /// <summary>Draws a raid of this mode. Throws if the mode names no map, no enemy table or no loot table.</summary>
    public GeneratedRaid GenerateRaid(PlayData mode)
    {
        var map = random.Pick(mode.MapPool);
        var enemyTableIndex = mode.EnemyTables.WeightedIndex(random);
        var lootTableIndex = mode.LootTables.WeightedIndex(random);
        var loot = Find<LootTable>(mode.LootTables[lootTableIndex].Value.Id);
        var enemies = Find<EnemyTable>(mode.EnemyTables[enemyTableIndex].Value.Id);

        var ground = Find<MapAsset>(map.Id).EntityPrototypes.Select(entity => entity.Find<GameMapPrototype>()).First(part => part != null)!;
        var layout = ground.Layout ?? new();
        var spawns = SpreadOut(layout.Spawns);
        var isRaid = mode.GameMode == GameMode.Raid;
        var interactables = mode.SpawnInteractablesDynamically ? PopulateInteractables(mode, layout, spawns) : [];
        return new GeneratedRaid
        {
            Mode = mode, Map = map, LootTable = loot, Items = items,
            LootTableIndex = lootTableIndex, EnemyTableIndex = enemyTableIndex,
            GameModifierIndex = mode.GameModifiers.WeightedIndex(random),
            SpawnPoints = spawns, ExitPoints = layout.Exits,
            Containers = isRaid ? PopulateItems(mode, loot, PopulateItemContainers(mode, layout)) : [],
            Safe = isRaid ? PopulateSafe(mode, loot, layout) : null,
            Enemies = isRaid ? PopulateEnemies(mode, enemies, layout, spawns) : [],
            FillEnemies = isRaid ? PopulateFillEnemies(enemies, ground, spawns) : [],
            GoldPots = PopulateGoldPots(mode, loot, interactables),
            Supplies = loot.GetLootDropItems(mode.MostSupplies, items, mode.RaidId, random),
            Interactables = interactables[(int)(mode.GoldPotsFrequency * interactables.Count).ToInt()..],
        };
    }

    /// <summary>Orders the spawns as teams get them: first every second spawn around the map, then the others. So the first teams don't land beside each
    /// other.</summary>
    private FixedVector3[] SpreadOut(FixedVector3[] spawns)
    {
        if (spawns.Length == 0) return [];
        var middle = spawns.Aggregate((sum, place) => sum + place) / spawns.Length;
        FixedVector3[] around = [.. spawns.OrderBy(place => FixedMath.Atan2((place - middle).X, (place - middle).Z))];
        var first = random.Next(0, 2);
        return
        [
            .. random.Shuffled(around.Where((_, place) => place % 2 == first)),
            .. random.Shuffled(around.Where((_, place) => place % 2 != first)),
        ];
    }

    private T Find<T>(AssetGuid id) where T : Asset =>
        assets.Find<T>(id) ?? throw new InvalidOperationException($"There is no {typeof(T).Name} with the id {id}.");

    private static Fixed ToFixed(float value) => Fixed.FromRaw((long)(value * 65536));

    private static Vector2 ToVector(FixedVector2 value) => new(value.X.Raw / 65536f, value.Y.Raw / 65536f);
}
