namespace Draskel.Simulation;

/// <summary>Finds the leaders, mates and opponents of characters.</summary>
internal static class Teammates
{
    /// <summary>The user id of the first member of a character's team. Empty for characters without a team.</summary>
    public static QString128 LeaderOf(Frame frame, EntityHandle character)
    {
        foreach (ref var team in frame.Heap.List(frame.Global.Teams))
        {
            if (team.Id == frame.Ref<PlayerLink>(character).TeamId) return team.Members[0];
        }

        return default;
    }

    /// <summary>The first character with this user id. <c>None</c> if the id is empty: free places in a team have an empty id, and so do walls that a player
    /// has thrown.</summary>
    public static EntityHandle Find(Frame frame, in QString128 id)
    {
        if (id.ByteCount == 0) return EntityHandle.None;
        foreach (var character in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(character).UserId == id) return character;
        }

        return EntityHandle.None;
    }

    /// <summary>The player who leads a bot. <c>None</c>: no player leads it, or he is dead or has left.</summary>
    public static EntityHandle FindPlayerInLead(Frame frame, EntityHandle bot)
    {
        if (!frame.TryGet(bot, out PlayerLink link) || !link.Player.IsNone) return EntityHandle.None;
        var leader = Find(frame, LeaderOf(frame, bot));
        return frame.TryGetPlayer(leader, out _) && !frame.IsDead(leader) && !frame.Ref<PlayerCharacter>(leader).Extracted
            ? leader
            : EntityHandle.None;
    }

    /// <summary>The first member of the character's team that lies on the ground. All mates who want to help choose the same one.</summary>
    public static EntityHandle FindDownAlly(Frame frame, EntityHandle character)
    {
        if (!frame.TryGetPlayerTeam(character, out var team)) return EntityHandle.None;
        foreach (var other in frame.Each<PlayerLink, LastStand, Transform3D>())
        {
            if (frame.Ref<PlayerLink>(other).TeamId == team && frame.Ref<LastStand>(other).IsActive) return other;
        }

        return EntityHandle.None;
    }

    /// <summary>The nearest character of another team that lies on the ground and that nobody finishes off yet.</summary>
    public static EntityHandle FindExecutable(Frame frame, EntityHandle character, Fixed reach) =>
        frame.Has<PlayerLink>(character) ? Nearest.Find<PlayerLink>(frame, character, reach, IsExecutable) : EntityHandle.None;

    private static bool IsExecutable(Frame frame, EntityHandle other, EntityHandle character)
    {
        if (frame.Global.Friendly || !frame.IsDown(other)) return false;
        if (!frame.Has<Executable>(other) || frame.Ref<Executable>(other).IsBeingExecuted) return false;
        return frame.Ref<PlayerLink>(other).TeamId != frame.Ref<PlayerLink>(character).TeamId && frame.AreOnSameGround(other, character);
    }
}
