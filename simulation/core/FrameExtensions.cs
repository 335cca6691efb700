namespace Draskel.Simulation;

public static class FrameExtensions
{
    /// <summary>How many seconds ago a tick was. <c>tick</c>: a value of <c>frame.Clock</c>.</summary>
    public static Fixed SecondsSince(this Frame frame, int tick) => (Fixed)(frame.Clock - tick) / frame.UpdateRate;

    /// <summary>The character of a player. <c>None</c>: he has no character, for example because he only watches.</summary>
    public static EntityHandle CharacterOf(this Frame frame, PlayerHandle player)
    {
        foreach (var character in frame.Each<PlayerLink>())
        {
            if (frame.Ref<PlayerLink>(character).Player == player) return character;
        }

        return EntityHandle.None;
    }

    /// <summary>Creates an entity from a prototype at a place. <c>yaw</c>: its turn about the vertical, in degrees.</summary>
    public static EntityHandle SpawnAt(this Frame frame, AssetGuid prototype, FixedVector3 position, Fixed yaw) =>
        frame.SpawnAt(prototype, position, FixedQuaternion.Euler(0, yaw, 0));

    public static EntityHandle SpawnAt(this Frame frame, AssetGuid prototype, FixedVector3 position, FixedQuaternion rotation)
    {
        var entity = frame.Create(prototype);
        frame.Place(entity, position, rotation);
        return entity;
    }

    /// <summary>Moves and turns an entity. False: it has no position.</summary>
    public static bool Place(this Frame frame, EntityHandle entity, FixedVector3 position, FixedQuaternion rotation)
    {
        if (!frame.Has<Transform3D>(entity)) return false;
        ref var transform = ref frame.Ref<Transform3D>(entity);
        transform.Position = position;
        transform.Rotation = rotation;
        return true;
    }

    /// <summary>The id for the next item that comes into the raid. It is never 0.</summary>
    public static int NextItemId(this Frame frame)
    {
        ref var next = ref frame.Global.InventoryItemIndex;
        next = Math.Max(next, 1);
        return next++;
    }

    /// <summary>Splits an amount into pieces of the given sizes. Usually each piece has the largest size that fits. <c>randomness</c>: how often it has a
    /// random size instead, from 0 to 1.</summary>
    public static List<ushort> Decompose(int value, IReadOnlyList<ushort> steps, Fixed randomness, Frame frame)
    {
        var pieces = new List<ushort>();
        var sorted = steps.OrderByDescending(step => step).ToArray();
        while (value > 0)
        {
            var byChance = frame.RNG.Next() < randomness;
            var first = Array.FindIndex(sorted, step => step <= value);
            if (first < 0) break;

            var piece = sorted[byChance ? frame.RNG.Next(first, sorted.Length) : first];
            pieces.Add(piece);
            value -= piece;
        }

        return pieces;
    }

    /// <summary>Finds the team that an entity's deeds count for. <c>team</c>: its index in the list of teams. False: the entity belongs to no team.</summary>
    public static bool TryGetTeam(this Frame frame, EntityHandle entity, out int team)
    {
        team = 0;
        var responsible = frame.ResponsibleFor(entity);
        if (!frame.TryGetSide(responsible, out var id) && !frame.Has<AutomaticTurret>(responsible)) return false;

        var teams = frame.Heap.List(frame.Global.Teams);
        for (var i = 0; i < teams.Count; i++)
        {
            if (teams[i].Id != id) continue;
            team = i;
            return true;
        }

        // A team that isn't in the list counts as the first one.
        return teams.Count > 0;
    }

    /// <summary>Finds the character that answers for a barrel or a mine. For a barrel, this is its killer. For a mine, it is the character that laid it, else
    /// the one that set it off, else the nearest one. Any other entity answers for itself.</summary>
    private static EntityHandle ResponsibleFor(this Frame frame, EntityHandle entity)
    {
        if (frame.TryGet(entity, out ExplosiveBarrel barrel)) entity = barrel.Killer;
        if (!frame.TryGet(entity, out Mine mine)) return entity;
        if (!mine.Emitter.IsNone) return mine.Emitter;
        if (frame.Has<PlayerLink>(mine.Triggerer)) return mine.Triggerer;
        return frame.TryGet(entity, out Transform3D transform) && frame.NearestPlayer(transform.Position) is { IsNone: false } nearest
            ? nearest
            : entity;
    }

    internal static EntityHandle NearestPlayer(this Frame frame, FixedVector3 position)
    {
        var nearest = EntityHandle.None;
        var least = Fixed.MaxValue;
        foreach (var player in frame.Each<PlayerLink, Transform3D>())
        {
            var distance = FixedVector3.SqrDistance(frame.Ref<Transform3D>(player).Position, position);
            if (distance >= least) continue;
            nearest = player;
            least = distance;
        }

        return nearest;
    }
}
