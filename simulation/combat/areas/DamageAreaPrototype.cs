/*
 * Reports values of a damage area that contradict each other or leave it without effect. Check
 * only adds problems to the report and changes nothing, and each test stands alone, so one area
 * can get several reports.
 */
namespace Draskel.Simulation;

public sealed partial class DamageAreaPrototype : IChecked
{
    private static readonly Fixed ShortestLife = Fixed.Ratio(1, 10);

    public void Check(CheckReport report)
    {
        if (Angle <= 0) report.Problem(nameof(Angle), "is 0: nobody would be hit. Write 360 for all around.");
        // -1 means endless and passes; 0.05 is reported, 0.1 isn't.
        if (Duration != -1 && Duration < ShortestLife)
            report.Problem(
                nameof(Duration), $"is {Duration}: the area would be gone before it hurts anybody. Write 0.1 or more, or -1 for ever.");
        if (Damage == 0 && OnSpawnDamage > 0)
            report.Problem(
                nameof(OnSpawnDamage),
                $"isn't what shots pass on and item screens show. Write {FieldNames.KeyOf(nameof(Damage))} and {FieldNames.KeyOf(nameof(Prewarm))} instead.");

        // Life and tick timer grow together until the first tick, which needs more than the delay.
        // With both values at 1, the area ends at 1 without having ticked.
        var endsBeforeFirstTick = Duration != -1 && Duration <= DelayBetweenDamageTicks;
        if (Damage > 0 && !Prewarm && !ApplyDamageOnTriggerEnter && endsBeforeFirstTick)
            report.Problem(nameof(Prewarm), "is off, and the area ends before its first tick.");
        if (SpeedModifierPercentageValue > 0)
            report.Problem(nameof(SpeedModifierPercentageValue), "would make its victims faster. Write a slow as a negative percentage.");
        // Null if the asset isn't an entity prototype or has no collider; the radii are then not
        // compared.
        var shape = (report.Asset as EntityPrototype)?.Find<PhysicsCollider3DPrototype>()?.Shape;
        if (shape is { Type: ColliderShape.Sphere } && shape.Radius != Radius)
            report.Problem(nameof(Radius), $"is {Radius}, and its collider's {shape.Radius}: only who is in both is hurt. Write the same.");
        if (TargetsLayerMask == default) report.Problem(nameof(TargetsLayerMask), "is empty: the area would hit nobody.");
    }
}
