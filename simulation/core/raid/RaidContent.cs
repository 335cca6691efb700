/*
 * Turns each command's own fields into changes of the frame, mostly by handing them to the map
 * config, `GoldPots` or `EnemyArrivals`. `SpawnMapCommand` has to come before the rest: it sets
 * the map, the navigation mesh and `CurrentMapConfigRef`, through which `ReadyRaidCommand` later
 * places players and exits. Commands that loop over `GameMap` entities do nothing while there is
 * none. The static methods for drops, patterns and bosses are shared with `RaidSpawner` and
 * `RaidModifiers`, which call them without a command.
 */
namespace Draskel.Simulation;

// The commands that create the parts of a raid: its map, loot, enemies and exits. `Apply` says what each of them does. Some also come while the raid runs.

public partial class SpawnMapCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        ref var global = ref frame.Global;
        global.PotGoldRange = PotGoldRange;
        global.PotsHealDropChances = PotsHealDropChances;
        global.LootTableIndex = LootTableIndex;
        global.EnemyTableIndex = EnemyTableIndex;
        frame.Context.Log.Info($"PotGoldRange: {PotGoldRange}");
        frame.Context.Log.Info($"PotsHealDropChances: {PotsHealDropChances}");

        // Must be set before `MapAsset` is read for the navigation mesh below.
        frame.Map = Map.Id;
        // `RaidSpawner.Update` stops early if it finds no mesh through this reference, so a map
        // without one gets no waves, ambushes or supplies from it.
        frame.Global.CurrentNavMeshRef = frame.MapAsset?.FindNavMesh("Navmesh")?.Id ?? default;
        foreach (var map in frame.Each<GameMap>())
        {
            frame.Context.Log.Info($"Runtime : {frame.RuntimeConfig.Seed}");
            frame.MapConfigOf(map)?.SpawnMap(frame, ExitPoints, SpawnPoints);
            frame.Global.CurrentMapConfigRef = frame.Ref<GameMap>(map).MapConfig;

            var modifiers = frame.Heap.List(frame.Global.GameModeIndexes);
            // The order matters: `RaidModifiers.Of` reads only the first entry of the list.
            foreach (var index in GameModeIndexes) modifiers.Add(index);
            frame.Events.MapDataReceived();

            frame.Global.LootTable.Entries = frame.Heap.Allocate<LootTableEntry>();
            var entries = frame.Heap.List(frame.Global.LootTable.Entries);
            foreach (var choice in LootTable)
            {
                entries.Add(new LootTableEntry { Item = choice.Value, Weight = choice.Weight });
            }

            var coming = frame.Heap.List(frame.Global.Arrivals.Supplies);
            // Replaces what was there, so supplies don't add up. The list itself comes from
            // `RaidSpawner.Allocate`, which must have run before. `RaidSpawner.DropSupplies` takes
            // items from the end: of three supplies, the third falls first.
            coming.Clear();
            foreach (var item in Supplies) coming.Add(PlayerDataCheck.Admit(frame, item));
        }
    }
}

public partial class SpawnLootCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.SpawnLoot(frame, LootSpawnInfo, null);
    }
}

public partial class SpawnSafeCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.SpawnLoot(frame, [SafeLootSpawnInfo], null);
    }
}

// Drops a container with items, and notifies bots of it.
public partial class SpawnDropCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame) => Drop(frame, DropLootSpawnInfo, Context);

    internal static void Drop(Frame frame, LootSpawnInfo drop, string? context = null)
    {
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.SpawnLoot(frame, [drop], context);
        // Raised after the container has been requested, once for each bot, however many maps the
        // loop above went through.
        foreach (var bot in frame.Each<PlayerCharacter, HFSMAgent>()) Behaviour.Raise(frame, bot, "SupplyDrop");
    }
}

// Stores where enemies will be. Each is spawned only when a player or bot comes near.
public partial class SpawnEnemiesCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.SetupSpawners(frame, map, EnemySpawnData, animated: false);
    }
}

public partial class SpawnDroppingEnemiesCommand : IRaidSetupCommand
{
    /// <summary>
    /// Reports each enemy with the same event that `RaidSpawner.SendWave` raises for its own.
    /// </summary>
    void IRaidSetupCommand.Apply(Frame frame) =>
        EnemyArrivals.Spawn(frame, EnemySpawnData, static (frame, enemy) => frame.Events.OnPatternSpawned(enemy));
}

