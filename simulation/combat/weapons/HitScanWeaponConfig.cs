/*
 * Resolves a shot at once with physics casts: a ray hurts the targets in its way until a wall, a
 * shield or the pierce limit stops it. WeaponAction first asks the base class whether something
 * stands between holder and muzzle. If so, FirePointBlank lets the emissions strike that one
 * thing; if not, FireRays fans them out and FireRay casts each. Both spend ammo before they do
 * damage, because HitOn knows the last shot by an empty clip.
 */
namespace Draskel.Simulation;

/// <summary>Fires rays that go through as many targets as they can pierce. <c>EmissionsAngle</c> lies between two neighbouring rays.</summary>
[AssetFolder("weapons/rays")]
public sealed class HitScanWeaponConfig : InstantWeaponConfig
{
    /// <summary>True: the rays go to the holder's target instead of straight ahead.</summary>
    public bool FollowTarget { get; init; }

    public override void WeaponAction(Frame frame, EntityHandle owner, ref Weapon weapon)
    {
        // An owner without a position can't fire: no ammo is spent and no event is sent.
        if (!frame.TryGet(owner, out Transform3D transform)) return;
        var muzzle = PointAt(transform, Offset);
        if (IsMuzzleBlocked(frame, transform, muzzle, out var blocking))
            FirePointBlank(frame, owner, ref weapon, transform.Position, blocking);
        else FireRays(frame, owner, ref weapon, transform, muzzle);
    }

    private void FirePointBlank(Frame frame, EntityHandle owner, ref Weapon weapon, FixedVector3 origin, in PhysicsHit hit)
    {
        for (var i = 0; i < EmissionsCountPerAction; i++)
        {
            Spend(ref weapon);
            // A static hit has no entity to shield, spare or hurt, so it goes straight to the
            // Fired event.
            if (!hit.IsStatic)
            {
                frame.Events.WeaponHitScanHit(owner, hit);
                if (Shield.BlocksFrom(frame, hit.Entity, origin)) return;
                if (frame.Spares(owner, hit.Entity)) continue;
                Hurt(frame, owner, hit.Entity, weapon);
            }

            frame.Events.WeaponHitScanFired(owner, origin, hit);
        }
    }

    private void FireRays(Frame frame, EntityHandle owner, ref Weapon weapon, in Transform3D transform, FixedVector3 muzzle)
    {
        var aim = AimOf(frame, owner, transform, muzzle);
        var spread = GetSpread(frame, owner);
        // Centres the rays on the aim. Five rays 10 degrees apart make a fan of 40 and leave at
        // -20, -10, 0, 10 and 20 before spread. A single ray has a fan of 0.
        var fan = EmissionsAngle * (EmissionsCountPerAction - 1);
        var end = PhysicsHit.None;
        end.Point = muzzle + (aim * Range);
        for (var i = 0; i < EmissionsCountPerAction; i++)
        {
            Spend(ref weapon);
            var aside = frame.RNG.Next(0, spread);
            // The draw gives only the size of the miss. LeftRightToggle gives the side, right when
            // true, and flips after each ray, so consecutive rays stray to opposite sides.
            var angle = (EmissionsAngle * i) - (fan / 2) + (weapon.LeftRightToggle ? aside : -aside);
            weapon.LeftRightToggle = !weapon.LeftRightToggle;
            FireRay(frame, owner, weapon, muzzle, Turn(aim, angle).Normalized, ref end);
            frame.Events.WeaponHitScanFired(owner, transform.Position, end);
        }
    }

    /// <summary>Fires one ray. <c>end</c>: where players see the ray end. It isn't changed if the ray hits nothing.</summary>
    private void FireRay(Frame frame, EntityHandle owner, in Weapon weapon, FixedVector3 muzzle, FixedVector3 direction, ref PhysicsHit end)
    {
        var isWalled = frame.Physics.LineCast(muzzle, muzzle + (direction * Range), ObstaclesLayerMask, QueryOptions.Solid, out var wall);
        if (isWalled)
        {
            frame.Events.WeaponHitScanHit(owner, wall);
            end = wall;
        }

        var pierced = 0;
        // The sphere's front runs EmissionRadius ahead of its centre, so the cast is shorter by
        // that much: with Range 10 and radius 0.5, the centre goes 9.5.
        var hits = frame.Physics.SphereCastAll(
            muzzle, EmissionRadius, direction, Range - EmissionRadius, TargetsLayerMask, QueryOptions.Solid);
        foreach (ref readonly var hit in hits)
        {
            // The holder is skipped before anything else is checked. Otherwise, his own ray could end at him.
            if (hit.Entity == owner) continue;
            // A ray strikes one target more than it may pierce. With MaxPiercesCount 1, it goes
            // through the first target, ends at the second, which is still hurt, and the third
            // ends the loop.
            if (pierced > MaxPiercesCount) return;
            if (pierced == MaxPiercesCount) end = hit;
            // This relies on hits that come nearest first: one behind the wall means that the rest
            // are too. The line above may have moved end to this hit, so it goes back to the wall.
            if (isWalled && wall.CastDistanceNormalized < hit.CastDistanceNormalized)
            {
                end = wall;
                return;
            }

            if (frame.Spares(owner, hit.Entity))
            {
                // A spared target takes no damage but still uses up a pierce.
                pierced++;
                frame.Events.WeaponHitScanHit(owner, hit);
                continue;
            }

            if (Shield.BlocksFrom(frame, hit.Entity, muzzle))
            {
                frame.Events.WeaponHitScanHit(owner, hit);
                return;
            }

            pierced++;
            Hurt(frame, owner, hit.Entity, weapon);
            if (frame.IsVerified) frame.Events.WeaponHitScanHit(owner, hit);
        }
    }

    private FixedVector3 AimOf(Frame frame, EntityHandle owner, in Transform3D transform, FixedVector3 muzzle)
    {
        if (!FollowTarget || !frame.Has<TargetProvider>(owner)) return transform.Forward;
        var target = frame.Ref<TargetProvider>(owner).TargetEntity;
        return frame.Has<Transform3D>(target) && frame.Has<Target>(target)
            ? frame.Ref<Transform3D>(target).Position + frame.Ref<Target>(target).Offset - muzzle
            : transform.Forward;
    }

    /// <summary>Hurts a target of the ray. The hit's damage is done only on verified frames, when all machines know of the shot.</summary>
    private void Hurt(Frame frame, EntityHandle owner, EntityHandle target, in Weapon weapon)
    {
        if (!frame.Has<Health>(target)) return;
        var hit = HitOn(frame, owner, target, weapon);
        // Damage over time is signalled on unverified frames too; only OnDamage waits.
        HurtOverTime(frame, owner, target, Element);
        if (frame.IsVerified) frame.Signals.OnDamage(hit);
    }
}
