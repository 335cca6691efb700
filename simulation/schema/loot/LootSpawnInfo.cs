namespace Draskel.Simulation;

public enum LootPointType { Small, Crate, Safe, Drop, DropKeyCard }

/// One container to place, with what is in it.
public sealed class LootSpawnInfo
{
    public FixedVector3 Position;
    public FixedVector3 Rotation;   // degrees
    public List<InventoryItem> Items = [];
    public bool IsSolo;             // for one player only
    public LootPointType LootPointType;
}

/// Part of a raid's content: containers with loot.
[Command(26, Sender.Alone)]
public partial class SpawnLootCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo[] LootSpawnInfo = [];
}

/// Part of a raid's content: the one safe of the map.
[Command(27, Sender.Alone)]
public partial class SpawnSafeCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo SafeLootSpawnInfo = new();
}

/// A supply drop of a lesson. In other raids, the simulation drops supplies by itself.
[Command(28, Sender.Alone)]
public partial class SpawnDropCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo DropLootSpawnInfo = new();
    public string? context;
}
