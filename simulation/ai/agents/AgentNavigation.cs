using System.Runtime.CompilerServices;

namespace Draskel.Simulation;

[Flags]
internal enum AgentKinds { Bot = 1, Enemy = 2, Drone = 4, Dog = 8, All = Bot | Enemy | Drone | Dog }

/// <summary>Sends agents over the map's mesh.</summary>
internal static class AgentNavigation
{
    /// <summary>How long an agent walks, in seconds, before it looks again for the place of its goal.</summary>
    public static readonly Fixed LookAgain = Fixed.Half;

    /// <summary>The mesh on which agents walk. <c>IsNone</c> until there is a map.</summary>
    public static AssetGuid FindNavMesh(this Frame frame)
    {
        ref var current = ref frame.Global.CurrentNavMeshRef;
        if (current.IsNone) current = frame.MapAsset?.FindNavMesh("Navmesh")?.Id ?? default;
        return current;
    }

    /// <summary>Sends the entity over the mesh to a point. False: there is no mesh, or the entity can't walk.</summary>
    public static bool SendTo(this Frame frame, EntityHandle entity, FixedVector3 point)
    {
        var mesh = frame.FindNavMesh();
        if (mesh.IsNone || !frame.Has<NavMeshPathfinder>(entity)) return false;
        frame.Ref<NavMeshPathfinder>(entity).SetTarget(frame, entity, point, mesh);
        return true;
    }

    public static void Halt(this Frame frame, EntityHandle entity)
    {
        if (frame.Has<NavMeshPathfinder>(entity)) frame.Ref<NavMeshPathfinder>(entity).Stop(frame, entity);
    }

    /// <summary>Sets the agent's speed back to the one in its configuration.</summary>
    public static void ResetSpeed(this Frame frame, EntityHandle entity)
    {
        if (frame.Has<NavMeshSteeringAgent>(entity) && frame.Has<NavMeshPathfinder>(entity)
            && frame.FindAsset<NavAgentConfig>(frame.Ref<NavMeshPathfinder>(entity).Config) is { } walk)
            frame.Ref<NavMeshSteeringAgent>(entity).MaxSpeed = walk.Speed;
    }

    /// <summary>The agent's own counter of the seconds since it was last sent somewhere. A null reference: the agent is of none of these
    /// <c>kinds</c>.</summary>
    public static ref Fixed ClockOf(Frame frame, EntityHandle entity, AgentKinds kinds)
    {
        if ((kinds & AgentKinds.Bot) != 0 && frame.Has<PlayerCharacter>(entity))
            return ref frame.Ref<PlayerCharacter>(entity).TimeSinceLastDestinationUpdate;
        if ((kinds & AgentKinds.Enemy) != 0 && frame.Has<Enemy>(entity)) return ref frame.Ref<Enemy>(entity).TimeSinceLastDestinationUpdate;
        if ((kinds & AgentKinds.Drone) != 0 && frame.Has<Drone>(entity)) return ref frame.Ref<Drone>(entity).TimeSinceLastDestinationUpdate;
        if ((kinds & AgentKinds.Dog) != 0 && frame.Has<Dog>(entity)) return ref frame.Ref<Dog>(entity).TimeSinceLastDestinationUpdate;
        return ref Unsafe.NullRef<Fixed>();
    }

    /// <summary>Whether a point lies on the mesh, outside of all houses.</summary>
    public static bool IsOpenGround(this Frame frame, FixedVector3 point) =>
        frame.FindAsset<NavMesh>(frame.FindNavMesh())?.Contains(point, NavMesh.NoRegion) == true;
}
