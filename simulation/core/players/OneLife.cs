namespace Draskel.Simulation;

/// Nobody gets a second character in a raid by leaving it and coming back.
internal static class OneLife
{
    /// The user has stood in the running raid. Deathmatches give everybody as many lives as he needs.
    public static bool HasPlayed(this Frame frame, in QString128 user)
    {
        if (frame.RuntimeConfig.GameMode == GameMode.Deathmatch) return false;
        foreach (ref var placed in frame.Heap.List(frame.Global.PlacedUsers))
        {
            if (placed == user) return true;
        }

        return false;
    }

    /// The raid has begun for this character.
    public static void Begin(Frame frame, EntityHandle character)
    {
        var link = frame.Ref<PlayerLink>(character);
        if (!link.Player.IsNone && !frame.HasPlayed(link.UserID)) frame.Heap.List(frame.Global.PlacedUsers).Add(link.UserID);
    }
}
