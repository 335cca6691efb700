/*
 * Tests a baked map against the rules of play and turns each failure into a message for its
 * designer. Check runs the groups of rules in turn. Questions of space go to the baked obstacles,
 * doors and ground, the others to the map's own lists. Failures that have a place pass through
 * Report, which puts the coordinates in front, and the rest go straight to the CheckReport. Maps
 * without spawn points are spared several rules, and maps without loot skip those in CheckRaid.
 */
namespace Draskel.Simulation;

/// <summary>What a map needs to be fit for play. The messages tell designers what is wrong.</summary>
internal sealed class MapRules(MapDefinition map, CheckReport report)
{
    private const int MostGates = 10;

    /// <summary>
    /// MapLimits already lets walls of 0.1 be baked, so anything from there up to 0.5 is caught
    /// only here. The limit holds for both ground sides of an obstacle and for all three sides of a
    /// gate.
    /// </summary>
    private static readonly Fixed ThinnestWall = Fixed.Half;

    /// <summary>How far walls may reach into each other, so that a bent wall has closed corners.</summary>
    private static readonly Fixed Touching = Fixed.Ratio(15, 100);

    /// <summary>
    /// Baked throws if the map isn't baked yet, so create this object only after baking, as
    /// MapDefinition.Check does.
    /// </summary>
    private readonly BakedMap _baked = map.Baked;

    /// <summary>False: the maps are checked without the game's other assets.</summary>
    private readonly bool _knowsPrototypes = report.Assets.All.Any(asset => asset is EntityPrototype);

    /// <summary>
    /// A broken rule doesn't stop the later ones, so a designer sees several problems in one run.
    /// The order of the calls is the order of the messages.
    /// </summary>
    public void Check()
    {
        CheckObstacles();
        CheckVolumes();
        CheckProps();
        CheckGround();
        CheckHouses();
        CheckPoints();
        if (map.Loot.Length > 0) CheckRaid();
    }

    private void CheckObstacles()
    {
        var obstacles = _baked.Obstacles;
        for (var i = 0; i < obstacles.Length; i++)
        {
            var one = obstacles[i];
            var way = one.Centre - map.Center;
            if (Fixed.Min(one.Size.X, one.Size.Y) < ThinnestWall)
                Report(FieldOf(one), one.Centre, $"is thinner than {Short(ThinnestWall)}: shots would pass. Make it thicker.");
            // Only the centre is tested, not the edges. On a map 100 wide around x = 0, a wall
            // centred at 50 passes, and one at 50.5 is reported.
            if (Fixed.Abs(way.X) > map.Size.X / 2 || Fixed.Abs(way.Y) > map.Size.Y / 2)
                Report(FieldOf(one), one.Centre, "lies outside of the map. Move it in, or enlarge size.");
            // Comparing only with earlier obstacles takes each pair once, and never an obstacle
            // with itself.
            for (var k = 0; k < i; k++)
            {
                if (one.Overlaps(obstacles[k], Touching))
                    Report(FieldOf(one), one.Centre, $"stands in the obstacle at {At(obstacles[k].Centre)}. Move one of them.");
            }

            // Only the headquarters may have invisible obstacles: they fence in the place where players start.
            if (!IsHeadquarters && !map.Props.Any(one.IsDrawnBy))
                Report(FieldOf(one), one.Centre, "can't be seen. Add a prop of the same place, size and yaw.");
        }

        if (map.Gates.Length > MostGates)
            report.Problem(nameof(map.Gates), $"has {map.Gates.Length} gates. Each sends a command at the start: keep it to {MostGates}.");
        foreach (var gate in map.Gates)
        {
            if (Fixed.Min(gate.Size.X, Fixed.Min(gate.Size.Y, gate.Size.Z)) < ThinnestWall)
                Report(nameof(map.Gates), gate.At.XZ, $"is thinner than {Short(ThinnestWall)}. Make it thicker.");
        }
    }

    private void CheckVolumes()
    {
        foreach (var volume in map.Triggers)
        {
            var isBox = volume.Size != default;
            var isRound = volume.Radius > 0;
            // Equal flags mean that the volume has both shapes or neither. A height of 0 stands
            // for a sphere and passes. With a radius of 2, a height of 3 is reported and a height
            // of 4 is accepted.
            if (isBox == isRound)
                Report(nameof(map.Triggers), volume.At.XZ, "needs either a size or a radius.");
            else if (volume.Height != 0 && volume.Height < volume.Radius * 2)
                Report(nameof(map.Triggers), volume.At.XZ,
                    "is lower than it is wide. Make height twice the radius or more, or leave it out.");
        }
    }

