namespace Draskel.Simulation;

/// <summary>Nobody gets a second character in a raid by leaving it and coming back.</summary>
internal static class OneLife
{
    /// <summary>Whether the user has had a character in the running raid. Always false in deathmatches, where all come back to life.</summary>
    public static bool HasPlayed(this Frame frame, in QString128 user)
    {
        if (frame.RuntimeConfig.GameMode == GameMode.Deathmatch) return false;
        foreach (ref var placed in frame.Heap.List(frame.Global.PlacedUsers))
        {
            if (placed == user) return true;
        }

        return false;
    }

    /// <summary>Whether the raid is over for the player. He can still watch it.</summary>
    public static bool IsOver(Frame frame, PlayerHandle player)
    {
        if (frame.RuntimeConfig.GameMode == GameMode.Deathmatch) return false;
        if (frame.CharacterOf(player) is { IsNone: false } character) return RaidEnds.EndOf(frame, character) != null;
        if ((frame.Global.Onlookers >> player.Slot & 1) != 0) return true;
        if (frame.GetPlayerData(player) is not { } data) return false;
        return frame.HasPlayed(PlayerDataCheck.IdOf(frame, player, data)) || LateArrival.IsTooLate(frame);
    }

    /// <summary>Marks players without a character as spectators, for as long as they stay. Otherwise, a player could first send data that makes no character, and
    /// join once others are in a fight.</summary>
    public static void NoteSpectators(Frame frame)
    {
        if (frame.IsForOne) return;
        var present = frame.State.PresentPlayers;
        var onlookers = present;
        foreach (var character in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(character).Player is { IsNone: false } player) onlookers &= ~(1 << player.Slot);
        }

        frame.Global.Onlookers = (frame.Global.Onlookers & present) | onlookers;
    }

    /// <summary>Notes that the raid has begun for this character.</summary>
    public static void Begin(Frame frame, EntityHandle character)
    {
        var link = frame.Ref<PlayerLink>(character);
        if (!link.Player.IsNone && !frame.HasPlayed(link.UserId)) frame.Heap.List(frame.Global.PlacedUsers).Add(link.UserId);
    }
}
