/*
 * Throws an entity with KnockDown along an arc to the point that Push.Begin finds. OnKnockedDown
 * sets up and activates the component; Update first flies the arc and then waits out
 * RecoveryDuration. IsActive stays true through both phases, so IsShaken holds for the victim
 * until it has recovered.
 */
namespace Draskel.Simulation;

/// <summary>Throws its victims in an arc and keeps them down for a while.</summary>
public sealed class KnockDownSystem : EntitySystem<KnockDown, Transform3D>, ISignalOnKnockedDown, IAdded<KnockDown>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref KnockDown fall) => fall.Init();

    public override void Update(Frame frame, EntityHandle entity, ref KnockDown fall, ref Transform3D transform)
    {
        if (!fall.IsActive) return;
        if (!fall.IsRecovering)
        {
            var t = fall.Duration == 0 ? 0 : fall.KnockDownTimer / fall.Duration;
            transform.Position = FixedVector3.Lerp(fall.InitialPosition, fall.TargetPosition, t);
            // A parabola on top of the straight way, 0 at both ends and UpwardFactor high in the
            // middle. With UpwardFactor 2 it adds 1.5 at t = 0.25, 2 at t = 0.5 and 0 at t = 1.
            transform.Position.Y += 4 * fall.UpwardFactor * t * (1 - t);
            // Compared before the timer advances, so the tick in which the timer has reached
            // Duration still moves the victim.
            fall.IsRecovering = fall.KnockDownTimer >= fall.Duration;
            fall.KnockDownTimer += frame.DeltaTime;
            return;
        }

        if (fall.RecoveryTimer >= fall.RecoveryDuration)
        {
            fall.Init();
            fall.Direction = default;
            if (frame.Has<CustomCharacterController3D>(entity)) frame.Ref<CustomCharacterController3D>(entity).IsKnockedDown = false;
            frame.Events.RecoveredFromKnockDown(entity);
        }

        fall.RecoveryTimer += frame.DeltaTime;
    }

    /// <summary>
    /// Ignores targets that dash, execute or lack one of the two components. A victim that is hit
    /// in the air starts a new arc from its present height, while the end is again sought on the
    /// ground.
    /// </summary>
    public void OnKnockedDown(Frame frame, KnockDownInfo knockDownInfo)
    {
        var target = knockDownInfo.Target;
        if (!frame.Has<KnockDown>(target) || !frame.Has<Transform3D>(target) || frame.IsUnshakable(target)) return;

        ref var fall = ref frame.Ref<KnockDown>(target);
        fall.Direction = knockDownInfo.Direction.XOZ;
        fall.UpwardFactor = knockDownInfo.UpwardFactor;
        fall.InitialPosition = frame.Ref<Transform3D>(target).Position;
        fall.TargetPosition = Push.Begin(frame, target, fall.Direction, fall.Obstacles);
        fall.Activate();
        if (frame.Has<CustomCharacterController3D>(target)) frame.Ref<CustomCharacterController3D>(target).IsKnockedDown = true;

        // The velocity must be reset here: while the character lies on the ground, its movement isn't computed, and nothing else would stop it.
        if (frame.Has<CharacterController3D>(target)) frame.Ref<CharacterController3D>(target).Velocity = default;
        frame.Events.KnockedDown(knockDownInfo);
    }
}

public partial struct KnockDown
{
    public void Init()
    {
        KnockDownTimer = 0;
        RecoveryTimer = 0;
        IsActive = false;
        IsRecovering = false;
    }

    public void Activate()
    {
        Init();
        IsActive = true;
    }
}
