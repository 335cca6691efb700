namespace Draskel.Simulation;

/// <summary>What a map needs to be fit for play. The messages tell designers what is wrong.</summary>
internal sealed class MapRules(MapDefinition map, CheckReport report)
{
    private const int MostGates = 10;

    private static readonly Fixed ThinnestWall = Fixed.Half;

    /// <summary>How far walls may reach into each other, so that a bent wall has closed corners.</summary>
    private static readonly Fixed Touching = Fixed.Ratio(15, 100);

    private readonly BakedMap _baked = map.Baked;

    /// <summary>False: the maps are checked without the game's other assets.</summary>
    private readonly bool _knowsPrototypes = report.Assets.All.Any(asset => asset is EntityPrototype);

    public void Check()
    {
        CheckObstacles();
        CheckVolumes();
        CheckProps();
        CheckGround();
        CheckHouses();
        CheckPoints();
        if (map.loot.Length > 0) CheckRaid();
    }

    private void CheckObstacles()
    {
        var obstacles = _baked.Obstacles;
        for (var i = 0; i < obstacles.Length; i++)
        {
            var one = obstacles[i];
            var way = one.Centre - map.center;
            if (Fixed.Min(one.Size.X, one.Size.Y) < ThinnestWall)
                Report(FieldOf(one), one.Centre, $"is thinner than {Short(ThinnestWall)}: shots would pass. Make it thicker.");
            if (Fixed.Abs(way.X) > map.size.X / 2 || Fixed.Abs(way.Y) > map.size.Y / 2)
                Report(FieldOf(one), one.Centre, "lies outside of the map. Move it in, or enlarge size.");
            for (var k = 0; k < i; k++)
            {
                if (one.Overlaps(obstacles[k], Touching))
                    Report(FieldOf(one), one.Centre, $"stands in the obstacle at {At(obstacles[k].Centre)}. Move one of them.");
            }

            // Only the headquarters may have invisible obstacles: they fence in the place where players start.
            if (!IsHeadquarters && !map.props.Any(one.IsDrawnBy))
                Report(FieldOf(one), one.Centre, "can't be seen. Add a prop of the same place, size and yaw.");
        }

        if (map.gates.Length > MostGates)
            report.Problem(nameof(map.gates), $"has {map.gates.Length} gates. Each sends a command at the start: keep it to {MostGates}.");
        foreach (var gate in map.gates)
        {
            if (Fixed.Min(gate.size.X, Fixed.Min(gate.size.Y, gate.size.Z)) < ThinnestWall)
                Report(nameof(map.gates), gate.at.XZ, $"is thinner than {Short(ThinnestWall)}. Make it thicker.");
        }
    }

    private void CheckVolumes()
    {
        foreach (var volume in map.triggers)
        {
            var isBox = volume.size != default;
            var isRound = volume.radius > 0;
            if (isBox == isRound)
                Report(nameof(map.triggers), volume.at.XZ, "needs either a size or a radius.");
            else if (volume.height != 0 && volume.height < volume.radius * 2)
                Report(nameof(map.triggers), volume.at.XZ,
                    "is lower than it is wide. Make height twice the radius or more, or leave it out.");
        }
    }

    private void CheckProps()
    {
        foreach (var prop in map.props.Where(prop => !MapProps.Passable.Contains(prop.name)))
        {
            var place = new FixedVector2(prop.x, prop.z);
            if (!MapProps.Solid.Contains(prop.name))
                Report(nameof(map.props), place,
                    $"names \"{prop.name}\", which is no prop. Correct it, or name a new one in MapProps.Solid or MapProps.Passable.");
            else if (!_baked.Obstacles.Any(obstacle => obstacle.IsDrawnBy(prop)))
                Report(nameof(map.props), place,
                    "looks solid, and players walk through it. Add an obstacle of the same place, size and yaw.");
        }
    }

    private void CheckGround()
    {
        // The origin has to be free: players' characters appear there before they are placed.
        if (!_baked.Mesh.Contains(default)) report.Problem(nameof(map.blocks), "cover the origin. Keep (0, 0) free.");
        if (IsHeadquarters) return;

        var home = IslandAt(default);
        var lostIslands = Triangles().Where(triangle => triangle.Region == NavMesh.NoRegion && triangle.Island != home)
            .DistinctBy(triangle => triangle.Island);
        foreach (var lost in lostIslands)
            Report(nameof(map.blocks), ((lost.A + lost.B + lost.C) / 3).XZ, "shut off ground. Open a way of more than 1 unit.");
    }

