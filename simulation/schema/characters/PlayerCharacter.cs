namespace Draskel.Simulation;

/// <summary>A character that plays to win the raid: a player's or a bot's.</summary>
[Component]
public partial struct PlayerCharacter
{
    public int HairColorIndex;
    public int HairStyleIndex;
    public int LastExtractCheckFrameNumber;   // a tick of `frame.Clock`
    public int SkinToneIndex;
    public int StrafeSide;                    // bots: 1 to the right, -1 to the left, 0 not yet
    public Bool32 Extracted;
    public Bool32 Gender;                     // which of the two bodies
    public Bool32 HideHelmet;
    public Bool32 IsAiming;
    public Bool32 IsExecuting;                // finishes another character off, and can't be hurt while it does
    public Bool32 IsReloading;
    public Bool32 IsTryingToUseWeapon;        // bots only: players fire by their input
    public Bool32 IsUsingWeapon;
    public Bool32 WantToExtract;
    public HeapList<AssetRefExecutionConfig> ExecutionConfigs;
    public EntityHandle LastDamageSource;
    public EntityHandle Owner;                // the entity that the character belongs to, if any
    public EntityHandle PocketSlots;          // the entity with the pockets' grid
    public int LastHeal;                      // the tick of `frame.Clock` in which it last used a healing item. 0: never
    public int LastGrenade;
    public int LastGadget;                    // of all other items
    public int LastCall;                      // the tick of `frame.Clock` in which it last called something out. 0: never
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
    public UpgradeStats UpgradeStatsData;
}

/// <summary>Keeps a character from being aimed at. For testers.</summary>
[Command(16, Sender.Alone)]
public partial class CommandPlayerSetImmortal
{
    public EntityHandle Owner;
    public bool Immortal;
}
