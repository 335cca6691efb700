namespace Draskel.Simulation;

/// <summary>The enemies of a map that appear when a player or bot comes near.</summary>
[Component]
public partial struct EnemySpawnerContainer
{
    public HeapList<EnemySpawningData> Spawners;
}

[Record]
public partial struct EnemySpawningData
{
    public Bool32 Spawned;          // was put into `EnemySpawnQueue`
    public Bool32 Animated;         // the client shows how it appears
    public AssetRefEntityPrototype EnemyPrototype;
    public FixedVector2 Position;   // x and z
}

/// <summary>A group of enemies that appear together. <c>Prototypes[i]</c> stands at <c>Positions[i]</c>, relative to the entity.</summary>
[Component]
public partial struct PatternEnemySpawner
{
    [WithoutRule] public HeapList<InventoryItem> Items;
    public HeapList<FixedVector3> Positions;
    public HeapList<AssetRefEntityPrototype> Prototypes;
}

/// <summary>Never sent. It is only here so that no other command gets its number.</summary>
[Command(22, Sender.Alone)]
public partial class CommandSpawnEnemy
{
    public FixedVector3 PosSpawn;
}

/// <summary>Part of a raid's content: enemies, and where they wait for players.</summary>
[Command(24, Sender.Alone)]
public partial class SpawnEnemiesCommand
{
    public AssetRefMapAsset Map;
    public SpawnData<AssetGuid>[] EnemySpawnData = [];
}

/// <summary>Spawns enemies at once, even if no player or bot is near. For testers.</summary>
[Command(25, Sender.Alone)]
public partial class SpawnEnemiesAtRuntimeCommand
{
    public SpawnData<AssetGuid>[] EnemySpawnData = [];
}

// The next three commands are for testers: a raid chooses its groups, waves and boss by itself.

[Command(34, Sender.Alone)]
public partial class SpawnPatternCommand
{
    public AssetRefEntityPrototype Pattern;
    public FixedVector3 Position;
    public List<AssetRefEntityPrototype> Prototypes = [];
}

/// <summary>Lets enemies fall from the sky. For testers.</summary>
[Command(35, Sender.Alone)]
public partial class SpawnDroppingEnemiesCommand
{
    public AssetRefMapAsset Map;
    public SpawnData<AssetGuid>[] EnemySpawnData = [];
}

[Command(48, Sender.Alone)]
public partial class SpawnBossCommand
{
    public FixedVector3 Position;
    public AssetRefEntityPrototype BossPrototype;
    public int LootItems;
    public int GoldAmount;
}

/// <summary>A group of enemies is to appear.</summary>
[Signal] public interface ISignalOnPatternSpawn { void OnPatternSpawn(Frame frame, EntityHandle pattern, ref PatternEnemySpawner spawner); }

/// <summary>An enemy falls from the sky: one of a group, for instance, or one that was sent after characters.</summary>
[Event(21)] public partial class EventOnPatternSpawned { public EntityHandle Enemy; }
