namespace Draskel.Simulation;

/// <summary>What a raid knows besides its entities.</summary>
[Globals]
public partial struct RaidGlobals
{
    public short PlayersReady;          // a bit for each slot that has loaded the map
    public short PlayersReadyToStart;   // a bit for each slot that has confirmed it
    public ushort EnemyTableIndex;
    public ushort LootTableIndex;
    public int DropIndex;               // makes the next dropped item fall in another direction than the last
    public int GameStartFrame;          // a tick of `frame.Clock`; 0 before the start
    public int InventoryItemIndex;      // the next item's id
    public int BotUserId;               // the next bot's number
    public int PlayersAsked;            // a bit for each slot that was asked to confirm the map
    public int PartsMade;               // of the configuration's `Content`
    public LootTable LootTable;
    public PlayerHandle Leader;
    public Bool32 AskedForGenerationCommand;
    public Bool32 Friendly;             // players don't hurt each other
    public Bool32 IsFTUE;               // a player's very first raid
    public Bool32 IsRaidReady;          // all of its content is there, and all characters stand where they begin
    public Bool32 Playing;
    public Bool32 SpawnedBots;
    public HeapDictionary<EntityHandle, SleepingEnemy> SleepingEnemies;
    public HeapList<EnemySpawningData> EnemySpawnQueue;
    public HeapList<QString128> PlacedUsers; // users that have had a character in the running raid: none gets a second one
    public HeapList<PlayerHandle> Players;
    public HeapList<Team> Teams;
    public HeapList<int> GameModeIndexes;
    public HeapList<DeathmatchScore> ListDeathmatchScores;
    public HeapList<EnemyDeath> ListEnemyDestroy;
    public HeapList<FixedVector3> ListExits;
    public HeapList<EntityHandle> ListKeyEnemyDestroy;
    public HeapList<FixedVector3> ListSpawns;
    public ScoreMode ScoreMode;         // always `None`: the session's config has the true one
    public uint LastFrameAnEnemyWasSpawned;
    public int PlayersHeard;            // a bit for each slot whose input arrives
    public int Onlookers;               // a bit for each slot whose player came without a character, and only watches
    private readonly int _gap;
    public AssetRefMapConfig CurrentMapConfigRef;
    public AssetGuid CurrentNavMeshRef;
    public Fixed DefaultDeltaTime;      // seconds a tick, also while the raid is paused
    public Fixed PotsHealDropChances;   // percent
    public Fixed RaidTimer;             // seconds left
    public Fixed SprintBonus;
    public Fixed TimeBeforeAutoGeneration;
    public Fixed TimeBeforeAutoStart;
    [Most(1_000_000)] public Fixed TimeSpentInRaid;
    public FixedVector2 PotGoldRange;
    public ArrivalPlan Arrivals;
    public PlayerInputs Input;
}
