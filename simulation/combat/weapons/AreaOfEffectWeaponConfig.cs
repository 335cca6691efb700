using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

/// <summary>Weapons that hit everything in a cone: blades, claws, flames. <c>EmissionRadius</c> is the cone's length, and <c>EmissionsAngle</c> half its
/// angle.</summary>
[AssetFolder("weapons/cones")]
public sealed class AreaOfEffectWeaponConfig : InstantWeaponConfig
{
    private static readonly QString64 CauseOfSlow = "AreaOfEffectWeaponConfig";

    /// <summary>True: shields don't stop the weapon. Walls always do.</summary>
    public bool IgnoreLineOfSight { get; init; }

    /// <summary>Negative: the target gets slower.</summary>
    [Allowed(-100, 100, IsPercent = true)] public Fixed SpeedModifierPercentageValue { get; init; }
    [Allowed(0, 60)] public Fixed SpeedModifierDuration { get; init; }
    [Allowed(0, 100)] public Fixed KnockBackForce { get; init; }

    /// <summary>Targets that are nearer to the holder than this are hit even beside or behind him.</summary>
    [Allowed(0, 100)] public Fixed EmissionPointRadius { get; init; }

    /// <summary>What is spawned with a shot, unless something blocks the muzzle or a shield stops the shot. Its offset is given as the muzzle's: right, up,
    /// forward.</summary>
    public AssetRefEntityPrototype OnActionSubEntityPrefab { get; init; }
    public FixedVector3 OnActionSubEntityOffset { get; init; }

    public override Fixed Reach => EmissionRadius;

    public override void Check(CheckReport report)
    {
        base.Check(report);
        if (Range != EmissionRadius)
            report.Problem(
                nameof(Range),
                $"is {Range}, and EmissionRadius {EmissionRadius}, which alone says how far it hits. Write the same in both.");
        if (EmissionRadius <= 0) report.Problem(nameof(EmissionRadius), "has to be above 0: it is how far the weapon reaches.");
        if (SpeedModifierPercentageValue > 0)
            report.Problem(nameof(SpeedModifierPercentageValue), "would make its victims faster. Write a slow as a negative percentage.");
    }

    public override void WeaponAction(Frame frame, EntityHandle owner, ref Weapon weapon)
    {
        if (!frame.TryGet(owner, out Transform3D transform)) return;
        var muzzle = PointAt(transform, Offset);
        if (IsMuzzleBlocked(frame, transform, muzzle, out var blocking)) HitPointBlank(frame, owner, ref weapon, transform, blocking);
        else if (Sweep(frame, owner, ref weapon, transform, muzzle)) SpawnOnAction(frame, owner, transform);
    }

    private void HitPointBlank(Frame frame, EntityHandle owner, ref Weapon weapon, in Transform3D transform, in PhysicsHit hit)
    {
        for (var i = 0; i < EmissionsCountPerAction; i++)
        {
            // If what blocks the muzzle is something that the holder's attacks spare, such as a mate, no shot is fired.
            if (frame.Spares(owner, hit.Entity)) return;
            Fire(frame, owner, ref weapon, transform);
            if (!Hit(frame, owner, weapon, transform, transform.Position, hit)) return;
        }
    }

    /// <summary>Hits everything in the cone, but hurts each target only once. False: a target's shield has ended the shot.</summary>
    private bool Sweep(Frame frame, EntityHandle owner, ref Weapon weapon, in Transform3D transform, FixedVector3 muzzle)
    {
        var known = default(AlreadyHitTargets);
        for (var i = 0; i < EmissionsCountPerAction; i++)
        {
            Fire(frame, owner, ref weapon, transform);
            foreach (ref readonly var hit in frame.Physics.OverlapSphere(muzzle, EmissionRadius, TargetsLayerMask, QueryOptions.All))
            {
                if (hit.Entity == owner || !frame.TryGet(hit.Entity, out Transform3D place) || known.Contains(hit.Entity)) continue;
                if (frame.Spares(owner, hit.Entity) || !Reaches(frame, transform, muzzle, place.Position)) continue;
                if (frame.Has<Health>(hit.Entity)) known.Add(hit.Entity);
                if (!Hit(frame, owner, weapon, transform, muzzle, hit)) return false;
            }
        }

        return true;
    }

    private bool Reaches(Frame frame, in Transform3D transform, FixedVector3 muzzle, FixedVector3 target)
    {
        var isInCone = FixedVector3.Angle(transform.Forward, (target - muzzle).XOZ) <= EmissionsAngle;
        return (isInCone || FixedVector3.Distance(transform.Position, target) <= EmissionPointRadius)
            && !frame.Physics.LineCast(muzzle, target, ObstaclesLayerMask, QueryOptions.Solid, out _);
    }

    private void Fire(Frame frame, EntityHandle owner, ref Weapon weapon, in Transform3D transform)
    {
        Spend(ref weapon);
        frame.Events.WeaponAreaOfEffectFired(owner, transform.Position);
    }

    /// <summary>Hits one target. False: its shield has ended the shot, also for all targets that would come next.</summary>
    private bool Hit(Frame frame, EntityHandle owner, in Weapon weapon, in Transform3D transform, FixedVector3 from, in PhysicsHit hit)
    {
        var target = hit.Entity;
        if (!IgnoreLineOfSight && Shield.BlocksFrom(frame, target, from))
        {
            frame.Events.WeaponAreaOfEffectHit(owner, hit);
            return false;
        }

        if (frame.Has<Health>(target))
        {
            var damage = HitOn(frame, owner, target, weapon);
            HitEffects.ChangePace(frame, owner, target, CauseOfSlow, SpeedModifierPercentageValue, SpeedModifierDuration);
            if (frame.TryGet(target, out Transform3D place))
                HitEffects.KnockBack(frame, owner, target, place.Position - transform.Position, KnockBackForce);
            HurtOverTime(frame, owner, target, DamageOverTimeElement);
            frame.Signals.OnDamage(damage);
            frame.Events.WeaponAreaOfEffectHit(owner, hit);
        }

        // This event is raised for everything that was touched. For a target with health it is raised twice, as it was already raised for the wound.
        frame.Events.WeaponAreaOfEffectHit(owner, hit);
        return true;
    }

    private void SpawnOnAction(Frame frame, EntityHandle owner, in Transform3D transform)
    {
        if (OnActionSubEntityPrefab.Id.IsNone) return;
        var place = PointAt(transform, OnActionSubEntityOffset);
        var entity = SpawnFor(frame, owner, OnActionSubEntityPrefab, place, FixedQuaternion.LookRotation(transform.Forward));
        if (frame.Has<Transform3D>(entity) && frame.Has<Projectile>(entity) && frame.Has<TargetProvider>(owner)
            && TryFindTarget(frame, owner, entity, out var target))
            Launch(frame, owner, entity, place, target);
    }

    /// <summary>A bit for each entity that this shot has hurt.</summary>
    [InlineArray(Frame.MaxEntities / 64)]
    private struct AlreadyHitTargets
    {
        private ulong _word;

        public readonly bool Contains(EntityHandle entity) => (((ReadOnlySpan<ulong>)this)[entity.Index >> 6] & (1UL << entity.Index)) != 0;

        public void Add(EntityHandle entity) => ((Span<ulong>)this)[entity.Index >> 6] |= 1UL << entity.Index;
    }
}
