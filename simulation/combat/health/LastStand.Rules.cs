namespace Draskel.Simulation;

public partial struct LastStand
{
    public void Refill() => CurrentCharges = MaxCharges;

    /// Puts the character on the ground. Nobody stumbles over it there, and no shot finds it.
    public void Activate(Frame frame, EntityHandle entity)
    {
        IsActive = true;
        IsGettingUp = false;
        RecoveryTimer = 0;
        DeathCountDown = DelayBeforeDeath;
        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = false;
    }
}
