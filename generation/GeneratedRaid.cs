namespace Draskel.Generation;

/// <summary>A raid's content, as it was drawn at random.</summary>
public sealed class GeneratedRaid
{
    /// <summary>How many containers, enemies or devices fit into one command.</summary>
    public const int SplitEnemies = 70;

    public required PlayData Mode { get; init; }
    public required AssetRefMapAsset Map { get; init; }
    public required LootTable LootTable { get; init; }
    public required ItemDatabase Items { get; init; }

    /// <summary>Indices into the mode's lists, by which the players' games find the tables and the modifier.</summary>
    public int LootTableIndex { get; init; }
    public int EnemyTableIndex { get; init; }
    public int GameModifierIndex { get; init; }

    public required FixedVector3[] SpawnPoints { get; init; }
    public required FixedVector3[] ExitPoints { get; init; }
    public List<LootSpawnInfo> Containers { get; init; } = [];
    public LootSpawnInfo? Safe { get; init; }
    public List<AssetRefEntityPairAtPosition> Enemies { get; init; } = [];

    /// <summary>Enemies that are spread over the whole map.</summary>
    public List<AssetRefEntityPairAtPosition> FillEnemies { get; init; } = [];
    public List<AssetRefEntityPairAtPosition> Interactables { get; init; } = [];

    /// <summary>How many gold pots stand at each place.</summary>
    public OrderedDictionary<FixedVector3, int> GoldPots { get; init; } = [];

    /// <summary>The items in the supply drops that fall during the raid. The next drop gets the last one.</summary>
    public List<InventoryItem> Supplies { get; init; } = [];

    /// <summary>The commands that fill a session with this raid, to be sent in this order.</summary>
    public IEnumerable<Command> ToCommands()
    {
        yield return new SpawnMapCommand
        {
            Map = Map, SpawnPoints = SpawnPoints, ExitPoints = ExitPoints,
            PotGoldRange = new FixedVector2(LootTable.GoldPotGoldAmount.X, LootTable.GoldPotGoldAmount.Y),
            PotsHealDropChances = LootTable.PotsHealDropChances,
            LootTableIndex = (ushort)LootTableIndex, EnemyTableIndex = (ushort)EnemyTableIndex, GameModeIndexes = [GameModifierIndex],
            LootTable =
            [
                .. LootTable.GetWeightedItems(Items, Mode.RaidId)
                    .Select(item => new FPWeightedValue<InventoryItem> { Value = item.Value, Weight = item.Weight.ToInt() }),
            ],
            Supplies = Supplies,
        };
        foreach (var boxes in Containers.Chunk(SplitEnemies)) yield return new SpawnLootCommand { Map = Map, LootSpawnInfo = boxes };
        if (Safe != null) yield return new SpawnSafeCommand { Map = Map, SafeLootSpawnInfo = Safe };
        foreach (var enemies in Enemies.Chunk(SplitEnemies).Concat(FillEnemies.Chunk(SplitEnemies)))
            yield return new SpawnEnemiesCommand { Map = Map, EnemySpawnData = enemies.ToSpawnData() };
        foreach (var things in Interactables.Chunk(SplitEnemies))
            yield return new SpawnInteractableCommand { Map = Map, InteractableData = things.ToSpawnData() };
        yield return new SpawnPotGroupsCommand { Map = Map, Positions = [.. GoldPots.Keys], Amounts = [.. GoldPots.Values] };
        yield return new ReadyRaidCommand
        {
            RaidDuration = Mode.TimerRaid, ExtractDistanceThreshold = Mode.ExtractDistanceThreshold, IsFTUE = Mode.RaidId == PlayData.Intro,
        };
    }
}
