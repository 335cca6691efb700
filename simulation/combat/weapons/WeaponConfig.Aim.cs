namespace Draskel.Simulation;

// Where shots go.
public partial class WeaponConfig
{
    /// <summary>Turns a direction about the vertical axis. Positive degrees turn it to the right.</summary>
    protected static FixedVector3 Turn(FixedVector3 direction, Fixed degrees) =>
        FixedQuaternion.AngleAxis(degrees, FixedVector3.Up) * direction;

    /// <summary>Degrees by which a shot may miss: the faster its holder, the more.</summary>
    protected Fixed GetSpread(Frame frame, EntityHandle owner)
    {
        var spread = Fixed.Lerp(Spread.X, Spread.Y, PartOfFullSpeed(frame, owner));
        if (frame.Has<PlayerCharacter>(owner))
            spread -= spread.Percent(frame.Ref<PlayerCharacter>(owner).UpgradeStatsData.BulletSpreadModifier);
        return spread;
    }

    private static Fixed PartOfFullSpeed(Frame frame, EntityHandle owner)
    {
        if (frame.Has<CharacterController3D>(owner))
        {
            ref var controller = ref frame.Ref<CharacterController3D>(owner);
            return controller.MaxSpeed > 0 ? controller.Velocity.Length / controller.MaxSpeed : 0;
        }

        if (!frame.Has<NavMeshSteeringAgent>(owner)) return 0;
        ref var agent = ref frame.Ref<NavMeshSteeringAgent>(owner);
        return agent.MaxSpeed > 0 ? agent.Velocity.Length / agent.MaxSpeed : 0;
    }
}