public partial class SpawnEnemiesAtRuntimeCommand : IRaidSetupCommand
{
    /// <summary>Bots get their gear when the game starts, so the signal for that is raised again if one of them comes late.</summary>
    void IRaidSetupCommand.Apply(Frame frame) => EnemyArrivals.Spawn(frame, EnemySpawnData, static (frame, enemy) =>
    {
        // The signal names no entity, so its listeners must cope with being called several times
        // in a raid.
        if (frame.Has<PlayerCharacter>(enemy)) frame.Signals.OnGameStart();
    });
}

public partial class SpawnInteractableCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>()) frame.MapConfigOf(map)?.SpawnInteractable(frame, InteractableData);
    }
}

public partial class SpawnPotGroupCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>()) GoldPots.Spawn(frame, map, Position, Amount);
    }
}

public partial class SpawnPotGroupsCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        foreach (var map in frame.Each<GameMap>())
        {
            // Pairs places and amounts by index and stops at the shorter array: three positions
            // with two amounts give two groups. The limit in `GoldPots.Spawn` holds for each
            // place, not for the sum.
            for (var i = 0; i < Math.Min(Positions.Length, Amounts.Length); i++) GoldPots.Spawn(frame, map, Positions[i], Amounts[i]);
        }
    }
}

// Places all characters and exits, and marks the raid as ready.
public partial class ReadyRaidCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame)
    {
        frame.Global.IsFTUE = IsFTUE;
        // Without a map config nothing is placed, yet the raid is still marked as ready below.
        frame.FindAsset<MapConfig>(frame.Global.CurrentMapConfigRef.Id)?.PlacePlayersAndExits(frame);
        frame.Global.IsRaidReady = true;
        // In seconds. `RaidSpawner.Update` drops supplies only while this timer is above
        // `LastDropSeconds`.
        frame.Global.RaidTimer = RaidDuration;
        frame.Global.TimeBeforeAutoStart = frame.RuntimeConfig.SecondsBeforeAutoStart;
    }
}

public partial class SpawnPatternCommand : IRaidSetupCommand
{
    void IRaidSetupCommand.Apply(Frame frame) => Spawn(frame, Pattern, Position, Prototypes);

    internal static void Spawn(Frame frame, AssetRefEntityPrototype group, FixedVector3 place, List<AssetRefEntityPrototype> enemies)
    {
        var pattern = frame.Create(group.Id);
        if (!frame.Has<Transform3D>(pattern)) return;

        frame.Ref<Transform3D>(pattern).Position = place;
        // A prototype without a spawner stays as a plain entity at its place, and `enemies` goes
        // unused.
        if (!frame.Has<PatternEnemySpawner>(pattern)) return;

        ref var spawner = ref frame.Ref<PatternEnemySpawner>(pattern);
        spawner.Prototypes = frame.Heap.Allocate<AssetRefEntityPrototype>();
        var prototypes = frame.Heap.List(spawner.Prototypes);
        foreach (var enemy in enemies) prototypes.Add(enemy);
        // Comes last, because listeners get the spawner by reference and need its position and
        // prototypes filled in.
        frame.Signals.OnPatternSpawn(pattern, ref spawner);
    }
}

public partial class SpawnBossCommand : IRaidSetupCommand
{
    /// <summary>How many items are drawn at most: enough to fill any grid. A tester who asks for a billion items would otherwise keep his computer busy for
    /// ever.</summary>
    private const int MostTries = 1000;

    void IRaidSetupCommand.Apply(Frame frame) => Spawn(frame, BossPrototype, Position, LootItems, GoldAmount);

    internal static void Spawn(Frame frame, AssetRefEntityPrototype prototype, FixedVector3 place, int items, int coins)
    {
        var boss = Enemy.Spawn(frame, prototype, place, []);
        // A boss without an inventory still appears, but carries neither coins nor items.
        if (!frame.Has<Inventory>(boss)) return;

        if (frame.GameplaySettings is { } settings)
        {
            var gold = new InventoryItem { Config = settings.CoinConfig, StackSize = (ushort)coins, InstanceId = frame.NextItemId() };
            // Coins go in before the loot, so that drawn items can't take their room.
            MapConfig.TryPut(frame, boss, gold);
        }

        // If an item has no room in the boss's inventory, another one is drawn.
        for (var tries = 0; items > 0 && tries < MostTries; tries++)
        {
            if (!frame.TryDrawLoot(out var item, Rarity.Rare)) break;
            item.InstanceId = frame.NextItemId();
            // Only an item that found room counts. With `items` at 3 and one misfit, four are
            // drawn and four ids used. Zero or less draws nothing.
            if (MapConfig.TryPut(frame, boss, item)) items--;
        }
    }
}
