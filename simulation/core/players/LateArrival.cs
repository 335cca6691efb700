namespace Draskel.Simulation;

/// <summary>Places players who come after all others were placed.</summary>
internal static class LateArrival
{
    /// <summary>How long a running raid takes players back. Otherwise, a player could leave before it begins and come back when his mate needs him. Players who come
    /// for the first time aren't let in so late.</summary>
    private const int SecondsToCome = 90;

    private static readonly Fixed HalfABody = Fixed.Half;

    /// <summary>Whether players can no longer come. A deathmatch always takes them back, and so does a raid for one player, who can harm nobody else.</summary>
    public static bool IsTooLate(Frame frame) =>
        !frame.IsForOne && frame.RuntimeConfig.GameMode != GameMode.Deathmatch && frame.Global.TimeSpentInRaid > SecondsToCome;

    public static void Place(Frame frame, EntityHandle character)
    {
        if (frame.Global.CurrentMapConfigRef.Find(frame) is not { } map || FindFreeSpawn(frame, character) is not { } place) return;

        var team = frame.Ref<PlayerLink>(character).TeamID;
        if (FindMate(frame, character, team) is { IsNone: false } mate)
        {
            // Beside the mate, on the same side of all walls and in the same building.
            place = frame.Ref<Transform3D>(mate).Position;
            var free = Clearance.Towards(frame, place, FixedVector3.Right, 1 + HalfABody);
            place += FixedVector3.Right * Fixed.Max(0, free - HalfABody);
            frame.Ref<PlayerLink>(character).Interior = frame.Ref<PlayerLink>(mate).Interior;
        }

        MapConfig.PlacePlayer(frame, character, place);
        if (!HasExit(frame, team)) map.SpawnNearestExit(frame, team, place);

        // Other characters get their charges when the raid starts, which may be past.
        if (frame.Has<LastStand>(character)) frame.Ref<LastStand>(character).Refill();
    }

    /// <summary>The spawn point from which the nearest character that still plays is farthest away. Before the start, that is where the bot stood that made room, and
    /// not a rival's place.</summary>
    private static FixedVector3? FindFreeSpawn(Frame frame, EntityHandle character)
    {
        FixedVector3? free = null;
        var most = -Fixed.Epsilon;
        foreach (var spawn in frame.Heap.List(frame.Global.listSpawns))
        {
            var nearest = Fixed.MaxValue;
            foreach (var other in frame.Each<PlayerLink, PlayerCharacter, Transform3D>())
            {
                if (other == character || frame.IsOutOfRaid(other)) continue;
                nearest = Fixed.Min(nearest, FixedVector3.Distance(frame.Ref<Transform3D>(other).Position, spawn));
            }

            if (nearest <= most) continue;
            free = spawn;
            most = nearest;
        }

        return free;
    }

    private static EntityHandle FindMate(Frame frame, EntityHandle character, int team)
    {
        foreach (var mate in frame.Each<PlayerLink, PlayerCharacter, Transform3D, Health>())
        {
            if (mate == character || frame.Ref<PlayerLink>(mate).TeamID != team) continue;
            if (!frame.IsDead(mate) && !frame.IsAboard(mate)) return mate;
        }

        return EntityHandle.None;
    }

    /// <summary>An exit doesn't count any more once its helicopter is gone.</summary>
    private static bool HasExit(Frame frame, int team)
    {
        foreach (var exit in frame.Each<Extraction>())
        {
            if (frame.Ref<Extraction>(exit).TeamID == team && frame.Ref<Extraction>(exit).State != ExtractionState.CLOSED) return true;
        }

        return false;
    }
}
