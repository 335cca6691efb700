namespace Draskel.Simulation;

/// <summary>A kind of weapon. Its subclasses say what a shot does.</summary>
[AssetFolder("weapons")]
public partial class WeaponConfig : ItemConfig
{
    public override ItemType ItemType => ItemType.Weapon;

    public WeaponType WeaponType { get; init; }

    /// <summary>How much health one hit costs its target, for a weapon of level 0.</summary>
    [Allowed(0, 1000)] public int Damage { get; init; }
    [Allowed(0, 1000)] public ushort DamageBonusPercentPerLevel { get; init; }

    /// <summary>How many times a second the weapon can be used. Each use is one shot or one burst.</summary>
    [Allowed(0, 60)] public Fixed FireRate { get; init; }

    /// <summary>What fraction of its full fire rate the weapon gains in each second of firing. 0: it has the full rate at once.</summary>
    [Allowed(0, 60)] public Fixed FireRateAcceleration { get; init; }

    /// <summary>How many shots the clip holds. -1: endless.</summary>
    [Allowed(-1, 1000)] public int ClipSize { get; init; }

    /// <summary>Seconds to load the whole clip, or to cool down fully.</summary>
    [Allowed(From = "0.1", To = "60")] public Fixed ReloadDuration { get; init; }

    /// <summary>True: after a reload, the shooter waits as long as between two shots.</summary>
    public bool ResetFireTimerOnReloaded { get; init; }
    public bool ResetFireTimerOnStartUsing { get; init; }

    /// <summary>Seconds of winding up before the first shot of a use.</summary>
    [Allowed(0, 10)] public Fixed Anticipation { get; init; }

    /// <summary>Shots of a burst, and the seconds between them.</summary>
    [Allowed(1, 100)] public int ActionsCountPerUse { get; init; } = 1;
    [Allowed(0, 10)] public Fixed DelayBetweenActions { get; init; }

    /// <summary>How many bullets or rays one shot has, and an angle in degrees. Each subclass says what the angle measures.</summary>
    [Allowed(1, 100)] public int EmissionsCountPerAction { get; init; } = 1;
    [Allowed(0, 360)] public Fixed EmissionsAngle { get; init; }

    /// <summary>How far from its line a shot still hits. For weapons that hit everything in a cone: how far they reach.</summary>
    [Allowed(0, 100)] public Fixed EmissionRadius { get; init; }
    [Allowed(0, 100)] public Fixed Range { get; init; }

    /// <summary>How many targets a shot goes through before the next one stops it.</summary>
    [Allowed(0, 9999)] public int MaxPiercesCount { get; init; }

    /// <summary>Degrees by which a shot may miss. <c>X</c>: while the shooter stands. <c>Y</c>: at full speed.</summary>
    [Allowed(0, 180, IsRange = true)] public FixedVector2 Spread { get; init; }

    /// <summary>The muzzle, from its holder's feet: right, up, forward.</summary>
    public FixedVector3 Offset { get; init; }
    public FixedVector3 MuzzleEmissionRandomness { get; init; }

    /// <summary>True: the holder has one of these weapons in each hand, and they fire by turns.</summary>
    public bool IsAkimbo { get; init; }

    public LayerMask TargetsLayerMask { get; init; }
    public LayerMask ObstaclesLayerMask { get; init; }

    /// <summary>How many degrees to each side the weapon protects a holder who aims or stands still. 0: it doesn't.</summary>
    [Allowed(0, 180)] public Fixed ProtectionAngle { get; init; }

    /// <summary>The chance that a hit is critical, in percent.</summary>
    [Allowed(0, 100, IsPercent = true)] public Fixed CriticalHitChances { get; init; }
    [Allowed(0, 10)] public Fixed CriticalHitDamageMultiplier { get; init; }
    public bool LastShotIsCritical { get; init; }

    /// <summary>True: while the trigger is held, the weapon gathers shots. They leave together when the trigger is let go, or when the weapon can't gather
    /// more.</summary>
    public bool UseChargedShot { get; init; }

    /// <summary>True: the weapon overheats instead of being reloaded. When its clip is empty it rests for <c>OverHeatDuration</c>, and then cools down within
    /// <c>ReloadDuration</c>.</summary>
    public bool CanOverHeat { get; init; }
    [Allowed(0, 60)] public Fixed OverHeatDuration { get; init; }

    /// <summary>Factors for the holder's speed: normally, while he aims, and while he shoots.</summary>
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

    /// <summary>How many seconds the damage over time goes on after a hit.</summary>
    [Allowed(0, 600)] public int DamageOverTimeDuration { get; init; }

    /// <summary>Percent of the damage that heals the shooter.</summary>
    [Allowed(0, 100)] public Fixed DamageOverTimeLifeStealPercentage { get; init; }

    /// <summary>What is spawned when the holder starts to reload an empty clip, at an offset like the muzzle's. If it is a projectile, it may look for a target
    /// by itself.</summary>
    public AssetRefEntityPrototype OnReloadingStartedSubEntityPrototype { get; init; }
    public AssetRefEntityPrototype OnOverheatingStartedSubEntityPrototype { get; init; }
    public FixedVector3 OnReloadingStartedSubEntityOffset { get; init; }
    public bool OnReloadingSubEntityAutoAim { get; init; } = true;
    public string OnReloadingEffectName { get; init; } = "";
    public QuickActionItemAnimation OnReloadingStartedAnimation { get; init; }

    /// <summary>How far away its holder can hit a target.</summary>
    public virtual Fixed Reach => Range;

    /// <summary>The pause after each use, in seconds.</summary>
    public Fixed UseInterval => FireRate > 0 ? 1 / FireRate : 0;

    /// <summary>Seconds from one shot to the next while the trigger is held, on average and without reloading. The pause after a burst begins only with its last
    /// shot, and a charged shot takes a whole clip.</summary>
    public Fixed SecondsPerShot
    {
        get
        {
            // Each shot takes a tick, and each use begins with the wind-up. Within a burst, the next one also waits for a tick to begin.
            var tick = Fixed.Ratio(1, SessionArguments.GameRate);
            var burst = Anticipation + (ActionsCountPerUse * tick) + ((ActionsCountPerUse - 1) * (DelayBetweenActions + (tick / 2)));
            var seconds = (burst + UseInterval) / ActionsCountPerUse;
            return UseChargedShot ? ClipSize * seconds : seconds;
        }
    }

    /// <summary>The damage of one hit by a weapon of this level. The bonus for the level is rounded up.</summary>
    public int GetDamagesAtLevel(int level) => Damage + (((Damage * level * DamageBonusPercentPerLevel) + 99) / 100);

    /// <summary>The damage a second if all projectiles of each shot hit. Reloading counts only for weapons that reload after each shot.</summary>
    public Fixed GetDamagesPerSecond(int level)
    {
        var seconds = ClipSize == 1 || UseChargedShot ? SecondsPerShot + ReloadDuration : SecondsPerShot;
        return seconds > 0 ? GetDamagesAtLevel(level) * EmissionsCountPerAction / seconds : 0;
    }

    public int GetDamages(in Weapon weapon) => GetDamagesAtLevel(weapon.Level);
}
