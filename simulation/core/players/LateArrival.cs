namespace Draskel.Simulation;

/// A player whose data comes after everybody was placed.
internal static class LateArrival
{
    private static readonly Fixed HalfABody = Fixed.Half;

    public static void Place(Frame frame, EntityHandle character)
    {
        if (frame.Global.CurrentMapConfigRef.Find(frame) is not { } map || MapConfig.FreestSpawn(frame) is not { } place) return;

        var team = frame.Ref<PlayerLink>(character).TeamID;
        if (FindMate(frame, character, team) is { IsNone: false } mate)
        {
            // On the same side of all walls, and under the same roof.
            place = frame.Ref<Transform3D>(mate).Position;
            var free = FreeWay.Towards(frame, place, FixedVector3.Right, 1 + HalfABody);
            place += FixedVector3.Right * Fixed.Max(0, free - HalfABody);
            frame.Ref<PlayerLink>(character).Interior = frame.Ref<PlayerLink>(mate).Interior;
        }

        MapConfig.PlacePlayer(frame, character, place);
        if (!HasExit(frame, team)) map.SpawnNearestExit(frame, team, place);

        // The others get them when the raid starts, which may be over.
        if (frame.Has<LastStand>(character)) frame.Ref<LastStand>(character).Refill();
    }

    private static EntityHandle FindMate(Frame frame, EntityHandle character, int team)
    {
        foreach (var mate in frame.Each<PlayerLink, PlayerCharacter, Transform3D, Health>())
        {
            if (mate != character && frame.Ref<PlayerLink>(mate).TeamID == team && !frame.IsDead(mate) && !frame.IsAboard(mate))
                return mate;
        }

        return EntityHandle.None;
    }

    /// One whose helicopter has gone is none.
    private static bool HasExit(Frame frame, int team)
    {
        foreach (var exit in frame.Each<Extraction>())
        {
            if (frame.Ref<Extraction>(exit).TeamID == team && frame.Ref<Extraction>(exit).State != ExtractionState.CLOSED) return true;
        }

        return false;
    }
}
