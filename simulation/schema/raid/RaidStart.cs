namespace Draskel.Simulation;

// A raid's start, step by step:
// 1. Its content is made, from `SpawnMapCommand` to `ReadyRaidCommand`. A raid for several players has it in its configuration. A player who is alone is
//    asked for it, and his client sends it.
// 2. Every client loads the map and sends `ReadyToStartCommand`.
// 3. All clients are asked to confirm. They send `ReadyToStartVerificationCommand`, and the raid begins.

/// <summary>All players are there, or the time is up: the raid's content is needed. The client of a player who is alone has to send it.</summary>
[Event(160)] public partial class EventRequestGenerationCommandRequired { public PlayerHandle Leader; }

/// <summary>The first part of a raid's content.</summary>
[Command(23, Sender.Alone)]
public partial class SpawnMapCommand
{
    public AssetRefMapAsset Map;
    public FixedVector3[] SpawnPoints = [];
    public FixedVector3[] ExitPoints = [];
    public FixedVector2 PotGoldRange;
    public Fixed PotsHealDropChances;   // percent
    public ushort LootTableIndex;
    public ushort EnemyTableIndex;
    public List<FPWeightedValue<InventoryItem>> LootTable = [];
    public List<InventoryItem> Supplies = [];   // that fall from the sky, the next one last
    public int[] GameModeIndexes = [];
}

/// <summary>The map is there. The rest of the content follows.</summary>
[Event(162)] public partial class EventMapDataReceived;

/// <summary>The last part of a raid's content.</summary>
[Command(36, Sender.Alone)]
public partial class ReadyRaidCommand
{
    public int RaidDuration;   // seconds
    public Fixed ExtractDistanceThreshold;
    public bool IsFTUE;
}

/// <summary>A character was moved to the place where its team begins the raid.</summary>
[Event(4)] public partial class EventPlayerReadyToStartRaid { public EntityHandle Player; }

/// <summary>The player's client has loaded the map.</summary>
[Command(37, Sender.Anybody)]
public partial class ReadyToStartCommand;

/// <summary>All clients have loaded the map, or the time is up. They are asked to confirm.</summary>
[Event(7)] public partial class EventOnGameReadyToStart;

[Command(38, Sender.Anybody)]
public partial class ReadyToStartVerificationCommand;

/// <summary>The raid begins. Raised again for each bot that comes later.</summary>
[Signal] public interface ISignalOnGameStart { void OnGameStart(Frame frame); }

/// <summary>The raid begins.</summary>
[Event(6)] public partial class EventOnGameStart;
