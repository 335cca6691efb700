/*
 * Checks a projectile weapon together with the prototype that it shoots, since many mistakes show
 * only in the two combined. Check runs the common checks, finds the prototype and compares its
 * speed with the thickness of walls. For enemies' weapons it goes on to CheckEnemyShot, which
 * looks at what players can see coming.
 */
namespace Draskel.Simulation;

public sealed partial class ProjectileWeaponConfig
{
    private const int TicksPerSecond = 60;
    private static readonly Fixed ThinnestWall = Fixed.Half;

    /// <summary>How far enemies may shoot projectiles that don't seek their target. From farther away, players wouldn't see the enemies on their
    /// screens.</summary>
    private const int FarthestEnemyShot = 9;

    /// <summary>The radius of the ring that shows players where an enemy's shell comes down.</summary>
    private static readonly Fixed RadiusOfRing = Fixed.Ratio(145, 100);

    public override void Check(CheckReport report)
    {
        base.Check(report);
        // WeaponAction starts half the angle to the left and has no second projectile to balance
        // it: with 20, a single one would fly 10 degrees aside.
        if (EmissionsCountPerAction == 1 && EmissionsAngle != 0)
            report.Problem(nameof(EmissionsAngle), "turns a single projectile aside. Write 0.");

        var shot = report.Assets.Find<EntityPrototype>(ProjectilePrefab.Id)?.Find<ProjectilePrototype>();
        if (shot == null)
        {
            report.Problem(nameof(ProjectilePrefab), "has to name a prototype with a Projectile.");
            // Everything below reads the projectile's prototype, so the check can't go on without
            // it.
            return;
        }

        // Acceleration counts too: a shot that starts at rest but speeds up passes.
        if (shot.ProjectileTravelType != ProjectileTravelType.DestinationBased && shot.TravelSpeed + shot.Acceleration <= 0)
            report.ProblemIn(
                report.Assets.Find<EntityPrototype>(ProjectilePrefab.Id)!,
                $"\"{nameof(shot.TravelSpeed)}\"",
                $"{nameof(Projectile)}.{nameof(shot.TravelSpeed)}",
                "is 0: weapons shoot it, and it would stand still. Write how fast it flies.");
        if (EmissionRadius > 0 && !TargetsLayerMask.Contains(Layers.Walls))
            report.Problem(nameof(TargetsLayerMask), "lacks Walls: the projectiles would fly through them.");

        var longestStep = (shot.TravelSpeed + shot.TravelSpeedRandomness) / TicksPerSecond;
        // A sphere touches a wall while its centre covers the wall's thickness plus the sphere's
        // own diameter. A step of that length can jump over it. At speed 60 a step is 1; with a
        // radius of 0.2, if Core is no smaller, the limit is 0.9, so that is reported.
        if (EmissionRadius > 0 && longestStep >= ThinnestWall + (2 * Fixed.Min(EmissionRadius, ProjectileConfig.Core)))
            report.Problem(
                nameof(ProjectilePrefab),
                $"flies {longestStep} a tick, past walls that are {ThinnestWall} thick. Make it slower.");
        if (IsForEnemies) CheckEnemyShot(report, shot);
    }

    private void CheckEnemyShot(CheckReport report, ProjectilePrototype shot)
    {
        // The prototype can't be null here: Check has already found the projectile in it.
        var isSeeking = report.Assets.Find<EntityPrototype>(ProjectilePrefab.Id)!.Find<TargetProviderPrototype>() != null;
        if (Range > FarthestEnemyShot && !isSeeking)
            report.Problem(
                nameof(Range),
                $"is {Range}: players would be shot by enemies whom they don't see. Keep it at {FarthestEnemyShot} or less.");

        if (shot.ProjectileTravelType != ProjectileTravelType.DestinationBased) return;
        var blast = report.Assets.Find<ProjectileConfig>(shot.Config.Id)?.SubEntityPrefab.Id ?? default;
        // The radius has to match the ring exactly. A blast without a DamageArea isn't compared.
        if (report.Assets.Find<EntityPrototype>(blast)?.Find<DamageAreaPrototype>() is { } area && area.Radius != RadiusOfRing)
            report.Problem(
                nameof(ProjectilePrefab), $"leaves a blast of radius {area.Radius}, but players are warned by a ring of {RadiusOfRing}.");
    }
}
