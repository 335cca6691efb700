namespace Draskel.Simulation;

/// <summary>A character that fights against all teams.</summary>
[Component]
public partial struct Enemy
{
    public int CurrentAttackIndex;
    public int CurrentAttackStepIndex;
    public int CurrentWaypointIndex;
    public int SpawnFrame;                     // a tick of `frame.Clock`
    public int StrafeSide;                     // 1: to the right, -1: to the left, 0: not yet
    public Bool32 CurrentAttackAnticipationHasStarted;
    public Bool32 CurrentAttackHasStarted;
    public Bool32 CurrentAttackRemissionHasStarted;
    public Bool32 IsAsleep;                    // no player or bot is near
    public Bool32 IsSwarmEnemy;
    public Bool32 IsTryingToUseWeapon;
    public Bool32 IsUsingWeapon;
    public HeapList<int> DoneAttacksIndices;   // each attack has its turn before one repeats
    public HeapList<FixedVector3> Waypoints;
    public AssetRefEnemyConfig Config;
    public EntityHandle EntityRef;
    public EntityHandle LastDamageSource;
    public Fixed CurrentAttackAnticipationElapsedTime;
    public Fixed CurrentAttackElapsedTime;
    public Fixed CurrentAttackRemissionElapsedTime;
    public Fixed CurrentRoamingBreakDuration;
    public Fixed InitialSpeed;
    [Allowed(0, 600)] public Fixed OnDamageSpeedModifierDuration;
    [Allowed(-100, 100)] public Fixed OnDamageSpeedModifierValue;   // percent
    public Fixed StrafeDirectionSwitchDelay;
    public Fixed TimeSinceLastAttack;
    public Fixed TimeSinceLastDestinationUpdate;
    public Fixed TimeSinceLastStrafeDirectionSwitch;
    public Fixed TimeSinceRoamingBreakStarted;
    public FixedVector3 CurrentAttackDestination;
    public FixedVector3 CurrentAttackInitialPosition;
    public FixedVector3 CurrentRoamingDestination;
    public FixedVector3 SpawnPoint;
}

/// <summary>A dead enemy that lies there for a while.</summary>
[Record, NotInPrototype]
public partial struct EnemyDeath
{
    public EntityHandle EntityRef;
    public Fixed DelayDestroy;   // seconds left
}

/// <summary>What a sleeping enemy needs to wake up again.</summary>
[Record, NotInPrototype]
public partial struct SleepingEnemy
{
    public int Layer;
    private readonly int _gap;
    public AssetGuid AgentConfig;
    public AssetGuid Machine;
    public AssetGuid NavAgentConfig;
    public Shape3D Shape;
}

[AssetReference(typeof(EnemyConfig))] public partial struct AssetRefEnemyConfig;

/// <summary>Kills all enemies. For testers.</summary>
[Command(39, Sender.Alone)]
public partial class KillAllEnemiesCommand
{
    public EntityHandle Killer;
}

/// <summary>An enemy appeared.</summary>
[Event(11)] public partial class EventEnemySpawned { public EntityHandle Entity; }

/// <summary>No player or bot is near: the enemy sleeps.</summary>
[Event(12)] public partial class EventEnemyAsleep { public EntityHandle Entity; }

/// <summary>A player or bot came near: the enemy is awake.</summary>
[Event(13)] public partial class EventEnemyWokeUp { public EntityHandle Entity; }

/// <summary>An enemy died.</summary>
[Event(14)] public partial class EventEnemyKilled { public EntityHandle Entity; }
