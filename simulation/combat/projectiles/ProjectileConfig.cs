namespace Draskel.Simulation;

/// <summary>What a kind of projectile does besides flying: whom it hits, and what it leaves behind.</summary>
[AssetFolder("projectiles"), ByName]
public sealed partial class ProjectileConfig : Asset, IChecked
{
    /// <summary>When the projectile spawns <c>SubEntityPrefab</c>. With <c>OnSpawn</c> it spawns <c>OnSpawnSubEntityPrefab</c> instead.</summary>
    [Flags]
    public enum SubEntityMoments
    {
        None = 0,
        OnHit = 1,
        OnDestroy = 2,
        OnDestroyWithTime = 4,
        OnDestroyWithDistance = 8,
        OnDestroyWithTargetDeath = 16,
        OnKill = 32,
        OnSpawn = 64,
    }

    public SubEntityMoments SubEntitySpawnType { get; init; }
    public AssetRefEntityPrototype SubEntityPrefab { get; init; }

    /// <summary>Spawned with <c>OnSpawn</c>, at an offset from the projectile: right, up, forward.</summary>
    public AssetRefEntityPrototype OnSpawnSubEntityPrefab { get; init; }
    public FixedVector3 OnSpawnSubEntitySpawnOffset { get; init; }

    public void Check(CheckReport report)
    {
        CheckPart(report, nameof(SubEntityPrefab), SubEntityPrefab);
        CheckPart(report, nameof(OnSpawnSubEntityPrefab), OnSpawnSubEntityPrefab);
    }

    private static void CheckPart(CheckReport report, string field, AssetRefEntityPrototype part)
    {
        var shot = report.Assets.Find<EntityPrototype>(part.Id)?.Find<ProjectilePrototype>();
        if (shot is { ProjectileTravelType: ProjectileTravelType.DestinationBased })
            report.Problem(
                field, "flies to a destination, which nobody gives to what comes from a projectile. Use one that is DirectionBased.");
    }

    private bool Spawns(SubEntityMoments when) => (SubEntitySpawnType & when) != 0 && !SubEntityPrefab.Id.IsNone;
}
