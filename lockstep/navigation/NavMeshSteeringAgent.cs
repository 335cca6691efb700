namespace Draskel.Lockstep;

/// How fast an agent moves.
[Component(FrameworkIndex = 7)]
public partial struct NavMeshSteeringAgent
{
    /// Over the ground: `Y` is the world's z. Exactly zero while the agent stands.
    [NotInPrototype] public FixedVector2 Velocity;

    /// Starts as the speed of the agent's configuration.
    [NotInPrototype] public Fixed MaxSpeed;

    /// What lasting effects add to `MaxSpeed`, or take from it.
    [NotInPrototype] public Fixed SpeedBonus;

    public readonly Fixed Speed => Fixed.Max(0, MaxSpeed + SpeedBonus);
}
