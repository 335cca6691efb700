namespace Draskel.Simulation;

/// <summary>Weapons that fire projectiles, which fly and hit by themselves. <c>EmissionsAngle</c> is the angle between the outermost projectiles of a
/// shot.</summary>
[AssetFolder("weapons/guns")]
public sealed partial class ProjectileWeaponConfig : WeaponConfig
{
    public AssetRefEntityPrototype ProjectilePrefab { get; init; }
    public bool ProjectileIgnoresWeaponDamage { get; init; }

    /// <summary>The emptier the clip, the farther the shot, from <c>MinRange</c> to <c>Range</c>.</summary>
    public bool RangeDependsOnAmmo { get; init; }
    [Allowed(0, 100)] public Fixed MinRange { get; init; }

    /// <summary>How far shots lead a moving target: 1 meets it, 0 aims at where it is.</summary>
    [Allowed(0, 10)] public Fixed PreShotFactor { get; init; }

    /// <summary>This offset is added to the point to which a shot without a target flies.</summary>
    public FixedVector3 DestinationOffset { get; init; }

    /// <summary>True: a reload ends all of the holder's projectiles, <c>ProjectilesDestroyDelay</c> seconds after it has started.</summary>
    public bool DestroyProjectilesOnReload { get; init; }
    [Allowed(0, 60)] public Fixed ProjectilesDestroyDelay { get; init; }

    public override void WeaponAction(Frame frame, EntityHandle owner, ref Weapon weapon)
    {
        if (!frame.TryGet(owner, out Transform3D transform)) return;

        var isTurret = frame.Has<AutomaticTurret>(owner);
        var aim = isTurret ? frame.Ref<AutomaticTurret>(owner).CurrentAimDirection : transform.Forward;
        var muzzle = isTurret ? MuzzleOfTurret(transform.Position, aim) : PointAt(transform, Offset);
        muzzle += DrawAside(frame, transform, weapon);

        var step = EmissionsCountPerAction >= 2 ? EmissionsAngle / (EmissionsCountPerAction - 1) : 0;
        for (var i = 0; i < EmissionsCountPerAction; i++)
        {
            var aside = frame.RNG.Next(0, GetSpread(frame, owner));
            var direction = Turn(aim, (step * i) - (EmissionsAngle / 2) + (weapon.LeftRightToggle ? aside : -aside));
            Emit(frame, owner, weapon, transform.Position, muzzle, direction);
            weapon.LeftRightToggle = !weapon.LeftRightToggle;
        }

        if (ClipSize != -1 && !UseChargedShot) weapon.CurrentAmmo--;
    }

    public override void StartReloading(Frame frame, ref Weapon weapon)
    {
        base.StartReloading(frame, ref weapon);
        weapon.HasTriggeredDestroyOnReload = false;
    }

    public override void UpdateReloading(Frame frame, ref Weapon weapon)
    {
        base.UpdateReloading(frame, ref weapon);
        if (!DestroyProjectilesOnReload || weapon.HasTriggeredDestroyOnReload) return;
        if (weapon.ReloadTimer >= weapon.GetReloadDuration(frame) - ProjectilesDestroyDelay) return;

        weapon.HasTriggeredDestroyOnReload = true;
        foreach (var projectile in frame.Each<Projectile>())
        {
            ref var shot = ref frame.Ref<Projectile>(projectile);
            if (shot.Emitter == weapon.Owner) shot.End(frame, projectile);
        }
    }

    private void Emit(Frame frame, EntityHandle owner, in Weapon weapon, FixedVector3 origin, FixedVector3 muzzle, FixedVector3 direction)
    {
        var projectile = frame.SpawnAt(ProjectilePrefab.Id, muzzle, FixedQuaternion.LookRotation(direction));
        if (!frame.Has<Projectile>(projectile)) return;
        frame.Events.ProjectileSpawned(projectile, owner);

        ref var shot = ref frame.Ref<Projectile>(projectile);
        shot.Emitter = owner;
        shot.EntityRef = projectile;
        shot.InitialPosition = muzzle;
        if (shot.ComeBackToEmitter)
        {
            shot.TargetEntity = owner;
            shot.Velocity = direction.Normalized * shot.Speed;
        }

        Arm(frame, owner, weapon, ref shot);
        shot.Destination = DestinationOf(frame, owner, weapon, shot, muzzle, direction, origin.Y);
        shot.IsInitialized = true;
        frame.Events.WeaponProjectileFired(owner, origin, projectile, shot);
    }

