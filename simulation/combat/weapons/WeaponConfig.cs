namespace Draskel.Simulation;

/// <summary>A kind of weapon. Its subclasses say what a shot does.</summary>
[AssetFolder("weapons")]
public partial class WeaponConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Weapon;

    public WeaponType WeaponType { get; init; }

    /// <summary>What one hit takes at level 0.</summary>
    [Allowed(0, 1000)] public int Damage { get; init; }
    [Allowed(0, 1000)] public ushort DamageBonusPercentPerLevel { get; init; }

    /// <summary>Uses a second. A use is one shot, or a burst.</summary>
    [Allowed(0, 60)] public Fixed FireRate { get; init; }

    /// <summary>The part of its full rate that a gun gains in a second of firing. 0: it has it at once.</summary>
    [Allowed(0, 60)] public Fixed FireRateAcceleration { get; init; }

    /// <summary>Shots; -1: endless.</summary>
    [Allowed(-1, 1000)] public int ClipSize { get; init; }

    /// <summary>Seconds to load the whole clip, or to cool down fully.</summary>
    [Allowed(From = "0.1", To = "60")] public Fixed ReloadDuration { get; init; }

    /// <summary>True: the shooter waits after a reload, as between two uses.</summary>
    public bool ResetFireTimerOnReloaded { get; init; }
    public bool ResetFireTimerOnStartUsing { get; init; }

    /// <summary>Seconds of winding up before the first shot of a use.</summary>
    [Allowed(0, 10)] public Fixed Anticipation { get; init; }

    /// <summary>Shots of a burst, and the seconds between them.</summary>
    [Allowed(1, 100)] public int ActionsCountPerUse { get; init; } = 1;
    [Allowed(0, 10)] public Fixed DelayBetweenActions { get; init; }

    /// <summary>Bullets or rays of one shot, and the degrees over which they spread out.</summary>
    [Allowed(1, 100)] public int EmissionsCountPerAction { get; init; } = 1;
    [Allowed(0, 360)] public Fixed EmissionsAngle { get; init; }

    /// <summary>How far from its line a shot still hits.</summary>
    [Allowed(0, 100)] public Fixed EmissionRadius { get; init; }
    [Allowed(0, 100)] public Fixed Range { get; init; }

    /// <summary>Targets that a shot goes through.</summary>
    [Allowed(0, 9999)] public int MaxPiercesCount { get; init; }

    /// <summary>Degrees by which a shot may miss. <c>X</c>: while the shooter stands. <c>Y</c>: at full speed.</summary>
    [Allowed(0, 180, IsRange = true)] public FixedVector2 Spread { get; init; }

    /// <summary>The muzzle, from its holder's feet: right, up, forward.</summary>
    public FixedVector3 Offset { get; init; }
    public FixedVector3 MuzzleEmissionRandomness { get; init; }

    /// <summary>The holder has one in each hand, and they fire by turns.</summary>
    public bool IsAkimbo { get; init; }

    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    /// <summary>Degrees to each side in which the weapon shields a holder who aims or stands still. 0: no shield.</summary>
    [Allowed(0, 180)] public Fixed ProtectionAngle { get; init; }

    /// <summary>Percent.</summary>
    [Allowed(0, 100, IsPercent = true)] public Fixed CriticalHitChances { get; init; }
    [Allowed(0, 10)] public Fixed CriticalHitDamageMultiplier { get; init; }
    public bool LastShotIsCritical { get; init; }

    /// <summary>While the trigger is held, shots are gathered; they leave together when it is let go.</summary>
    public bool UseChargedShot { get; init; }

    /// <summary>An empty clip means a hot weapon: it rests for some seconds, then cools down as others reload.</summary>
    public bool CanOverHeat { get; init; }
    [Allowed(0, 60)] public Fixed OverHeatDuration { get; init; }

    /// <summary>How fast its holder walks, also while he aims or shoots: a part of his speed.</summary>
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

    /// <summary>Seconds.</summary>
    [Allowed(0, 600)] public int DamageOverTimeDuration { get; init; }

    /// <summary>Percent of the damage that heals the shooter.</summary>
    [Allowed(0, 100)] public Fixed DamageOverTimeLifeStealPercentage { get; init; }

    /// <summary>Spawned when the clip is empty, at an offset like the muzzle's. Projectiles may look for a target by themselves.</summary>
    public AssetRefEntityPrototype OnReloadingStartedSubEntityPrototype { get; init; }
    public AssetRefEntityPrototype OnOverheatingStartedSubEntityPrototype { get; init; }
    public FixedVector3 OnReloadingStartedSubEntityOffset { get; init; }
    public bool OnReloadingSubEntityAutoAim { get; init; } = true;
    public string OnReloadingEffectName { get; init; } = "";
    public QuickActionItemAnimation OnReloadingStartedAnimation { get; init; }

    /// <summary>How far away its holder can hit a target.</summary>
    public virtual Fixed Reach => Range;

    /// <summary>Seconds from one use to the next.</summary>
    public Fixed UseInterval => FireRate > 0 ? 1 / FireRate : 0;

    /// <summary>Bonuses are rounded up.</summary>
    public int GetDamagesAtLevel(int level) => Damage + (((Damage * level * DamageBonusPercentPerLevel) + 99) / 100);

    /// <summary>Damage a second with all bullets, while the clip lasts. A weapon with a single shot reloads after each.</summary>
    public Fixed GetDamagesPerSecond(int level)
    {
        var seconds = ClipSize == 1 ? UseInterval + ReloadDuration : UseInterval;
        return seconds > 0 ? GetDamagesAtLevel(level) * EmissionsCountPerAction * ActionsCountPerUse / seconds : 0;
    }

    public int GetDamages(in Weapon weapon) => GetDamagesAtLevel(weapon.Level);
}