    private void CheckProps()
    {
        // The reverse of the visibility test in CheckObstacles: there an obstacle needs a prop,
        // here a solid prop needs an obstacle. Names in neither list of MapProps get past this
        // filter too, and are reported as unknown.
        foreach (var prop in map.Props.Where(prop => !MapProps.Passable.Contains(prop.Name)))
        {
            var place = new FixedVector2(prop.X, prop.Z);
            if (!MapProps.Solid.Contains(prop.Name))
                Report(nameof(map.Props), place,
                    $"names \"{prop.Name}\", which is no prop. Correct it, or name a new one in MapProps.Solid or MapProps.Passable.");
            else if (!_baked.Obstacles.Any(obstacle => obstacle.IsDrawnBy(prop)))
                Report(nameof(map.Props), place,
                    "looks solid, and players walk through it. Add an obstacle of the same place, size and yaw.");
        }
    }

    private void CheckGround()
    {
        // The origin has to be free: players' characters appear there before they are placed.
        if (!_baked.Mesh.Contains(default)) report.Problem(nameof(map.Blocks), "cover the origin. Keep (0, 0) free.");
        // Ground that is shut off is accepted here, because invisible obstacles may fence in the
        // start.
        if (IsHeadquarters) return;

        var home = IslandAt(default);
        // Triangles that have a region are left out. DistinctBy keeps one triangle for each
        // island, so a large cut-off area gives one message, placed at the middle of its first
        // triangle.
        var lostIslands = Triangles().Where(triangle => triangle.Region == NavMesh.NoRegion && triangle.Island != home)
            .DistinctBy(triangle => triangle.Island);
        foreach (var lost in lostIslands)
            Report(nameof(map.Blocks), ((lost.A + lost.B + lost.C) / 3).XZ, "shut off ground. Open a way of more than 1 unit.");
    }

    private void CheckHouses()
    {
        foreach (var house in map.Houses)
        {
            // Houses from 3 up can be baked, so those between 3 and 6 get as far as this rule.
            if (Fixed.Min(house.Width, house.Depth) < 6)
                Report(nameof(map.Houses), new(house.X, house.Z), "is smaller than 6. Nobody could turn round in it.");
            // Letters are compared exactly: "NS" passes, "ns" is reported.
            if (house.Doors == "" || house.Doors.Any(side => !"NSEW".Contains(side)))
                Report(nameof(map.Houses), new(house.X, house.Z),
                    $"has the doors \"{house.Doors}\". Write the sides with a door: N, S, E, W.");
        }

        foreach (var door in _baked.Doors)
        {
            // Houses are left out, so that a door isn't measured against its own house. The
            // appended 9 gives Min a value on a map without other obstacles.
            var clear = _baked.Obstacles.Where(obstacle => obstacle.Kind != ObstacleKind.House)
                .Select(obstacle => obstacle.Distance(door.Outside)).Append(9).Min();
            // Even with 1.5 free, walkable ground has to lie within 2.2 of the door.
            if (clear < Fixed.Ratio(3, 2) || !IsNearGround(door.Outside, Fixed.Ratio(22, 10)))
                Report(nameof(map.Houses), door.Outside, $"has a door that something blocks. Keep 1.5 free around it.");
        }
    }

