namespace Draskel.Simulation;

public static class Velocity
{
    /// <summary>How fast an entity moves, by input or along a path.</summary>
    public static FixedVector3 VelocityOf(this Frame frame, EntityHandle entity)
    {
        if (frame.TryGet(entity, out CharacterController3D body)) return body.Velocity;
        return frame.TryGet(entity, out NavMeshSteeringAgent agent) ? new FixedVector3(agent.Velocity.X, 0, agent.Velocity.Y) : default;
    }
}