    private void CheckHouses()
    {
        foreach (var house in map.houses)
        {
            if (Fixed.Min(house.width, house.depth) < 6)
                Report(nameof(map.houses), new(house.x, house.z), "is smaller than 6. Nobody could turn round in it.");
            if (house.doors == "" || house.doors.Any(side => !"NSEW".Contains(side)))
                Report(nameof(map.houses), new(house.x, house.z),
                    $"has the doors \"{house.doors}\". Write the sides with a door: N, S, E, W.");
        }

        foreach (var door in _baked.Doors)
        {
            var clear = _baked.Obstacles.Where(obstacle => obstacle.Kind != ObstacleKind.House)
                .Select(obstacle => obstacle.Distance(door.Outside)).Append(9).Min();
            if (clear < Fixed.Ratio(3, 2) || !IsNearGround(door.Outside, Fixed.Ratio(22, 10)))
                Report(nameof(map.houses), door.Outside, $"has a door that something blocks. Keep 1.5 free around it.");
        }
    }

    private void CheckPoints()
    {
        foreach (var spawn in map.spawns)
        {
            // There has to be room for two: a squad's second player appears one unit beside the first.
            CheckPoint(nameof(map.spawns), spawn, Fixed.Ratio(6, 10));
            CheckPoint(nameof(map.spawns), spawn + FixedVector2.Right, Fixed.Ratio(6, 10));
        }

        foreach (var exit in map.exits) CheckPoint(nameof(map.exits), exit, Fixed.Ratio(35, 10));
        foreach (var loot in map.loot) CheckPoint(nameof(map.loot), new(loot.x, loot.z), 1, mayBeInHouse: true);
        foreach (var device in map.interactables) CheckPoint(nameof(map.interactables), device, 1);
        foreach (var boss in map.bosses) CheckPoint(nameof(map.bosses), boss, 2);
        foreach (var entity in map.entities)
        {
            CheckPoint(nameof(map.entities), entity.at.XZ, Fixed.Half);
            if (_knowsPrototypes && report.Assets.Find<EntityPrototype>(entity.prototype) == null)
                Report(nameof(map.entities), entity.at.XZ, $"names the prototype \"{entity.prototype}\", which doesn't exist.");
        }

        if (!IsHeadquarters)
        {
            foreach (var point in map.points) CheckPoint(nameof(map.points), point.at.XZ, 1);
        }

        if (map.spawns.Length > 0 && map.exits.Length == 0)
            report.Problem(nameof(map.exits), "is empty: the raid couldn't start. Add a landing site.");
    }

    private void CheckRaid()
    {
        if (map.bosses.Length == 0) report.Problem(nameof(map.bosses), "is empty. Add a point for the boss.");
        if (!map.loot.Any(loot => loot.type == LootPointType.Safe)) report.Problem(nameof(map.loot), "has no Safe. Add one.");

        var nearestExits = map.spawns.Select(spawn => map.exits.DefaultIfEmpty().MinBy(exit => FixedVector2.SqrDistance(exit, spawn)))
            .ToArray();
        for (var i = 0; i < map.spawns.Length; i++)
        {
            var spawn = map.spawns[i];
            for (var k = 0; k < i; k++)
            {
                if (FixedVector2.Distance(spawn, map.spawns[k]) < 30)
                    Report(nameof(map.spawns), spawn, $"is less than 30 from {At(map.spawns[k])}. Move them apart.");
                if (nearestExits[i] == nearestExits[k])
                    Report(nameof(map.spawns), spawn,
                        $"shares the exit at {At(nearestExits[i])} with {At(map.spawns[k])}. Add or move an exit.");
            }

            if (map.bosses.Any(boss => FixedVector2.Distance(spawn, boss) < 25))
                Report(nameof(map.spawns), spawn, "is less than 25 from a boss. Move one of them.");
        }

        foreach (var loot in map.loot)
        {
            if (loot.type > LootPointType.Safe || loot.amount == LootAmount.Small)
                Report(nameof(map.loot), new(loot.x, loot.z),
                    "would stay empty and unguarded. Make it Small, Crate or Safe with an amount of Medium or more.");
        }

        var crowded = map.loot.Count(loot => !HasRoomForGuards(new(loot.x, loot.z)));
        if (crowded > map.loot.Length / 3)
            report.Problem(nameof(map.loot), $"has {crowded} points without room for guards. Free more of the 4 units around them.");

        FixedVector2[] things = [.. map.loot.Select(loot => new FixedVector2(loot.x, loot.z)), .. map.interactables];
        for (var i = 0; i < things.Length; i++)
        {
            var field = i < map.loot.Length ? nameof(map.loot) : nameof(map.interactables);
            if (map.exits.Any(exit => FixedVector2.Distance(exit, things[i]) < Fixed.Ratio(35, 10)))
                Report(field, things[i], "stands on a landing site. Move it.");
            if (things[..i].Any(other => FixedVector2.Distance(other, things[i]) < Fixed.Ratio(25, 10)))
                Report(field, things[i], "is less than 2.5 from another container or device. Move it.");
        }
    }

