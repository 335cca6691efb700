/*
 * Moves a mine from deploying to exploded and raises the events of each step. MineSystem keeps the
 * timers and decides when each method is called.
 */
namespace Draskel.Simulation;

public partial struct Mine
{
    public void StartDeploying(Frame frame, EntityHandle entity)
    {
        HasStartedDeploying = true;
        frame.Events.MineStartedDeploying(entity, this);
    }

    public void Deploy(Frame frame, EntityHandle entity)
    {
        // With the flag cleared, MineSystem stops counting the deployment time.
        HasStartedDeploying = false;
        IsDeployed = true;
        frame.Events.MineDeployed(entity);
    }

    public void StartExploding(Frame frame, EntityHandle entity)
    {
        HasStartedExploding = true;
        frame.Events.MineStartedExploding(entity, this);
    }

    public void Explode(Frame frame, EntityHandle entity, FixedVector3 position)
    {
        HasExploded = true;
        if (!DamageArea.Id.IsNone)
        {
            // A mine without an owner spawns the blast in its own name.
            frame.SpawnFor(Emitter.IsNone ? entity : Emitter, DamageArea.Id, position, FixedQuaternion.Identity);
            frame.Events.MineExploded(entity, position);
        }

        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = false;
    }
}
