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
        if (!IsNear(new(nameof(map.size), map.center, map.size, SmallestMap)))
            return [(nameof(map.size), $"has to be {MapRules.Short(SmallestMap)} or more, within {Farthest} units of the origin.")];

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
            return [(nameof(map.blocks), $"and the other obstacles are {parts.Length}. Keep them to {MostObstacles}.")];
        return parts.Select((part, i) => parts.Take(i).Count(part.MayMeet)).Sum() > MostMeetings
            ? [(nameof(map.blocks), "and the other obstacles cross too often. Move them apart.")]
            : [];
    }

    private static IEnumerable<(string Field, int Count)> Lists(MapDefinition map) =>
    [
        (nameof(map.blocks), map.blocks.Length), (nameof(map.rounds), map.rounds.Length), (nameof(map.low), map.low.Length),
        (nameof(map.houses), map.houses.Length), (nameof(map.gates), map.gates.Length), (nameof(map.spawns), map.spawns.Length),
        (nameof(map.exits), map.exits.Length), (nameof(map.loot), map.loot.Length), (nameof(map.bosses), map.bosses.Length),
        (nameof(map.interactables), map.interactables.Length), (nameof(map.entities), map.entities.Length),
    ];

    private static IEnumerable<Part> Parts(MapDefinition map) =>
    [
        .. map.blocks.Select(block => new Part(nameof(map.blocks), new(block.x, block.z), new(block.width, block.depth), Thinnest)),
        .. map.low.Select(block => new Part(nameof(map.low), new(block.x, block.z), new(block.width, block.depth), Thinnest)),
        .. map.rounds.Select(round => new Part(nameof(map.rounds), new(round.x, round.z), new(round.radius, round.radius), Thinnest)),
        .. map.houses.Select(house => new Part(nameof(map.houses), new(house.x, house.z), new(house.width, house.depth), SmallestHouse)),
        .. map.gates.Select(gate => new Part(nameof(map.gates), gate.at.XZ, gate.size.XZ, Thinnest)),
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
