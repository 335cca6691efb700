namespace Draskel.Lockstep;

/// <summary>How fast an agent moves.</summary>
[Component(FrameworkIndex = 7)]
public partial struct NavMeshSteeringAgent
{
    /// <summary>Over the ground: <c>Y</c> is the world's z. Exactly zero while the agent stands.</summary>
    [NotInPrototype] public FixedVector2 Velocity;

    /// <summary>Starts as the speed of the agent's configuration.</summary>
    [NotInPrototype] public Fixed MaxSpeed;

    /// <summary>What lasting effects add to <c>MaxSpeed</c>, or take from it.</summary>
    [NotInPrototype] public Fixed SpeedBonus;

    public readonly Fixed Speed => Fixed.Max(0, MaxSpeed + SpeedBonus);
}
