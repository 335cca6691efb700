/*
 * Counts down the stun of an entity and frees it when the time is over. OnStunned starts or
 * replaces a stun, Update runs it down, and the controller's IsStunned is switched together with
 * IsActive at both ends.
 */
namespace Draskel.Simulation;

public sealed class StunSystem : EntitySystem<Stun>, ISignalOnStunned, IAdded<Stun>
{
    public void OnAdded(Frame frame, EntityHandle entity, ref Stun stun) => stun.Init();

    public override void Update(Frame frame, EntityHandle entity, ref Stun stun)
    {
        if (!stun.IsActive) return;
        // The stun ends in the tick after the timer has reached 0: with 0.5 left and a DeltaTime
        // of 0.25, two ticks count and the third frees the entity.
        if (stun.StunTimer > 0)
        {
            stun.UpdateStunTimer(frame);
            return;
        }

        stun.IsActive = false;
        if (frame.Has<CustomCharacterController3D>(entity)) frame.Ref<CustomCharacterController3D>(entity).IsStunned = false;
        frame.Events.RecoveredFromStun(entity);
    }

    /// <summary>A new stun takes the place of the old one, be it longer or shorter.</summary>
    public void OnStunned(Frame frame, StunInfo stunInfo)
    {
        var target = stunInfo.Target;
        if (!frame.Has<Stun>(target) || frame.IsUnshakable(target)) return;

        frame.Ref<Stun>(target).Activate(stunInfo.Duration);
        if (frame.Has<CustomCharacterController3D>(target)) frame.Ref<CustomCharacterController3D>(target).IsStunned = true;
        // TargetSystem doesn't search for an enemy while its IsUsingWeapon is true, so a stun has
        // to clear it.
        if (frame.Has<Enemy>(target)) frame.Ref<Enemy>(target).IsUsingWeapon = false;
        frame.Events.Stunned(stunInfo);
    }
}

public partial struct Stun
{
    public void Init() => (StunTimer, IsActive) = (0, false);

    public void Activate(Fixed duration) => (StunTimer, IsActive) = (duration, true);

    public void UpdateStunTimer(Frame frame) => StunTimer = Fixed.Max(0, StunTimer - frame.DeltaTime);
}