    /// <summary>Gives the projectile its damage and effects.</summary>
    private void Arm(Frame frame, EntityHandle owner, in Weapon weapon, ref Projectile shot)
    {
        var charge = UseChargedShot ? PartOfClip(weapon.Charge) : 1;
        shot.Damage = ProjectileIgnoresWeaponDamage ? 0
            : UseChargedShot ? Fixed.Ceil(charge * GetDamages(weapon)).ToInt()
            : GetDamagesOf(frame, owner, weapon);
        shot.TargetsCollisionRadius = ProjectileIgnoresWeaponDamage ? EmissionRadius : charge * EmissionRadius;

        // A charged projectile bursts only if it holds more than half a clip. Otherwise, a player would do more damage with many small charges than with full
        // ones, and keep an opponent stunned.
        if (UseChargedShot && weapon.Charge * 2 <= ClipSize) shot.SubEntityCount = 0;
        shot.MaxPiercesCount = MaxPiercesCount;
        shot.MaxTraveledDistance = Range;
        shot.Element = Element;
        shot.Heaviness = Heaviness;
        shot.ApplyDamageOverTime = ApplyDamageOverTime;
        shot.DamageOverTimeValuePerSecond = DamageOverTimeValuePerSecond;
        shot.DamageOverTimeDuration = DamageOverTimeDuration;
        shot.DamageOverTimeLifeStealPercentage = DamageOverTimeLifeStealPercentage;
        shot.DamageOverTimeElement = DamageOverTimeElement;
        shot.TargetsLayerMask = TargetsLayerMask;
        shot.ObstaclesLayerMask = ObstaclesLayerMask;
        shot.CriticalHitChances = LastShotIsCritical && weapon.CurrentAmmo == 1 ? 100 : CriticalHitChances;
        shot.CriticalHitDamageMultiplier = CriticalHitDamageMultiplier;
    }

    /// <summary>The weapon's damage with what the holder's skills add, rounded up.</summary>
    private int GetDamagesOf(Frame frame, EntityHandle owner, in Weapon weapon)
    {
        var damage = GetDamages(weapon);
        if (!frame.Has<PlayerCharacter>(owner)) return damage;

        // The bonus is rounded only once, at the end: rounding earlier could cost a whole point of damage.
        const long hundredPercent = 100L << Fixed.FractionBits;
        var bonus = damage * frame.Ref<PlayerCharacter>(owner).UpgradeStatsData.WeaponDamageModifier.Raw;
        return damage + (int)((bonus / hundredPercent) + (bonus % hundredPercent > 0 ? 1 : 0));
    }

    private FixedVector3 DestinationOf(
        Frame frame, EntityHandle owner, in Weapon weapon, in Projectile shot, FixedVector3 muzzle, FixedVector3 direction, Fixed ground)
    {
        if (frame.Has<TargetProvider>(owner))
        {
            ref var provider = ref frame.Ref<TargetProvider>(owner);
            if (provider.IsActive && frame.TryGet(provider.TargetEntity, out Transform3D target))
            {
                if (PreShotFactor <= 0) return target.Position;
                var seconds = shot.SecondsFor(FixedVector3.Distance(muzzle, target.Position));
                return target.Position + (frame.VelocityOf(provider.TargetEntity) * (PreShotFactor * seconds));
            }
        }

        var range = RangeDependsOnAmmo ? Fixed.Lerp(Range, MinRange, PartOfClip(weapon.CurrentAmmo)) : Range;
        var end = muzzle + (direction * range) + DestinationOffset;
        if (shot.Bounces > 0) end.Y = ground;
        return end;
    }

    private FixedVector3 MuzzleOfTurret(FixedVector3 turret, FixedVector3 aim) =>
        turret + (aim * Offset.Z) + new FixedVector3(0, Offset.Y, 0) - (FixedVector3.Cross(FixedVector3.Up, aim) * Offset.X);

    /// <summary>Draws how far beside the muzzle this shot starts. Shots start to the left and to the right of it by turns.</summary>
    private FixedVector3 DrawAside(Frame frame, in Transform3D transform, in Weapon weapon)
    {
        var up = frame.RNG.Next(-MuzzleEmissionRandomness.Y, MuzzleEmissionRandomness.Y);
        var right = Fixed.Abs(frame.RNG.Next(-MuzzleEmissionRandomness.X, MuzzleEmissionRandomness.X));
        if (!weapon.LeftRightToggle) right = -right;
        if (IsAkimbo) right = Fixed.Sign(right) * MuzzleEmissionRandomness.X;
        return (transform.Right * right) + (transform.Up * up);
    }
}
