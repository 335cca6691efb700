/*
 * Reports values that would make a weapon useless, unfair or different from what its fields
 * suggest. Check covers what holds for all weapons and then splits by IsForEnemies: enemies'
 * weapons go to CheckEnemyWeapon, while the others must not kill a healthy player with one hit.
 * Problems are collected in the report and don't stop the check, so one run can show several.
 */
namespace Draskel.Simulation;

// Finds designers' values that don't do what they seem to say.
public partial class WeaponConfig
{
    /// <summary>For how many seconds after a hit enemies can't hurt a player again.</summary>
    private static readonly Fixed SecondsBetweenEnemyHits = Fixed.Ratio(1, 10);

    /// <summary>Whether only enemies carry the weapon: it hits players, but no enemies.</summary>
    protected bool IsForEnemies => TargetsLayerMask.Contains(Layers.Players) && !TargetsLayerMask.Contains(Layers.Enemies);

    public override void Check(CheckReport report)
    {
        base.Check(report);
        // Only the exact base type is meant, whose WeaponAction does nothing. A ProtectionAngle
        // other than 0 excuses a weapon from this check and from the one for damage.
        if (GetType() == typeof(WeaponConfig) && ProtectionAngle == 0)
            report.Problem(
                "", "lies in weapons/ itself, where a weapon hits nobody. Move it to weapons/guns, weapons/rays or weapons/cones.");
        else if (Damage + DamageOverTimeValuePerSecond == 0 && ProtectionAngle == 0)
            report.Problem(nameof(Damage), "is 0: the weapon would hurt nobody. Write what one hit takes.");
        if (FireRate <= 0) report.Problem(nameof(FireRate), "has to be above 0: it is the number of shots a second.");
        if (Range <= 0) report.Problem(nameof(Range), "has to be above 0: nobody would be hit.");
        // -1 is the only negative size allowed, as Init turns it into endless ammo.
        if (ClipSize is 0 or < -1)
            report.Problem(nameof(ClipSize), $"is {ClipSize}: the weapon would never fire. Write -1 for an endless clip.");
        if (ClipSize > 0 && ReloadDuration <= 0) report.Problem(nameof(ReloadDuration), "has to be above 0 for a weapon with a clip.");
        if (CanOverHeat && OverHeatDuration <= 0)
            report.Problem(nameof(OverHeatDuration), "has to be above 0 for a weapon that can overheat.");
        // 0 passes, and so does 1 or more; 0.5 is reported.
        if (CriticalHitDamageMultiplier > 0 && CriticalHitDamageMultiplier < 1)
            report.Problem(nameof(CriticalHitDamageMultiplier), "is below 1: critical hits would be the weaker ones.");
        if (!TargetsLayerMask.Contains(Layers.Players) && !TargetsLayerMask.Contains(Layers.Enemies))
            report.Problem(
                nameof(TargetsLayerMask),
                "has neither players nor enemies: the weapon would hit nobody. Add PlayerHits, AllyHits or the like.");

        if (IsForEnemies)
        {
            CheckEnemyWeapon(report);
            return;
        }

        var player = report.Assets.Find<EntityPrototype>("player")?.Find<HealthPrototype>();
        // A hit equal to the player's full health kills as well, so it is reported too. Without a
        // player prototype there is nothing to compare.
        if (player != null && GreatestHit >= player.MaxValue)
            report.Problem(
                nameof(Damage),
                $"kills a healthy player with one hit, which takes {GreatestHit}. Keep it below {player.MaxValue}, critical hits included.");
    }

    /// <summary>
    /// Any chance of a critical hit counts as if it happened: Damage 40 with a multiplier of 1.5
    /// gives 60, but 40 if the weapon can't land one.
    /// </summary>
    private int GreatestHit => CriticalHitChances > 0 || LastShotIsCritical ? (CriticalHitDamageMultiplier * Damage).ToInt() : Damage;

    private void CheckEnemyWeapon(CheckReport report)
    {
        if (Anticipation <= 0) report.Problem(nameof(Anticipation), "has to be above 0 for enemies: they know by it that they are firing.");
        if (CanOverHeat) report.Problem(nameof(CanOverHeat), "does nothing for enemies: their weapons don't cool down.");
        // With acceleration, UpdateFireRateTimer multiplies time by FireRateFactor, which Init
        // sets to 0. While it stays 0, FireTimer stands still and CanFire keeps waiting for
        // UseInterval.
        if (FireRateAcceleration != 0)
            report.Problem(nameof(FireRateAcceleration), "does nothing for enemies: their weapons would never fire.");
        if (UseChargedShot) report.Problem(nameof(UseChargedShot), "does nothing for enemies: they never let a charge go.");
        // A single action has no delay to check. In a burst with 0.05 between actions, the second
        // hit would fall into the 0.1 seconds after the first and be lost.
        if (ActionsCountPerUse > 1 && DelayBetweenActions < SecondsBetweenEnemyHits)
            report.Problem(nameof(DelayBetweenActions), "has to be 0.1 or more for enemies: players feel only one hit in that time.");
    }
}
