namespace Draskel.Simulation;

public partial struct LastStand
{
    /// <summary>Whether this mate could help a character up. As soon as no mate could, even for a moment, a character on the ground dies: its squad is beaten
    /// as a whole. A mate whose player is gone counts for as long as its character is in the raid.</summary>
    public static bool CanHelp(Frame frame, EntityHandle mate)
    {
        if (!frame.Has<PlayerCharacter>(mate) || frame.IsAboard(mate)) return false;
        if (!frame.TryGet(mate, out Health health) || health.CurrentValue < 1) return false;
        return frame.TryGet(mate, out Stun stun) && !stun.IsActive && frame.TryGet(mate, out KnockDown fall) && !fall.IsActive;
    }

    public void Refill() => CurrentCharges = MaxCharges;

    /// <summary>Puts the character on the ground. Its collider is off there, so nobody stumbles over it, and no shot hits it.</summary>
    public void Activate(Frame frame, EntityHandle entity)
    {
        IsActive = true;
        IsGettingUp = false;
        RecoveryTimer = 0;
        DeathCountDown = DelayBeforeDeath;
        if (frame.Has<PhysicsCollider3D>(entity)) frame.Ref<PhysicsCollider3D>(entity).Enabled = false;
    }
}
