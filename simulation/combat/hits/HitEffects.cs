namespace Draskel.Simulation;

/// <summary>What shots and areas do to a target besides the damage.</summary>
public static class HitEffects
{
    /// <summary>Makes the target slower or faster. The same cause works only once at a time, so a fire doesn't slow the target again in every tick.</summary>
    public static void ChangePace(Frame frame, EntityHandle source, EntityHandle target, QString64 cause, Fixed percent, Fixed duration)
    {
        if (percent == 0 || !frame.Has<SpeedModifier>(target)) return;
        foreach (ref var modifier in frame.Heap.List(frame.Ref<SpeedModifier>(target).Modifiers))
        {
            if (modifier.Source == source && modifier.Id == cause) return;
        }

        frame.Signals.OnSpeedModifierApplied(new SpeedModifierInfo
        {
            StartFrame = frame.Clock, Source = source, Target = target, Duration = duration, PercentValueModifier = percent, Id = cause,
        });
    }

    public static void KnockBack(Frame frame, EntityHandle source, EntityHandle target, FixedVector3 direction, Fixed force)
    {
        if (force <= 0 || !frame.Has<KnockBack>(target) || frame.Ref<KnockBack>(target).IsActive) return;
        frame.Signals.OnKnockedBack(new KnockBackInfo { Source = source, Target = target, Direction = direction.Normalized * force });
    }

    public static void KnockDown(
        Frame frame, EntityHandle source, EntityHandle target, FixedVector3 direction, Fixed force, Fixed upwardFactor)
    {
        if (force <= 0 || !frame.Has<KnockDown>(target) || frame.Ref<KnockDown>(target).IsActive) return;
        frame.Signals.OnKnockedDown(new KnockDownInfo
        {
            Source = source, Target = target, Direction = direction.Normalized * force, UpwardFactor = upwardFactor,
        });
    }

    /// <summary>Whether a hit is critical. <c>chances</c>: percent. A random number is drawn even if they are 0.</summary>
    public static bool IsCritical(Frame frame, Fixed chances) => frame.RNG.Next((Fixed)0, 100) < chances;
}
