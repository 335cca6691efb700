namespace Draskel.Simulation;

/// <summary>The limits within which a map can be baked, which are checked before all else. One endless wall, or a thousand walls that cross, would keep a
/// computer busy for minutes. Maps that a client sends are checked, too.</summary>
internal static class MapLimits
{
    /// <summary>How far a map can reach from the origin, in units.</summary>
    private const int Farthest = 256;

    private const int MostEntries = 1000;
    private const int MostObstacles = 600;
    private const int MostMeetings = 1500;

    private static readonly Fixed SmallestMap = 4;
    private static readonly Fixed SmallestHouse = 3;
    private static readonly Fixed Thinnest = Fixed.Ratio(1, 10);

    /// <summary>The fields that are wrong, and why. Empty for a map that can be baked.</summary>
    public static IReadOnlyList<(string Field, string Text)> ProblemsOf(MapDefinition map)
    {
        if (!IsNear(new(nameof(map.Size), map.Center, map.Size, SmallestMap)))
            return [(nameof(map.Size), $"has to be {MapRules.Short(SmallestMap)} or more, within {Farthest} units of the origin.")];

        var tooLong = Lists(map).Where(list => list.Count > MostEntries).ToArray();
        if (tooLong.Length > 0) return [.. tooLong.Select(list => (list.Field, $"has {list.Count} entries. Keep it to {MostEntries}."))];

        var parts = Parts(map).ToArray();
        var wrong = parts.Where(part => !IsNear(part)).ToArray();
        if (wrong.Length > 0)
        {
            return
            [
                .. wrong.Select(part => (part.Field,
                    $"hold something that is smaller than {MapRules.Short(part.Smallest)}, "
                    + $"or reaches {Farthest} units from the origin. Correct it.")),
            ];
        }

        if (parts.Length > MostObstacles)
            return [(nameof(map.Blocks), $"and the other obstacles are {parts.Length}. Keep them to {MostObstacles}.")];
        return parts.Select((part, i) => parts.Take(i).Count(part.MayMeet)).Sum() > MostMeetings
            ? [(nameof(map.Blocks), "and the other obstacles cross too often. Move them apart.")]
            : [];
    }

    private static IEnumerable<(string Field, int Count)> Lists(MapDefinition map) =>
    [
        (nameof(map.Blocks), map.Blocks.Length), (nameof(map.Rounds), map.Rounds.Length), (nameof(map.Low), map.Low.Length),
        (nameof(map.Houses), map.Houses.Length), (nameof(map.Gates), map.Gates.Length), (nameof(map.Spawns), map.Spawns.Length),
        (nameof(map.Exits), map.Exits.Length), (nameof(map.Loot), map.Loot.Length), (nameof(map.Bosses), map.Bosses.Length),
        (nameof(map.Interactables), map.Interactables.Length), (nameof(map.Entities), map.Entities.Length),
    ];

    private static IEnumerable<Part> Parts(MapDefinition map) =>
    [
        .. map.Blocks.Select(block => new Part(nameof(map.Blocks), new(block.X, block.Z), new(block.Width, block.Depth), Thinnest)),
        .. map.Low.Select(block => new Part(nameof(map.Low), new(block.X, block.Z), new(block.Width, block.Depth), Thinnest)),
        .. map.Rounds.Select(round => new Part(nameof(map.Rounds), new(round.X, round.Z), new(round.Radius, round.Radius), Thinnest)),
        .. map.Houses.Select(house => new Part(nameof(map.Houses), new(house.X, house.Z), new(house.Width, house.Depth), SmallestHouse)),
        .. map.Gates.Select(gate => new Part(nameof(map.Gates), gate.At.XZ, gate.Size.XZ, Thinnest)),
    ];

    /// <summary>Checks each number by itself first: the sum of two huge ones may overflow and be small.</summary>
    private static bool IsNear(Part part)
    {
        if (Fixed.Min(part.Size.X, part.Size.Y) < part.Smallest || Fixed.Max(part.Size.X, part.Size.Y) > 2 * Farthest) return false;
        return IsWithin(part.Centre.X, part.Size.X / 2) && IsWithin(part.Centre.Y, part.Size.Y / 2);
    }

    private static bool IsWithin(Fixed centre, Fixed reach) =>
        centre >= -Farthest && centre <= Farthest && Fixed.Abs(centre) + reach <= Farthest;

    private readonly record struct Part(string Field, FixedVector2 Centre, FixedVector2 Size, Fixed Smallest)
    {
        /// <summary>Whether the parts, however they are turned, may be so close that no body fits between them.</summary>
        public bool MayMeet(Part other) =>
            FixedVector2.Distance(Centre, other.Centre) < (Size.Length + other.Size.Length) / 2 + 2 * BakedMap.Body;
    }
}
