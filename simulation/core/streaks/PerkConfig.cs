/*
 * Defines the perks that a player can choose: orbs, a dog or a drone. PerkSystem adds a chosen
 * perk's id to the player's list and then, if ActivateOnCollect is true, calls Activate, which
 * spawns the perk's entities and ties them to the owner. Check reports unfit asset data: the base
 * class compares the tiers of all perks, and each subclass then tests its own prefab.
 */
namespace Draskel.Simulation;

/// <summary>Something that a player may choose as a reward.</summary>
public abstract class PerkConfig : Asset, IChecked
{
    public TierPerk Tier { get; init; }

    /// <summary>True: it works as soon as it is chosen.</summary>
    public bool ActivateOnCollect { get; init; } = true;

    public virtual void Check(CheckReport report)
    {
        // The count includes this perk itself, so a tier passes from two perks on. They may be of
        // different subclasses.
        if (report.Assets.All.OfType<PerkConfig>().Count(other => other.Tier == Tier) < 2)
            report.Problem(nameof(Tier), $"is {Tier}, which no other perk has, and players choose between two. Add another one.");
    }

    /// <summary>
    /// A prototype that isn't found is reported like one that lacks the component. The message
    /// drops the suffix, so ProjectilePrototype appears as Projectile.
    /// </summary>
    protected static void CheckPrefab<T>(CheckReport report, string field, AssetRefEntityPrototype prefab) where T : ComponentPrototype
    {
        if (report.Assets.Find<EntityPrototype>(prefab.Id)?.Find<T>() == null)
            report.Problem(field, $"has to name a prototype with a {typeof(T).Name.Replace("Prototype", "")}.");
    }

    public abstract void Activate(Frame frame, EntityHandle owner);

    /// <summary>Creates a companion beside its owner. <c>team</c>: the owner's team. The caller has to store it in the companion, which would otherwise take
    /// its own squad for enemies.</summary>
    protected static EntityHandle SpawnBeside(Frame frame, EntityHandle owner, AssetRefEntityPrototype prototype, out int team)
    {
        // An owner without a PlayerLink gives team 0. One without a Transform3D gets no companion
        // but None, so callers test for their component before they write to it.
        team = frame.TryGet(owner, out PlayerLink link) ? link.TeamId : 0;
        return frame.TryGet(owner, out Transform3D transform) ? frame.SpawnAt(prototype.Id, transform.Position, 0) : EntityHandle.None;
    }
}

/// <summary>Orbs that circle their owner and hit enemies that come near.</summary>
[AssetFolder("perks/orbs")]
public sealed class PerkOrbConfig : PerkConfig
{
    private static readonly Fixed Distance = Fixed.Ratio(5, 4);

    public required AssetRefEntityPrototype OrbPrefab { get; init; }
    [Allowed(1, 100)] public int OrbCount { get; init; }

    public override void Check(CheckReport report)
    {
        base.Check(report);
        CheckPrefab<ProjectilePrototype>(report, nameof(OrbPrefab), OrbPrefab);
    }

    public override void Activate(Frame frame, EntityHandle owner)
    {
        // Keeps a count of zero from reaching the division below.
        if (OrbCount <= 0) return;

        // The step is in whole degrees. Four orbs stand at 0, 90, 180 and 270, so at a distance of
        // 1.25 the second one has the offset (1.25, 0, 0).
        var step = 360 / OrbCount;
        for (var i = 0; i < OrbCount; i++)
        {
            var angle = i * step * FixedMath.DegreesToRadians;
            var offset = new FixedVector3(Distance * FixedMath.Sin(angle), 0, Distance * FixedMath.Cos(angle));
            var orb = frame.SpawnAt(OrbPrefab.Id, offset + FixedVector3.Up, 0);
            if (frame.Has<Projectile>(orb)) frame.Ref<Projectile>(orb).Emitter = owner;
            if (!frame.Has<EntityMotionReplicator>(orb)) continue;

            ref var motion = ref frame.Ref<EntityMotionReplicator>(orb);
            motion.LinkedEntity = owner;
            motion.Offset = offset;
            motion.RelativeRotation = new FixedVector3(0, i * step, 0);
        }
    }
}

[AssetFolder("perks/dogs")]
public sealed class PerkDogConfig : PerkConfig
{
    public required AssetRefEntityPrototype DogPrefab { get; init; }

    public override void Check(CheckReport report)
    {
        base.Check(report);
        CheckPrefab<DogPrototype>(report, nameof(DogPrefab), DogPrefab);
    }

    public override void Activate(Frame frame, EntityHandle owner)
    {
        var dog = SpawnBeside(frame, owner, DogPrefab, out var team);
        if (!frame.Has<Dog>(dog)) return;
        frame.Ref<Dog>(dog).Owner = owner;
        frame.Ref<Dog>(dog).TeamId = team;
    }
}

[AssetFolder("perks/drones")]
public sealed class PerkDroneConfig : PerkConfig
{
    public required AssetRefEntityPrototype DronePrefab { get; init; }

    public override void Check(CheckReport report)
    {
        base.Check(report);
        CheckPrefab<DronePrototype>(report, nameof(DronePrefab), DronePrefab);
    }

    public override void Activate(Frame frame, EntityHandle owner)
    {
        var drone = SpawnBeside(frame, owner, DronePrefab, out var team);
        if (!frame.Has<Drone>(drone)) return;
        frame.Ref<Drone>(drone).Owner = owner;
        // Allegiance reads this TeamId to find the drone's side, which is how attacks between it
        // and the owner's team are spared.
        frame.Ref<Drone>(drone).TeamId = team;
    }
}
