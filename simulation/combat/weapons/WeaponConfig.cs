namespace Draskel.Simulation;

/// A kind of weapon. Its subclasses say what a shot does.
[AssetFolder("weapons")]
public partial class WeaponConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Weapon;

    public WeaponType WeaponType { get; init; }

    /// What one hit takes at level 0.
    [Allowed(0, 1000)] public int Damage { get; init; }
    [Allowed(0, 1000)] public ushort DamageBonusPercentPerLevel { get; init; }

    /// Uses a second. A use is one shot, or a burst.
    [Allowed(0, 60)] public Fixed FireRate { get; init; }

    /// The part of its full rate that a gun gains in a second of firing. 0: it has it at once.
    [Allowed(0, 60)] public Fixed FireRateAcceleration { get; init; }

    /// Shots; -1: endless.
    [Allowed(-1, 1000)] public int ClipSize { get; init; }

    /// Seconds to load the whole clip, or to cool down fully.
    [Allowed(From = "0.1", To = "60")] public Fixed ReloadDuration { get; init; }

    /// True: the shooter waits after a reload, as between two uses.
    public bool ResetFireTimerOnReloaded { get; init; }
    public bool ResetFireTimerOnStartUsing { get; init; }

    /// Seconds of winding up before the first shot of a use.
    [Allowed(0, 10)] public Fixed Anticipation { get; init; }

    /// Shots of a burst, and the seconds between them.
    [Allowed(1, 100)] public int ActionsCountPerUse { get; init; } = 1;
    [Allowed(0, 10)] public Fixed DelayBetweenActions { get; init; }

    /// Bullets or rays of one shot, and the degrees over which they spread out.
    [Allowed(1, 100)] public int EmissionsCountPerAction { get; init; } = 1;
    [Allowed(0, 360)] public Fixed EmissionsAngle { get; init; }

    /// How far from its line a shot still hits.
    [Allowed(0, 100)] public Fixed EmissionRadius { get; init; }
    [Allowed(0, 100)] public Fixed Range { get; init; }

    /// Targets that a shot goes through.
    [Allowed(0, 9999)] public int MaxPiercesCount { get; init; }

    /// Degrees by which a shot may miss. `X`: while the shooter stands. `Y`: at full speed.
    [Allowed(0, 180, IsRange = true)] public FixedVector2 Spread { get; init; }

    /// The muzzle, from its holder's feet: right, up, forward.
    public FixedVector3 Offset { get; init; }
    public FixedVector3 MuzzleEmissionRandomness { get; init; }

    /// The holder has one in each hand, and they fire by turns.
    public bool IsAkimbo { get; init; }

    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    /// Degrees to each side in which the weapon shields a holder who aims or stands still. 0: no shield.
    [Allowed(0, 180)] public Fixed ProtectionAngle { get; init; }

    /// Percent.
    [Allowed(0, 100, IsPercent = true)] public Fixed CriticalHitChances { get; init; }
    [Allowed(0, 10)] public Fixed CriticalHitDamageMultiplier { get; init; }
    public bool LastShotIsCritical { get; init; }

    /// While the trigger is held, shots are gathered; they leave together when it is let go.
    public bool UseChargedShot { get; init; }

    /// An empty clip means a hot weapon: it rests for some seconds, then cools down as others reload.
    public bool CanOverHeat { get; init; }
    [Allowed(0, 60)] public Fixed OverHeatDuration { get; init; }

    /// How fast its holder walks, also while he aims or shoots: a part of his speed.
    [Allowed(0, 10)] public Fixed BaseMoveSpeedMultiplier { get; init; } = 1;
    [Allowed(0, 10)] public Fixed AimingMoveSpeedMultiplier { get; init; } = 1;
    [Allowed(0, 10)] public Fixed FiringMoveSpeedMultiplier { get; init; } = 1;
    public bool LockRotationOnUse { get; init; }
    public bool StopMovementOnUse { get; init; }

    public Element Element { get; init; }
    public ElementColor ElementColor { get; init; }
    public Heaviness Heaviness { get; init; }

    public bool ApplyDamageOverTime { get; init; }
    public Element DamageOverTimeElement { get; init; }
    [Allowed(0, 1000)] public int DamageOverTimeValuePerSecond { get; init; }

    /// Seconds.
    [Allowed(0, 600)] public int DamageOverTimeDuration { get; init; }

    /// Percent of the damage that heals the shooter.
    [Allowed(0, 100)] public Fixed DamageOverTimeLifeStealPercentage { get; init; }

    /// Spawned when the clip is empty, at an offset like the muzzle's. Projectiles may look for a target by themselves.
    public AssetRefEntityPrototype OnReloadingStartedSubEntityPrototype { get; init; }
    public AssetRefEntityPrototype OnOverheatingStartedSubEntityPrototype { get; init; }
    public FixedVector3 OnReloadingStartedSubEntityOffset { get; init; }
    public bool OnReloadingSubEntityAutoAim { get; init; } = true;
    public string OnReloadingEffectName { get; init; } = "";
    public QuickActionItemAnimation OnReloadingStartedAnimation { get; init; }

    /// How far away its holder can hit a target.
    public virtual Fixed Reach => Range;

    /// Seconds from one use to the next.
    public Fixed UseInterval => FireRate > 0 ? 1 / FireRate : 0;

    /// Bonuses are rounded up.
    public int GetDamagesAtLevel(int level) => Damage + (((Damage * level * DamageBonusPercentPerLevel) + 99) / 100);

    /// Damage a second with all bullets, while the clip lasts. A weapon with a single shot reloads after each.
    public Fixed GetDamagesPerSecond(int level)
    {
        var seconds = ClipSize == 1 ? UseInterval + ReloadDuration : UseInterval;
        return seconds > 0 ? GetDamagesAtLevel(level) * EmissionsCountPerAction * ActionsCountPerUse / seconds : 0;
    }

    public int GetDamages(in Weapon weapon) => GetDamagesAtLevel(weapon.Level);
}
