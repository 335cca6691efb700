namespace Draskel.Simulation;

/// The only one who changes health. Whoever wants to hurt or to heal raises a signal.
public sealed partial class HealthSystem : EntitySystem<Health>, IAdded<Health>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Health health)
    {
        health.CurrentValue = health.GetMaxHealth(frame, entity);
        health.IsDead = false;
    }

    public override void BeforeEntities(Frame frame) => TakeReviveCommands(frame);

    public override void Update(Frame frame, EntityHandle entity, ref Health health)
    {
        CountVulnerabilityDown(frame, entity, ref health);
        Revive(frame, entity, ref health);
        HealOverTime(frame, entity, ref health);

        // Last, because they may kill.
        HurtOverTime(frame, entity, ref health);
        EndInTime(frame, entity);
    }

    /// What was set up for a while only.
    private static void EndInTime(Frame frame, EntityHandle entity)
    {
        if (!frame.TryGet(entity, out Timer timer) || !timer.HasExpired(frame) || frame.IsDead(entity) || !frame.Has<Health>(entity)) return;
        Kill(frame, entity, EntityHandle.None);
    }
}