    private void CheckPoint(string field, FixedVector2 point, Fixed room, bool mayBeInHouse = false)
    {
        var isInHouse = _baked.Obstacles.Any(obstacle => obstacle.Kind == ObstacleKind.House && obstacle.Distance(point) < 0);
        if (isInHouse && !mayBeInHouse) Report(field, point, "is in a house. Move it outdoors.");
        else if (!_baked.Mesh.Contains(point.XOY)) Report(field, point, "can't be reached. Move it to free ground.");
        else if (!isInHouse && RoomAround(point) < room)
            Report(field, point, $"has {Short(RoomAround(point))} free around it and needs {Short(room)}. Move it.");
    }

    private Fixed RoomAround(FixedVector2 point)
    {
        var way = point - map.center;
        var toFence = Fixed.Min(map.size.X / 2 - Fixed.Abs(way.X), map.size.Y / 2 - Fixed.Abs(way.Y));
        return _baked.Obstacles.Select(obstacle => obstacle.Distance(point)).Append(toFence).Min();
    }

    /// <summary>Whether six tenths of the ground within 4 units are free.</summary>
    private bool HasRoomForGuards(FixedVector2 point)
    {
        var all = 0;
        var free = 0;
        for (var x = -4; x <= 4; x++)
        {
            for (var z = -4; z <= 4; z++)
            {
                if (x * x + z * z > 16) continue;
                all++;
                if (_baked.Mesh.Contains((point + new FixedVector2(x, z)).XOY)) free++;
            }
        }

        return free * 10 >= all * 6;
    }

    private bool IsNearGround(FixedVector2 point, Fixed distance) =>
        _baked.Mesh.TryFindNearest(point.XOY, out var nearest, NavMesh.NoRegion) && FixedVector3.Distance(nearest, point.XOY) <= distance;

    private int IslandAt(FixedVector3 point) =>
        Triangles().Where(triangle => triangle.Region == NavMesh.NoRegion)
            .MinBy(triangle => FixedVector3.SqrDistance((triangle.A + triangle.B + triangle.C) / 3, point)).Island;

    private IEnumerable<(FixedVector3 A, FixedVector3 B, FixedVector3 C, int Region, int Island)> Triangles() =>
        Enumerable.Range(0, _baked.Mesh.TriangleCount).Select(_baked.Mesh.Triangle);

    /// <summary>Whether the map is the headquarters, or the empty map on which players wait for a raid. No raid takes place on these two, so they have no spawn
    /// points.</summary>
    private bool IsHeadquarters => map.spawns.Length == 0;

    private string FieldOf(Obstacle obstacle) => obstacle.Kind switch
    {
        ObstacleKind.Low => nameof(map.low),
        ObstacleKind.House => nameof(map.houses),
        _ => obstacle.IsRound ? nameof(map.rounds) : nameof(map.blocks),
    };

    private void Report(string field, FixedVector2 place, string text) => report.Problem(field, $"at {At(place)} {text}");

    private static string At(FixedVector2 place) => $"({Short(place.X)}, {Short(place.Y)})";

    /// <summary>A number as designers write it.</summary>
    public static decimal Short(Fixed value) => decimal.Round((decimal)value.Raw / 65536, 2) / 1.00m;
}
