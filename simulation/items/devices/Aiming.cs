namespace Draskel.Simulation;

/// <summary>How the guns of drones and turrets turn and decide to fire.</summary>
internal static class Aiming
{
    /// <summary>The direction in which a gun should aim: at its target, or without one in the direction <c>idle</c>.</summary>
    public static FixedVector3 Wish(Frame frame, in Transform3D transform, in TargetProvider provider, FixedVector3 idle) =>
        frame.TryGet(provider.TargetEntity, out Transform3D target) ? (target.Position - transform.Position).Normalized : idle;

    /// <summary>Turns the aim at a steady speed, until it is exactly <c>wish</c>.</summary>
    public static void Turn(Frame frame, ref FixedVector3 aim, FixedVector3 wish, Fixed degreesPerSecond)
    {
        var angle = FixedVector3.SignedAngle(aim, wish, FixedVector3.Up);
        if (angle != 0) aim = FixedVector3.SlerpUnclamped(aim, wish, Fixed.Clamp01(degreesPerSecond * frame.DeltaTime / Fixed.Abs(angle)));
    }

    /// <summary>Whether to fire. A target outside of the field of view is let go.</summary>
    public static bool ShouldFire(Frame frame, in Transform3D transform, ref TargetProvider provider, FixedVector3 aim, Fixed threshold)
    {
        if (!frame.TryGet(provider.TargetEntity, out Transform3D target)) return false;
        var direction = (target.Position - transform.Position).Normalized;
        if (Fixed.Abs(FixedVector3.SignedAngle(transform.Forward, direction, FixedVector3.Up)) <= provider.ToleranceAngle)
            return Fixed.Abs(FixedVector3.SignedAngle(aim, direction, FixedVector3.Up)) <= threshold;

        provider.TargetEntity = EntityHandle.None;
        return false;
    }

    /// <summary>Lets dogs, drones and turrets aim at the attacker that has hit them. During a truce, those that fight for a team don't aim at players or
    /// bots.</summary>
    public static void TurnOnAttacker<T>(Frame frame, DamageInfo damage) where T : unmanaged, IComponent<T>
    {
        var machine = damage.Target;
        var attacker = damage.Source;
        if (!frame.Has<T>(machine) || !frame.Has<TargetProvider>(machine) || attacker.IsNone) return;
        if (!(frame.Has<PlayerCharacter>(attacker) && frame.IsBoundByTruce(machine)))
            frame.Ref<TargetProvider>(machine).TargetEntity = attacker;
    }
}
