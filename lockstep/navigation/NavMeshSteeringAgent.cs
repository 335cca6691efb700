namespace Draskel.Lockstep;

/// <summary>How fast an agent moves.</summary>
[Component(FrameworkIndex = 7)]
public partial struct NavMeshSteeringAgent
{
    /// <summary>The agent's velocity on the ground: <c>X</c> is the world's x, <c>Y</c> the world's z. Exactly zero while the agent stands.</summary>
    [NotInPrototype] public FixedVector2 Velocity;

    /// <summary>The agent's speed without lasting effects. At first it is the speed in the agent's configuration.</summary>
    [NotInPrototype] public Fixed MaxSpeed;

    /// <summary>What lasting effects add to <c>MaxSpeed</c>, or take from it.</summary>
    [NotInPrototype] public Fixed SpeedBonus;

    public readonly Fixed Speed => Fixed.Max(0, MaxSpeed + SpeedBonus);
}
