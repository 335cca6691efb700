namespace Draskel.Simulation;

/// <summary>Leads bots through doors. The inside of each house is an island of the navigation mesh, so there is no other way in or out.</summary>
internal static class Doorways
{
    /// <summary>How near a bot must come to a door to pass through it. Agents keep a distance from everything, so they never come much nearer.</summary>
    private static readonly Fixed Reach = Fixed.Ratio(5, 4);

    /// <summary>Whether one of the two entities can walk to the other without going through a door.</summary>
    public static bool AreOnSameGround(this Frame frame, EntityHandle a, EntityHandle b)
    {
        if (frame.FindAsset<NavMesh>(frame.FindNavMesh()) is not { } mesh) return true;
        if (!frame.Has<Transform3D>(a) || !frame.Has<Transform3D>(b)) return true;
        return GroundOf(frame, mesh, a) == GroundOf(frame, mesh, b);
    }

    /// <summary>Sends a bot to a point, or first to the door that leads there. Other agents use no doors.</summary>
    public static void SendThroughDoors(this Frame frame, EntityHandle bot, FixedVector3 point)
    {
        if (frame.Has<PlayerCharacter>(bot) && FindDoor(frame, bot, point) is { IsNone: false } door)
        {
            var place = frame.Ref<Transform3D>(door).Position;
            if (DoorSystem.IsThrown(frame, bot) || !Targeting.IsWithin(frame.Ref<Transform3D>(bot).Position, place, Reach))
            {
                frame.SendTo(bot, place);
                return;
            }

            // Moves the bot to free ground beside the other end of the door. Exactly at that end, it would be sent back through the door.
            DoorSystem.Pass(frame, door, bot);
            ref var arrived = ref frame.Ref<Transform3D>(bot).Position;
            if (frame.FindAsset<NavMesh>(frame.FindNavMesh())!.TryFindNearest(arrived, out var free)) arrived = free;
        }

        frame.SendTo(bot, point);
    }

    private static int GroundOf(Frame frame, NavMesh mesh, EntityHandle entity) =>
        mesh.IslandAt(frame.Ref<Transform3D>(entity).Position, frame.TryGet(entity, out NavMeshPathfinder path) ? path.Triangle : -1);

    /// <summary>The door on the shortest way to a point, measured in straight lines. From one house to another the way leads outside first.
    /// <c>None</c> if the way needs no door.</summary>
    private static EntityHandle FindDoor(Frame frame, EntityHandle bot, FixedVector3 point)
    {
        if (frame.FindAsset<NavMesh>(frame.FindNavMesh()) is not { TriangleCount: > 0 } mesh || !frame.TryGet(bot, out Transform3D here))
            return EntityHandle.None;

        var own = mesh.IslandAt(here.Position);
        var wanted = mesh.IslandAt(point);
        if (own == wanted) return EntityHandle.None;

        var best = EntityHandle.None;
        var least = Fixed.MaxValue;
        foreach (var entity in frame.Each<Door, Transform3D>())
        {
            var door = frame.Ref<Door>(entity);
            var place = frame.Ref<Transform3D>(entity).Position;
            if (mesh.IslandAt(place) != own || !frame.TryGet(door.DoorLink, out Transform3D beyond)) continue;
            if (!door.IsInside && mesh.IslandAt(beyond.Position) != wanted) continue;

            var way = FixedVector3.Distance(here.Position, place) + FixedVector3.Distance(beyond.Position, point);
            if (way >= least) continue;
            best = entity;
            least = way;
        }

        return best;
    }
}
