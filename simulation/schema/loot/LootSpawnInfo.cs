namespace Draskel.Simulation;

public enum LootPointType { Small, Crate, Safe, Drop, DropKeyCard }

/// <summary>One container to place, with what is in it.</summary>
public sealed class LootSpawnInfo
{
    public FixedVector3 Position;
    public FixedVector3 Rotation;   // degrees
    public List<InventoryItem> Items = [];
    public bool IsSolo;             // for one player only
    public LootPointType LootPointType;
}

/// <summary>Part of a raid's content: containers with loot.</summary>
[Command(26, Sender.Alone)]
public partial class SpawnLootCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo[] LootSpawnInfo = [];
}

/// <summary>Part of a raid's content: the one safe of the map.</summary>
[Command(27, Sender.Alone)]
public partial class SpawnSafeCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo SafeLootSpawnInfo = new();
}

/// <summary>Drops supplies in a lesson, or for testers. In other raids, the simulation drops supplies by itself.</summary>
[Command(28, Sender.Alone)]
public partial class SpawnDropCommand
{
    public AssetRefMapAsset Map;
    public LootSpawnInfo DropLootSpawnInfo = new();
    public string? Context;
}
