namespace Draskel.Simulation;

public sealed partial class HealthSystem : ISignalOnHeal, IAdded<HealingOverTime>, IRemoved<HealingOverTime>
{
    public void OnHeal(Frame frame, HealingInfo heal)
    {
        if (!frame.Has<Health>(heal.Target)) return;
        ref var health = ref frame.Ref<Health>(heal.Target);
        var max = health.GetMaxHealth(frame, heal.Target);
        if (heal.Value < 0 || health.CurrentValue < 1 || health.CurrentValue >= max) return; // the downed need a mate, not a bandage

        health.CurrentValue += Math.Min(heal.Value, max - health.CurrentValue);
        frame.Events.Healed(heal);
        if (health.CurrentValue != max) return;
        frame.Signals.OnFullyHealed(heal.Target);
        frame.Events.FullyHealed(heal.Target);
    }

    public void OnAdded(Frame frame, EntityHandle entity, ref HealingOverTime healing)
    {
        if (healing.Prewarm) healing.ElapsedTimeSinceLastTick = healing.TickRate > 0 ? healing.Interval : 0;
    }

    public void OnRemoved(Frame frame, EntityHandle entity, ref HealingOverTime healing) =>
        frame.Events.HealingOverTimeEnded(healing, entity);

    private void HealOverTime(Frame frame, EntityHandle entity, ref Health health)
    {
        if (!frame.Has<HealingOverTime>(entity)) return;
        ref var healing = ref frame.Ref<HealingOverTime>(entity);
        if (!healing.IsPlaying) return;

        if (healing.ElapsedTimeSinceLastTick >= healing.Interval)
        {
            if (health.CurrentValue < health.GetMaxHealth(frame, entity))
                OnHeal(frame, new HealingInfo { Value = healing.ValuePerTick, Source = entity, Target = entity });

            // The component may be gone: a character that is fully healed can put its bandage away at once.
            if (!frame.Has<HealingOverTime>(entity)) return;
            healing.ElapsedTimeSinceLastTick = 0;
            frame.Events.HealingOverTimeProgressed(healing, entity);
        }

        if (frame.IsVerified && healing.TotalElapsedTime > healing.Duration)
        {
            frame.Remove<HealingOverTime>(entity);
            return;
        }

        healing.ElapsedTimeSinceLastTick += frame.DeltaTime;
        healing.TotalElapsedTime += frame.DeltaTime;
    }
}
