namespace Draskel.Simulation;

/// <summary>Hurts, heals, kills and revives. Other systems raise a signal to hurt or heal an entity.</summary>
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

        // These two calls come last, because they may kill the entity.
        HurtOverTime(frame, entity, ref health);
        EndInTime(frame, entity);
    }

    /// <summary>Kills things that stand only for a limited time, once that is over.</summary>
    private static void EndInTime(Frame frame, EntityHandle entity)
    {
        if (!frame.TryGet(entity, out Timer timer) || !timer.HasExpired(frame)) return;
        if (frame.IsDead(entity) || !frame.Has<Health>(entity)) return;
        Kill(frame, entity, EntityHandle.None);
    }
}
