namespace Draskel.Simulation;

/// <summary>Places players who join after the raid's other players were placed on the map.</summary>
internal static class LateArrival
{
    /// <summary>For how many seconds a running raid lets players come back. Without a limit, a player could leave before the raid begins, and come back when
    /// his mate needs him. Players who come for the first time are let in only earlier than this.</summary>
    private const int SecondsToCome = 90;

    private static readonly Fixed HalfABody = Fixed.Half;

    /// <summary>Whether it is too late for players to join. It never is in a deathmatch, nor in a raid for one player, who can harm nobody else.</summary>
    public static bool IsTooLate(Frame frame) =>
        !frame.IsForOne && frame.RuntimeConfig.GameMode != GameMode.Deathmatch && frame.Global.TimeSpentInRaid > SecondsToCome;

    public static void Place(Frame frame, EntityHandle character)
    {
        if (frame.Global.CurrentMapConfigRef.Find(frame) is not { } map || FindFreeSpawn(frame, character) is not { } place) return;

        var team = frame.Ref<PlayerLink>(character).TeamId;
        if (FindMate(frame, character, team) is { IsNone: false } mate)
        {
            // The player starts beside his mate, on the same side of all walls and in the same building.
            place = frame.Ref<Transform3D>(mate).Position;
            var free = Clearance.Towards(frame, place, FixedVector3.Right, 1 + HalfABody);
            place += FixedVector3.Right * Fixed.Max(0, free - HalfABody);
            frame.Ref<PlayerLink>(character).Interior = frame.Ref<PlayerLink>(mate).Interior;
        }

        MapConfig.PlacePlayer(frame, character, place);
        if (!HasExit(frame, team)) map.SpawnNearestExit(frame, team, place);
    }

    /// <summary>The spawn point whose nearest character is farthest away. Characters that are out of the raid don't count.
    /// <para>Before the raid's start, each team still stands at its spawn point. The free one is then that of the bot that was removed to make room for the
    /// player.</para></summary>
    private static FixedVector3? FindFreeSpawn(Frame frame, EntityHandle character)
    {
        FixedVector3? free = null;
        var most = -Fixed.Epsilon;
        foreach (var spawn in frame.Heap.List(frame.Global.ListSpawns))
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
            if (mate == character || frame.Ref<PlayerLink>(mate).TeamId != team) continue;
            if (!frame.IsDead(mate) && !frame.IsAboard(mate)) return mate;
        }

        return EntityHandle.None;
    }

    /// <summary>Whether the team has an exit. One whose helicopter has left doesn't count any more.</summary>
    private static bool HasExit(Frame frame, int team)
    {
        foreach (var exit in frame.Each<Extraction>())
        {
            if (frame.Ref<Extraction>(exit).TeamId == team && frame.Ref<Extraction>(exit).State != ExtractionState.Closed) return true;
        }

        return false;
    }
}
