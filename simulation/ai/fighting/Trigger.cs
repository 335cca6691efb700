/*
 * Decides whether an agent wants to fire by writing the IsTryingToUseWeapon flag of its component;
 * no shot is fired here. StartTryingToUseWeapon raises the flag, TryToUseWeapon then sets it anew
 * from the angle to the target, and StopTryingToUseWeapon clears it. For bots, TryToUseWeapon
 * leaves the flag alone until AimingTimer reaches Delay.
 */
namespace Draskel.Simulation;

public sealed class StartTryingToUseWeapon : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Enemy>(entity) && !frame.Has<PlayerCharacter>(entity)) return;
        ref var isTrying = ref frame.Has<Enemy>(entity)
            ? ref frame.Ref<Enemy>(entity).IsTryingToUseWeapon
            : ref frame.Ref<PlayerCharacter>(entity).IsTryingToUseWeapon;
        // Without this, a repeated run would set FireTimer back to 0 each time, for weapons that
        // reset it on start.
        if (isTrying) return;
        isTrying = true;

        if (!frame.TryGetWeapon(entity, out var config) || !config.ResetFireTimerOnStartUsing) return;
        ref var weapon = ref frame.WeaponOf(entity);
        weapon.AnticipationTimer = weapon.FireTimer = 0;
    }
}

/// <summary>Pulls the trigger while the target is ahead. Bots aim for a while first.</summary>
public sealed class TryToUseWeapon : LeafAction
{
    /// <summary><c>AngleThreshold</c>: degrees. <c>Delay</c>: how many seconds bots aim first.</summary>
    [Allowed(0, 180)] public Param<Fixed> AngleThreshold, Delay;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        // Stays false for an entity without Transform3D or TargetProvider, which then lowers the
        // flag.
        var isAimed = false;
        if (frame.Has<Transform3D>(entity) && frame.Has<TargetProvider>(entity))
        {
            if (!frame.TryGetTarget(entity, out var own, out var target)) return;
            // The angle has no sign, so a threshold of 30 allows 30 degrees to either side.
            isAimed = FixedVector3.Angle(frame.Ref<Transform3D>(entity).Forward, target - own) <= AngleThreshold.Resolve(context);
        }

        if (frame.Has<Enemy>(entity)) frame.Ref<Enemy>(entity).IsTryingToUseWeapon = isAimed;
        else if (frame.Has<Drone>(entity)) frame.Ref<Drone>(entity).IsTryingToUseWeapon = isAimed;
        else if (frame.Has<PlayerCharacter>(entity)) Aim(frame, ref frame.Ref<PlayerCharacter>(entity), isAimed, Delay.Resolve(context));
    }

    /// <summary>
    /// The timer runs whether the target is ahead or not. With a delay of 1 and a DeltaTime of
    /// 0.25, the fourth run is the first to write the flag.
    /// </summary>
    private static void Aim(Frame frame, ref PlayerCharacter bot, bool isAimed, Fixed delay)
    {
        bot.IsAiming = true;
        bot.PostAimingTimer = 0;
        bot.AimingTimer += frame.DeltaTime;
        if (bot.AimingTimer >= delay) bot.IsTryingToUseWeapon = isAimed;
    }
}

public sealed class StopTryingToUseWeapon : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.Has<Enemy>(entity))
        {
            frame.Ref<Enemy>(entity).IsTryingToUseWeapon = false;
        }
        else if (frame.Has<PlayerCharacter>(entity))
        {
            ref var bot = ref frame.Ref<PlayerCharacter>(entity);
            bot.IsTryingToUseWeapon = false;
            bot.IsAiming = false;
            // Makes the next aim last the whole Delay again.
            bot.AimingTimer = 0;
        }
    }
}

/// <summary>Starts to reload the weapon. A reload that is under way restarts.</summary>
public sealed class TryToReloadWeapon : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (frame.TryGetWeapon(entity, out var config)) config.StartReloading(frame, ref frame.WeaponOf(entity));
    }
}