    private void CheckPoints()
    {
        foreach (var spawn in map.Spawns)
        {
            // There has to be room for two: a squad's second player appears one unit beside the first.
            CheckPoint(nameof(map.Spawns), spawn, Fixed.Ratio(6, 10));
            // The offset has to match the step between team members in MapConfig.PlaceTeam.
            CheckPoint(nameof(map.Spawns), spawn + FixedVector2.Right, Fixed.Ratio(6, 10));
        }

        foreach (var exit in map.Exits) CheckPoint(nameof(map.Exits), exit, Fixed.Ratio(35, 10));
        foreach (var loot in map.Loot) CheckPoint(nameof(map.Loot), new(loot.X, loot.Z), 1, mayBeInHouse: true);
        foreach (var device in map.Interactables) CheckPoint(nameof(map.Interactables), device, 1);
        foreach (var boss in map.Bosses) CheckPoint(nameof(map.Bosses), boss, 2);
        foreach (var entity in map.Entities)
        {
            CheckPoint(nameof(map.Entities), entity.At.XZ, Fixed.Half);
            if (_knowsPrototypes && report.Assets.Find<EntityPrototype>(entity.Prototype) == null)
                Report(nameof(map.Entities), entity.At.XZ, $"names the prototype \"{entity.Prototype}\", which doesn't exist.");
        }

        if (!IsHeadquarters)
        {
            foreach (var point in map.Points) CheckPoint(nameof(map.Points), point.At.XZ, 1);
        }

        if (map.Spawns.Length > 0 && map.Exits.Length == 0)
            report.Problem(nameof(map.Exits), "is empty: the raid couldn't start. Add a landing site.");
    }

    private void CheckRaid()
    {
        if (map.Bosses.Length == 0) report.Problem(nameof(map.Bosses), "is empty. Add a point for the boss.");
        if (!map.Loot.Any(loot => loot.Type == LootPointType.Safe)) report.Problem(nameof(map.Loot), "has no Safe. Add one.");

        // Has the same order as map.Spawns, so one index serves both. It repeats the choice of
        // MapConfig.SpawnNearestExit: two spawn points with the same nearest exit would put two
        // teams' ways out on one spot. Without exits, DefaultIfEmpty supplies a default point, as
        // MinBy can't work on an empty list of structs.
        var nearestExits = map.Spawns.Select(spawn => map.Exits.DefaultIfEmpty().MinBy(exit => FixedVector2.SqrDistance(exit, spawn)))
            .ToArray();
        for (var i = 0; i < map.Spawns.Length; i++)
        {
            var spawn = map.Spawns[i];
            for (var k = 0; k < i; k++)
            {
                if (FixedVector2.Distance(spawn, map.Spawns[k]) < 30)
                    Report(nameof(map.Spawns), spawn, $"is less than 30 from {At(map.Spawns[k])}. Move them apart.");
                if (nearestExits[i] == nearestExits[k])
                    Report(nameof(map.Spawns), spawn,
                        $"shares the exit at {At(nearestExits[i])} with {At(map.Spawns[k])}. Add or move an exit.");
            }

            if (map.Bosses.Any(boss => FixedVector2.Distance(spawn, boss) < 25))
                Report(nameof(map.Spawns), spawn, "is less than 25 from a boss. Move one of them.");
        }

        foreach (var loot in map.Loot)
        {
            // The comparison depends on the order of LootPointType: types declared after Safe are
            // refused. Small is allowed as a type, but not as an amount.
            if (loot.Type > LootPointType.Safe || loot.Amount == LootAmount.Small)
                Report(nameof(map.Loot), new(loot.X, loot.Z),
                    "would stay empty and unguarded. Make it Small, Crate or Safe with an amount of Medium or more.");
        }

        var crowded = map.Loot.Count(loot => !HasRoomForGuards(new(loot.X, loot.Z)));
        // The division drops the remainder: of 10 points 3 may be crowded, of 2 points none.
        if (crowded > map.Loot.Length / 3)
            report.Problem(nameof(map.Loot), $"has {crowded} points without room for guards. Free more of the 4 units around them.");

        // Loot has to come first: the loop tells the two lists apart by index. When a container
        // and a device are too close, the device is therefore the one reported.
        FixedVector2[] things = [.. map.Loot.Select(loot => new FixedVector2(loot.X, loot.Z)), .. map.Interactables];
        for (var i = 0; i < things.Length; i++)
        {
            var field = i < map.Loot.Length ? nameof(map.Loot) : nameof(map.Interactables);
            if (map.Exits.Any(exit => FixedVector2.Distance(exit, things[i]) < Fixed.Ratio(35, 10)))
                Report(field, things[i], "stands on a landing site. Move it.");
            if (things[..i].Any(other => FixedVector2.Distance(other, things[i]) < Fixed.Ratio(25, 10)))
                Report(field, things[i], "is less than 2.5 from another container or device. Move it.");
        }
    }

