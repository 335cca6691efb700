namespace Draskel.Simulation;

/// The enemies of a map who appear when a player comes near.
[Component]
public partial struct EnemySpawnerContainer
{
    public HeapList<EnemySpawningData> spawners;
}

[Record]
public partial struct EnemySpawningData
{
    public Bool32 Spawned;          // waits in the queue, or is there
    public Bool32 animated;         // comes with a show
    public AssetRefEntityPrototype EnemyPrototype;
    public FixedVector2 Position;   // x and z
}

/// A group of enemies who appear together. `Prototypes[i]` stands at `Positions[i]`, seen from the entity.
[Component]
public partial struct PatternEnemySpawner
{
    [WithoutRule] public HeapList<InventoryItem> Items;
    public HeapList<FixedVector3> Positions;
    public HeapList<AssetRefEntityPrototype> Prototypes;
}

/// Declared for its number: nobody sends it.
[Command(22, Sender.Alone)]
public partial class CommandSpawnEnemy
{
    public FixedVector3 posSpawn;
}

/// Part of a raid's content: enemies, and where they wait for players.
[Command(24, Sender.Alone)]
public partial class SpawnEnemiesCommand
{
    public AssetRefMapAsset Map;
    public SpawnData<AssetGuid>[] EnemySpawnData = [];
}

/// Enemies who are there at once, for testers.
[Command(25, Sender.Alone)]
public partial class SpawnEnemiesAtRuntimeCommand
{
    public SpawnData<AssetGuid>[] EnemySpawnData = [];
}

// A raid draws its own groups, waves and boss. These are for testers.

[Command(34, Sender.Alone)]
public partial class SpawnPatternCommand
{
    public AssetRefEntityPrototype Pattern;
    public FixedVector3 Position;
    public List<AssetRefEntityPrototype> Prototypes = [];
}

/// Enemies who fall from the sky.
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

/// A group of enemies is to appear.
[Signal] public interface ISignalOnPatternSpawn { void OnPatternSpawn(Frame frame, EntityHandle pattern, ref PatternEnemySpawner spawner); }

/// One enemy of a group appeared, or fell from the sky.
[Event(21)] public partial class EventOnPatternSpawned { public EntityHandle enemy; }
