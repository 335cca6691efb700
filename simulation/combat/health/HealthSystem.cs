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

        // Last, because it may kill.
        HurtOverTime(frame, entity, ref health);
    }
}
