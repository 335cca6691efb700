/*
 * Slides an entity with KnockBack from InitialPosition to TargetPosition, holds it for a recovery
 * time and then frees it. OnKnockedBack fills and activates the component, and Update carries it
 * through two phases that IsRecovering tells apart. The controller's IsKnockedBack is set at the
 * start and cleared only after the recovery, so it spans both phases.
 */
namespace Draskel.Simulation;

/// <summary>Slides pushed entities to where their push ends.</summary>
public sealed class KnockBackSystem : EntitySystem<KnockBack, Transform3D>, ISignalOnKnockedBack, IAdded<KnockBack>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref KnockBack push) => push.Init();

    public override void Update(Frame frame, EntityHandle entity, ref KnockBack push, ref Transform3D transform)
    {
        if (!push.IsActive) return;
        if (!push.IsRecovering)
        {
            // The guard keeps a push without duration from dividing by zero. With Duration 1 and a
            // DeltaTime of 0.25, t is 0, 0.25, 0.5, 0.75 and 1 in five ticks, and the recovery
            // starts in the sixth.
            var t = push.Duration == 0 ? 0 : push.KnockBackTimer / push.Duration;
            transform.Position = FixedVector3.Lerp(push.InitialPosition, push.TargetPosition, t);
            push.IsRecovering = push.KnockBackTimer >= push.Duration;
            push.KnockBackTimer += frame.DeltaTime;
            return;
        }

        if (push.RecoveryTimer >= push.RecoveryDuration)
        {
            push.Init();
            push.Direction = default;
            if (frame.Has<CustomCharacterController3D>(entity)) frame.Ref<CustomCharacterController3D>(entity).IsKnockedBack = false;
            frame.Events.RecoveredFromKnockBack(entity);
        }

        push.RecoveryTimer += frame.DeltaTime;
    }

    /// <summary>Begins a push. If the target is already being pushed, the new push begins where it is now.</summary>
    public void OnKnockedBack(Frame frame, KnockBackInfo knockBackInfo)
    {
        var target = knockBackInfo.Target;
        if (!frame.Has<KnockBack>(target) || !frame.Has<Transform3D>(target) || frame.IsUnshakable(target)) return;

        ref var push = ref frame.Ref<KnockBack>(target);
        push.Direction = knockBackInfo.Direction.XOZ;
        push.InitialPosition = frame.Ref<Transform3D>(target).Position;
        // Begin turns the target but doesn't move it, so InitialPosition still holds.
        push.TargetPosition = Push.Begin(frame, target, push.Direction, push.Obstacles);
        push.Activate();
        if (frame.Has<CustomCharacterController3D>(target)) frame.Ref<CustomCharacterController3D>(target).IsKnockedBack = true;
        frame.Events.KnockedBack(knockBackInfo);
    }
}

public partial struct KnockBack
{
    public void Init()
    {
        KnockBackTimer = 0;
        RecoveryTimer = 0;
        IsActive = false;
        IsRecovering = false;
    }

    public void Activate()
    {
        // Both timers restart, so a push that interrupts another one slides from t = 0.
        Init();
        IsActive = true;
    }
}
