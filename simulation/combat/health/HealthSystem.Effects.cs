namespace Draskel.Simulation;

// Runs the effects that last for a while after a hit: fire, electricity and poison, which hurt over time, and vulnerability.
public sealed partial class HealthSystem :
    ISignalOnDamageOverTime, ISignalOnVulnerabilityApplied, IAdded<DamageOverTime>, IRemoved<DamageOverTime>
{
    private const int MostPoisons = 5;

    public void OnAdded(Frame frame, EntityHandle entity, ref DamageOverTime effects) =>
        effects.PoisonDots = frame.Heap.Allocate<DamageOverTimeInfo>();

    public void OnRemoved(Frame frame, EntityHandle entity, ref DamageOverTime effects) => frame.Heap.Free(ref effects.PoisonDots);

    public void OnDamageOverTime(Frame frame, DamageOverTimeInfo effect)
    {
        var target = effect.Target;
        if (!frame.Has<Health>(target) || frame.Ref<Health>(target).IsDead) return;
        if (!frame.Has<DamageOverTime>(target) || frame.IsAboard(target)) return;

        ref var effects = ref frame.Ref<DamageOverTime>(target);
        switch (effect.Element)
        {
            case Element.Fire: Restart(ref effects.FireDot); break;
            case Element.Electricity: Restart(ref effects.ElectricityDot); break;
            case Element.Poison:
                var poisons = frame.Heap.List(effects.PoisonDots);
                if (poisons.Count == 0) frame.Events.DamageOverTimeStarted(Element.Poison, target);
                if (poisons.Count >= MostPoisons) poisons.RemoveAt(0);
                poisons.Add(effect);
                break;
        }

        void Restart(ref DamageOverTimeInfo present)
        {
            if (!IsRunning(present)) frame.Events.DamageOverTimeStarted(effect.Element, target);
            present = effect;
        }
    }

    public void OnVulnerabilityApplied(Frame frame, EntityHandle target, Fixed duration)
    {
        if (!frame.Has<Health>(target)) return;
        ref var health = ref frame.Ref<Health>(target);
        if (health.VulnerabilityDuration == 0) frame.Events.VulnerabilityApplied(target, duration);
        health.VulnerabilityDuration += duration;
    }

    private static void CountVulnerabilityDown(Frame frame, EntityHandle entity, ref Health health)
    {
        if (health.VulnerabilityDuration <= 0) return;
        health.VulnerabilityDuration -= frame.DeltaTime;
        if (health.VulnerabilityDuration > 0) return;

        health.VulnerabilityDuration = 0;
        frame.Events.VulnerabilityEnded(entity);
    }

    /// <summary>Hurts the entity once a second, by all its effects in the same tick.</summary>
    private void HurtOverTime(Frame frame, EntityHandle entity, ref Health health)
    {
        if (!frame.Has<DamageOverTime>(entity)) return;
        ref var effects = ref frame.Ref<DamageOverTime>(entity);
        if (effects.ElapsedTimeSinceLastTick >= 1)
        {
            Burn(frame, entity, health, ref effects.FireDot);
            Burn(frame, entity, health, ref effects.ElectricityDot);
            Poison(frame, entity, health, ref effects);
            effects.ElapsedTimeSinceLastTick = 0;
        }

        effects.ElapsedTimeSinceLastTick += frame.DeltaTime;
    }

    private void Burn(Frame frame, EntityHandle entity, in Health health, ref DamageOverTimeInfo effect)
    {
        if (!IsRunning(effect)) return;
        if (health.CurrentValue >= 1) OnDamage(frame, HitOf(effect, effect.ValuePerSecond));

        // The effect may be over: a hit that brings the character down puts out the fire.
        if (!IsRunning(effect) || frame.SecondsSince(effect.StartFrame) < effect.Duration) return;
        frame.Events.DamageOverTimeEnded(effect.Element, entity);
        effect = default;
    }

    /// <summary>Hurts the entity with the damage of all its poisons in one hit. The source of the oldest poison counts as the attacker.</summary>
    private void Poison(Frame frame, EntityHandle entity, in Health health, ref DamageOverTime effects)
    {
        var poisons = frame.Heap.List(effects.PoisonDots);
        if (poisons.Count == 0 || health.CurrentValue < 1) return;

        var damage = 0;
        foreach (ref var poison in poisons) damage += poison.ValuePerSecond;
        OnDamage(frame, HitOf(poisons[0], damage));
        if (poisons.Count == 0) return;

        for (var i = poisons.Count - 1; i >= 0; i--)
        {
            if (frame.SecondsSince(poisons[i].StartFrame) > poisons[i].Duration) poisons.RemoveAt(i);
        }

        if (poisons.Count == 0) frame.Events.DamageOverTimeEnded(Element.Poison, entity);
    }

    internal static void EndEffects(Frame frame, EntityHandle entity)
    {
        if (!frame.Has<DamageOverTime>(entity)) return;
        ref var effects = ref frame.Ref<DamageOverTime>(entity);
        effects.FireDot = default;
        frame.Events.DamageOverTimeEnded(Element.Fire, entity);
        effects.ElectricityDot = default;
        frame.Events.DamageOverTimeEnded(Element.Electricity, entity);
        EndPoison(frame, entity, ref effects);
    }

    private static void EndPoison(Frame frame, EntityHandle entity, ref DamageOverTime effects)
    {
        frame.Heap.List(effects.PoisonDots).Clear();
        frame.Events.DamageOverTimeEnded(Element.Poison, entity);
    }

    private static bool IsRunning(in DamageOverTimeInfo effect) => effect.Element != Element.Neutral;

    private static DamageInfo HitOf(in DamageOverTimeInfo effect, int damage) => new()
    {
        Element = effect.Element, ElementColor = effect.ElementColor, Value = damage, IsSecondary = true,
        Source = effect.Source, Target = effect.Target, LifeStealPercentage = effect.LifeStealPercentage,
    };
}
