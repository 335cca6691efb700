namespace Draskel.Simulation;

/// A character who plays to win the raid: a person's or a bot's.
[Component]
public partial struct PlayerCharacter
{
    public int HairColorIndex;
    public int HairStyleIndex;
    public int LastExtractCheckFrameNumber;   // by the clock
    public int SkinToneIndex;
    public int StrafeSide;                    // bots: -1 or 0
    public Bool32 Extracted;
    public Bool32 Gender;                     // which of the two bodies
    public Bool32 HideHelmet;
    public Bool32 IsAiming;
    public Bool32 IsExecuting;                // finishing somebody off, and untouchable meanwhile
    public Bool32 IsReloading;
    public Bool32 IsTryingToUseWeapon;        // bots only; players pull the trigger by input
    public Bool32 IsUsingWeapon;
    public Bool32 WantToExtract;
    public HeapList<AssetRefExecutionConfig> ExecutionConfigs;
    public EntityHandle LastDamageSource;
    public EntityHandle Owner;                // when the character belongs to somebody
    public EntityHandle PocketSlots;          // the entity with the pockets' grid
    public int LastHeal;                      // when he last used something to heal, by the clock. 0: never
    public int LastGrenade;
    public int LastGadget;                    // for any other purpose
    public int LastCall;                      // when he last called something out, by the clock. 0: never
    private readonly int _gap;
    public Fixed AimingTimer;
    public Fixed CurrentRoamingBreakDuration;
    public Fixed PostAimingTimer;             // seconds since the character aimed
    public Fixed PostReloadingTimer;          // seconds since the reload
    public Fixed StrafeDirectionSwitchDelay;
    public Fixed TimeSinceLastDestinationUpdate;
    public Fixed TimeSinceLastStrafeDirectionSwitch;
    public Fixed TimeSinceRoamingBreakStarted;
    public Fixed TimeSinceStartedExecuting;
    public Fixed TimeSinceStartedLooting;
    public FixedVector3 CurrentRoamingDestination;
    public UpgradeStats UpgradeStats_data;
}

/// Keeps a character out of everybody's aim, for tests.
[Command(16, Sender.Alone)]
public partial class CommandPlayerSetImmortal
{
    public EntityHandle Owner;
    public bool Immortal;
}
