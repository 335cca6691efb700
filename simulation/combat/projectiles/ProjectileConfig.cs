namespace Draskel.Simulation;

/// <summary>What a kind of projectile does besides flying: whom it hits, and what it leaves behind.</summary>
[AssetFolder("projectiles"), ByName]
public sealed partial class ProjectileConfig : Asset, IChecked
{
    /// <summary>When the projectile spawns <c>SubEntityPrefab</c>. With <c>ON_SPAWN</c> it spawns <c>OnSpawnSubEntityPrefab</c> instead.</summary>
    [Flags]
    public enum SubEntitySpawnType
    {
        NONE = 0,
        ON_HIT = 1,
        ON_DESTROY = 2,
        ON_DESTROY_WITH_TIME = 4,
        ON_DESTROY_WITH_DISTANCE = 8,
        ON_DESTROY_WITH_TARGET_DEATH = 16,
        ON_KILL = 32,
        ON_SPAWN = 64,
    }

    public SubEntitySpawnType subEntitySpawnType { get; init; }
    public AssetRefEntityPrototype SubEntityPrefab { get; init; }

    /// <summary>Spawned with <c>ON_SPAWN</c>, at an offset from the projectile: right, up, forward.</summary>
    public AssetRefEntityPrototype OnSpawnSubEntityPrefab { get; init; }
    public FixedVector3 OnSpawnSubEntitySpawnOffset { get; init; }

    public void Check(CheckReport report)
    {
        CheckPart(report, nameof(SubEntityPrefab), SubEntityPrefab);
        CheckPart(report, nameof(OnSpawnSubEntityPrefab), OnSpawnSubEntityPrefab);
    }

    private static void CheckPart(CheckReport report, string field, AssetRefEntityPrototype part)
    {
        var shot = report.Assets.Find<EntityPrototype>(part.Id)?.Find<Projectile_Prototype>();
        if (shot is { ProjectileTravelType: ProjectileTravelType.DESTINATION_BASED })
            report.Problem(
                field, "flies to a destination, which nobody gives to what comes from a projectile. Use one that is DIRECTION_BASED.");
    }

    private bool Spawns(SubEntitySpawnType when) => (subEntitySpawnType & when) != 0 && !SubEntityPrefab.Id.IsNone;
}