    /// <summary>
    /// Reports one problem at most, the most basic first: house, then ground, then room. Loot in a
    /// house skips the test for room, since its distance to the house is negative.
    /// </summary>
    private void CheckPoint(string field, FixedVector2 point, Fixed room, bool mayBeInHouse = false)
    {
        var isInHouse = _baked.Obstacles.Any(obstacle => obstacle.Kind == ObstacleKind.House && obstacle.Distance(point) < 0);
        if (isInHouse && !mayBeInHouse) Report(field, point, "is in a house. Move it outdoors.");
        else if (!_baked.Mesh.Contains(point.XOY)) Report(field, point, "can't be reached. Move it to free ground.");
        else if (!isInHouse && RoomAround(point) < room)
            Report(field, point, $"has {Short(RoomAround(point))} free around it and needs {Short(room)}. Move it.");
    }

    /// <summary>
    /// The distance to the nearest obstacle or edge of the map, whichever is less. At x = 47 on a
    /// map reaching to 50, it is at most 3, too little for an exit. Outside the map it is negative.
    /// </summary>
    private Fixed RoomAround(FixedVector2 point)
    {
        var way = point - map.Center;
        var toFence = Fixed.Min(map.Size.X / 2 - Fixed.Abs(way.X), map.Size.Y / 2 - Fixed.Abs(way.Y));
        return _baked.Obstacles.Select(obstacle => obstacle.Distance(point)).Append(toFence).Min();
    }

    /// <summary>Whether six tenths of the ground within 4 units are free.</summary>
    private bool HasRoomForGuards(FixedVector2 point)
    {
        var all = 0;
        var free = 0;
        // Samples the ground at steps of one unit. The corners of the square, farther away than 4,
        // don't count.
        for (var x = -4; x <= 4; x++)
        {
            for (var z = -4; z <= 4; z++)
            {
                if (x * x + z * z > 16) continue;
                all++;
                if (_baked.Mesh.Contains((point + new FixedVector2(x, z)).XOY)) free++;
            }
        }

        // Whole numbers avoid a fraction. The circle holds 49 samples, so 30 free ones are enough
        // (300 against 294) and 29 are not.
        return free * 10 >= all * 6;
    }

    private bool IsNearGround(FixedVector2 point, Fixed distance) =>
        _baked.Mesh.TryFindNearest(point.XOY, out var nearest, NavMesh.NoRegion) && FixedVector3.Distance(nearest, point.XOY) <= distance;

    /// <summary>
    /// Goes by the nearest triangle centre, not by the triangle that contains the point, so it
    /// answers for covered points, too. It needs at least one triangle without a region: MinBy
    /// throws if there is none.
    /// </summary>
    private int IslandAt(FixedVector3 point) =>
        Triangles().Where(triangle => triangle.Region == NavMesh.NoRegion)
            .MinBy(triangle => FixedVector3.SqrDistance((triangle.A + triangle.B + triangle.C) / 3, point)).Island;

    private IEnumerable<(FixedVector3 A, FixedVector3 B, FixedVector3 C, int Region, int Island)> Triangles() =>
        Enumerable.Range(0, _baked.Mesh.TriangleCount).Select(_baked.Mesh.Triangle);

    /// <summary>Whether the map is the headquarters, or the empty map on which players wait for a raid. No raid takes place on these two, so they have no spawn
    /// points.</summary>
    private bool IsHeadquarters => map.Spawns.Length == 0;

    /// <summary>
    /// Names the list in the map's file where the designer finds the obstacle. Low and House go by
    /// kind, the others by shape.
    /// </summary>
    private string FieldOf(Obstacle obstacle) => obstacle.Kind switch
    {
        ObstacleKind.Low => nameof(map.Low),
        ObstacleKind.House => nameof(map.Houses),
        _ => obstacle.IsRound ? nameof(map.Rounds) : nameof(map.Blocks),
    };

    /// <summary>
    /// The text follows the coordinates, so it has to begin with a verb.
    /// </summary>
    private void Report(string field, FixedVector2 place, string text) => report.Problem(field, $"at {At(place)} {text}");

    /// <summary>
    /// The vector's Y holds the map's Z.
    /// </summary>
    private static string At(FixedVector2 place) => $"({Short(place.X)}, {Short(place.Y)})";

    /// <summary>A number as designers write it.</summary>
    public static decimal Short(Fixed value) => decimal.Round((decimal)value.Raw / 65536, 2) / 1.00m;
}
