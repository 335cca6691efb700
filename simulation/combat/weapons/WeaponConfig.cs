namespace Draskel.Simulation;

/// A kind of weapon. What one of its shots does is told by the classes below it.
[AssetFolder("weapons")]
public partial class WeaponConfig : ItemConfig
{
    public WeaponConfig() => ItemType = ItemType.Weapon;

    public WeaponType WeaponType { get; init; }

    /// Of one hit at level 0.
    public int Damage { get; init; }
    public ushort DamageBonusPercentPerLevel { get; init; }

    /// Uses a second. A use is one shot, or a burst.
    public Fixed FireRate { get; init; }

    /// The part of its full rate that a gun gains in a second of firing. 0: it has it at once.
    public Fixed FireRateAcceleration { get; init; }

    /// Shots; -1: endless.
    public int ClipSize { get; init; }

    /// Seconds to load the whole clip, or to cool down fully.
    public Fixed ReloadDuration { get; init; }

    /// A finished reload makes the shooter wait once more.
    public bool ResetFireTimerOnReloaded { get; init; }
    public bool ResetFireTimerOnStartUsing { get; init; }

    /// Seconds of winding up before the first shot of a use.
    public Fixed Anticipation { get; init; }

    /// Shots of a burst, and the seconds between them.
    public int ActionsCountPerUse { get; init; } = 1;
    public Fixed DelayBetweenActions { get; init; }

    /// Bullets or rays of one shot, and the degrees over which they spread out.
    public int EmissionsCountPerAction { get; init; } = 1;
    public Fixed EmissionsAngle { get; init; }

    /// How far from its line a shot still hits.
    public Fixed EmissionRadius { get; init; }
    public Fixed Range { get; init; }

    /// Targets that a shot goes through.
    public int MaxPiercesCount { get; init; }

    /// Degrees by which a shot may miss: of somebody who stands, and at full speed.
    public FixedVector2 Spread { get; init; }

    /// The muzzle, from its holder's feet: right, up, forward.
    public FixedVector3 Offset { get; init; }
    public FixedVector3 MuzzleEmissionRandomness { get; init; }

    /// One in each hand, which fire by turns.
    public bool IsAkimbo { get; init; }

    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    /// Degrees to each side in which the weapon shields whoever aims it or stands still. 0: no shield.
    public Fixed ProtectionAngle { get; init; }

    /// Percent.
    public Fixed CriticalHitChances { get; init; }
    public Fixed CriticalHitDamageMultiplier { get; init; }
    public bool LastShotIsCritical { get; init; }

    /// While the trigger is held, shots are gathered; they leave together when it is let go.
    public bool UseChargedShot { get; init; }

    /// An empty clip means a hot weapon: it rests for some seconds, then cools down as others reload.
    public bool CanOverHeat { get; init; }
    public Fixed OverHeatDuration { get; init; }

    /// Of the holder's speed.
    public Fixed BaseMoveSpeedMultiplier { get; init; } = 1;
    public Fixed AimingMoveSpeedMultiplier { get; init; } = 1;
    public Fixed FiringMoveSpeedMultiplier { get; init; } = 1;
    public bool LockRotationOnUse { get; init; }
    public bool StopMovementOnUse { get; init; }

    public Element Element { get; init; }
    public ElementColor ElementColor { get; init; }
    public Heaviness Heaviness { get; init; }

    public bool ApplyDamageOverTime { get; init; }
    public Element DamageOverTimeElement { get; init; }
    public int DamageOverTimeValuePerSecond { get; init; }

    /// Seconds.
    public int DamageOverTimeDuration { get; init; }

    /// Percent of the damage that heals the shooter.
    public Fixed DamageOverTimeLifeStealPercentage { get; init; }

    /// Comes into the world when the clip is empty, at an offset like the muzzle's. Projectiles may look for a target by themselves.
    public AssetRefEntityPrototype OnReloadingStartedSubEntityPrototype { get; init; }
    public AssetRefEntityPrototype OnOverheatingStartedSubEntityPrototype { get; init; }
    public FixedVector3 OnReloadingStartedSubEntityOffset { get; init; }
    public bool OnReloadingSubEntityAutoAim { get; init; } = true;
    public string OnReloadingEffectName { get; init; } = "";
    public QuickActionItemAnimation OnReloadingStartedAnimation { get; init; }

    /// Seconds from one use to the next.
    public Fixed UseInterval => FireRate > 0 ? 1 / FireRate : 0;

    /// Bonuses are rounded up.
    public int GetDamagesAtLevel(int level) => Damage + (((Damage * level * DamageBonusPercentPerLevel) + 99) / 100);

    public int GetDamages(in Weapon weapon) => GetDamagesAtLevel(weapon.Level);
}
