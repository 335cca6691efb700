/*
 * Gives instant weapons their shared steps: IsMuzzleBlocked looks for something in front of the
 * muzzle, Spend takes ammo, and HitOn and HurtOverTime describe the damage. Spend has to run
 * before HitOn, which reads the ammo that is left.
 */
namespace Draskel.Simulation;

/// <summary>Weapons that hit in the very tick of the shot.</summary>
public abstract class InstantWeaponConfig : WeaponConfig
{
    public override void Check(CheckReport report)
    {
        base.Check(report);
        // With a clip of 10 and 4 emissions, two actions leave 2 shots, and the third would take
        // the ammo to -2. A clip of 12 comes out at exactly 0.
        if (ClipSize > 0 && EmissionsCountPerAction > 0 && ClipSize % EmissionsCountPerAction != 0)
            report.Problem(
                nameof(ClipSize),
                $"is {ClipSize}. Each of the {EmissionsCountPerAction} emissions takes a shot, so it has to be a multiple of that.");
    }

    /// <summary>Whether something stands between the holder and the muzzle. If so, the whole shot hits that.</summary>
    protected bool IsMuzzleBlocked(Frame frame, in Transform3D holder, FixedVector3 muzzle, out PhysicsHit hit) => frame.Physics.LineCast(
        holder.Position + new FixedVector3(0, Offset.Y, 0), muzzle, TargetsLayerMask | ObstaclesLayerMask, QueryOptions.Solid, out hit);

    protected void Spend(ref Weapon weapon)
    {
        // An endless clip isn't counted down, and a charged shot was already paid for in
        // IncrementCharge.
        if (ClipSize != -1 && !UseChargedShot) weapon.CurrentAmmo--;
    }

    /// <summary>
    /// With LastShotIsCritical, the chances are ignored and only the emission that empties the clip
    /// is critical.
    /// </summary>
    protected DamageInfo HitOn(Frame frame, EntityHandle owner, EntityHandle target, in Weapon weapon) => new()
    {
        Source = owner, Target = target, Value = GetDamages(weapon), Element = Element, ElementColor = ElementColor, Heaviness = Heaviness,
        IsCritical = LastShotIsCritical ? weapon.CurrentAmmo == 0 : HitEffects.IsCritical(frame, CriticalHitChances),
        CriticalHitDamageMultiplier = CriticalHitDamageMultiplier,
    };

    protected void HurtOverTime(Frame frame, EntityHandle owner, EntityHandle target, Element element)
    {
        if (!ApplyDamageOverTime) return;
        frame.Signals.OnDamageOverTime(new DamageOverTimeInfo
        {
            Element = element, StartFrame = frame.Clock, ValuePerSecond = DamageOverTimeValuePerSecond,
            Source = owner, Target = target, Duration = DamageOverTimeDuration,
        });
    }
}
