/*
 * Reports settings of a projectile that would otherwise fail silently in play, looking at its own
 * fields and at the components beside it in the same asset.
 */
namespace Draskel.Simulation;

public sealed partial class ProjectilePrototype : IChecked
{
    public void Check(CheckReport report)
    {
        // An asset that isn't an EntityPrototype counts as having no components, so the collider
        // is then reported as missing.
        var components = (report.Asset as EntityPrototype)?.Components ?? [];
        if (report.Assets.Find<ProjectileConfig>(Config.Id) == null)
            report.Problem(nameof(Config), "is missing: the projectile would hit nobody.");
        if (!Array.Exists(components, component => component is PhysicsCollider3DPrototype))
            report.Problem(nameof(Projectile), "needs a PhysicsCollider3D beside it, or it never moves.");
        // Without that component StickOn skips the link, and the projectile stays at its spot.
        if (StickOnHit && !Array.Exists(components, component => component is EntityMotionReplicatorPrototype))
            report.Problem(nameof(StickOnHit), "needs an EntityMotionReplicator beside it to move along with what it hit.");

        if (SpeedModifierPercentageValue > 0)
            report.Problem(nameof(SpeedModifierPercentageValue), "would make its target faster. Write a slow as a negative percentage.");
        if (SpawnSubEntityOnGround && !ObstaclesLayerMask.Contains(Layers.Floor))
            report.Problem(nameof(SpawnSubEntityOnGround), "looks for ground among the obstacles and finds none there. Leave it out.");
    }
}
