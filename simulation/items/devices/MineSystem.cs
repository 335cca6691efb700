/*
 * Runs each mine on timers in Update: one arms it after it is added, another leads from a step on
 * the armed mine to the blast. OnTriggerEnter3D only starts the second, so the explosion itself
 * comes from Update. The owner stored by OnClaimed counts when the mine decides whom to spare, and
 * the mine goes when that owner leaves.
 */
namespace Draskel.Simulation;

/// <summary>Arms mines, and lets them explode when an opponent steps on them.</summary>
public sealed class MineSystem : EntitySystem<Mine, Transform3D>, IAdded<Mine>, ISignalOnTriggerEnter3D, ISignalOnClaimed
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Mine mine) => mine.StartDeploying(frame, entity);

    public void OnClaimed(Frame frame, EntityHandle thing, EntityHandle owner)
    {
        if (frame.Has<Mine>(thing)) frame.Ref<Mine>(thing).Emitter = owner;
    }

    public override void Update(Frame frame, EntityHandle entity, ref Mine mine, ref Transform3D transform)
    {
        // A mine is removed when its owner has left the raid.
        if (frame.HasLeft(mine.Emitter))
        {
            frame.Destroy(entity);
            // A destroyed mine must not go on to count down or explode below.
            return;
        }

        if (mine.HasStartedDeploying) mine.DeploymentElapsedTime += frame.DeltaTime;
        if (!mine.IsDeployed && mine.DeploymentElapsedTime >= mine.DeploymentDuration) mine.Deploy(frame, entity);

        if (mine.HasStartedExploding) mine.ExplosionBuildUpTimer += frame.DeltaTime;
        // HasStartedExploding stays set and the timer runs on, so it is HasExploded that keeps the
        // blast from repeating.
        if (!mine.HasExploded && mine.ExplosionBuildUpTimer >= mine.ExplosionBuildUpDuration)
        {
            mine.Explode(frame, entity, transform.Position);
            frame.Events.BarrelExploded(entity, transform.Position);
        }

        // With a delay of 0 the wreck stays. Otherwise the count begins in the tick of the blast:
        // at 0.5 seconds a tick, a delay of 1 ends in the very next tick.
        if (!mine.HasExploded || mine.PostExplosionDelay <= 0) return;
        mine.PostExplosionElapsedTime += frame.DeltaTime;
        if (mine.PostExplosionElapsedTime >= mine.PostExplosionDelay) frame.Destroy(entity);
    }

    public void OnTriggerEnter3D(Frame frame, TriggerContact contact)
    {
        if (!frame.Has<Mine>(contact.Entity) || !frame.TryGet(contact.Entity, out Transform3D transform)) return;
        ref var mine = ref frame.Ref<Mine>(contact.Entity);
        if (!mine.IsDeployed || mine.HasStartedExploding) return;

        // Set even if the mine then sleeps on or spares the character.
        mine.Triggerer = contact.Other;
        if (mine.SleepRadius > 0 && !IsAnybodyNear(frame, transform.Position, mine.SleepRadius)) return;
        if (!frame.Spares(mine.Emitter, contact.Other)) mine.StartExploding(frame, contact.Entity);
    }

    /// <summary>Whether a player is near the mine. Far from all players enemies may walk over it.</summary>
    private static bool IsAnybodyNear(Frame frame, FixedVector3 position, Fixed radius)
    {
        foreach (var entity in frame.Each<PlayerLink, Transform3D>())
        {
            // A PlayerLink without a player behind it doesn't wake the mine.
            if (!frame.TryGetPlayer(entity, out _)) continue;
            if (FixedVector3.Distance(frame.Ref<Transform3D>(entity).Position, position) <= radius) return true;
        }

        return false;
    }
}
