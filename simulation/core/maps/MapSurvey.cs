namespace Draskel.Simulation;

/// <summary>Measures how fair a map is: how far squads walk from each spawn point to exits, loot, the boss and other squads.</summary>
public sealed class MapSurvey
{
    /// <summary>How much the ways from the best and the worst spawn point can differ, in percent of the mean.</summary>
    private const int WidestSpread = 15;

    /// <summary>How many units longer a way may become by the containers and devices that stand on it.</summary>
    private const int LongestDetour = 8;

    private readonly MapDefinition _map;
    private readonly BakedMap _baked;
    private readonly List<FixedVector3> _way = [];
    private readonly List<string> _problems = [];

    public MapSurvey(MapDefinition map)
    {
        (_map, _baked) = (map, map.Baked);
        Landings = [.. map.Spawns.Select(Measure)];
        CheckFairness("the exit", landing => landing.ToExit);
        CheckFairness("good loot", landing => landing.ToLoot);
        CheckFairness("the boss", landing => landing.ToBoss);
        CheckFairness("other squads", landing => landing.ToSquads);
        CheckContainers();
    }

    public IReadOnlyList<SpawnDistances> Landings { get; }

    public IReadOnlyList<string> Problems => _problems;

    /// <summary>How much a distance differs between the best and the worst spawn point, in percent of the mean.</summary>
    public int SpreadOf(Func<SpawnDistances, Fixed> distance)
    {
        var mean = Mean(Landings.Select(distance));
        return mean == 0 ? 0 : ((Landings.Max(distance) - Landings.Min(distance)) * 100 / mean).RoundToInt();
    }

    private SpawnDistances Measure(FixedVector2 spawn)
    {
        var loot = _map.Loot.Where(loot => loot.Type == LootPointType.Safe || loot.Amount > LootAmount.Medium)
            .Select(loot => WalkTo(spawn, new(loot.X, loot.Z))).Order().Take(4);
        return new SpawnDistances(
            spawn,
            _map.Exits.Select(exit => WalkTo(spawn, exit)).DefaultIfEmpty().Min(),
            Mean(loot),
            Mean(_map.Bosses.Select(boss => WalkTo(spawn, boss))),
            Mean(_map.Spawns.Where(other => other != spawn).Select(other => WalkTo(spawn, other)).Order().Take(3)));
    }

    /// <summary>How far players walk between two places. Into houses, they go through the nearest door.</summary>
    private Fixed WalkTo(FixedVector2 from, FixedVector2 to)
    {
        if (_baked.Mesh.Contains(to.XOY, NavMesh.NoRegion)) return Walk(_baked.Mesh, from, to);
        return _baked.Doors.Select(door => Walk(_baked.Mesh, from, door.Outside) + FixedVector2.Distance(door.Inside, to))
            .DefaultIfEmpty(Fixed.MaxValue).Min();
    }

    /// <summary>How far players walk over the mesh between two points. <c>Fixed.MaxValue</c>: there is no way.</summary>
    private Fixed Walk(NavMesh mesh, FixedVector2 from, FixedVector2 to)
    {
        _way.Clear();
        if (!mesh.TryFindNearest(from.XOY, out var place, NavMesh.NoRegion) || !mesh.TryFindNearest(to.XOY, out var end, NavMesh.NoRegion))
            return Fixed.MaxValue;
        if (!mesh.TryFindWay(place, end, _way)) return Fixed.MaxValue;

        Fixed length = 0;
        foreach (var corner in _way)
        {
            length += FixedVector3.Distance(place, corner);
            place = corner;
        }

        return length;
    }

    private void CheckFairness(string what, Func<SpawnDistances, Fixed> distance)
    {
        if (SpreadOf(distance) < WidestSpread) return;
        var worst = Landings.MaxBy(distance)!;
        _problems.Add(
            $"The way to {what} is unfair: {Landings.Min(distance).RoundToInt()} at best, "
            + $"{distance(worst).RoundToInt()} from {worst.Spawn}. Move one of them.");
    }

    /// <summary>Looks for a way that becomes much longer once all containers and devices are in place, since these are solid. Reports only the first
    /// one.</summary>
    private void CheckContainers()
    {
        var things = _map.Loot.Select(loot => new FixedVector2(loot.X, loot.Z)).Concat(_map.Interactables);
        var filled = _baked.BakeGround("filled", things.Where(thing => _baked.Mesh.Contains(thing.XOY, NavMesh.NoRegion))
            .Select(thing => Outline.Around(thing, Fixed.Ratio(11, 10))));
        foreach (var place in Squares(6).Where(place => filled.Contains(place.XOY, NavMesh.NoRegion)))
        {
            if (Walk(filled, default, place) <= Walk(_baked.Mesh, default, place) + LongestDetour) continue;
            _problems.Add($"Containers close the way to {place}. Move those around it.");
            return;
        }
    }

    private IEnumerable<FixedVector2> Squares(int step)
    {
        for (var x = -_map.Size.X / 2 + step; x < _map.Size.X / 2; x += step)
        {
            for (var z = -_map.Size.Y / 2 + step; z < _map.Size.Y / 2; z += step) yield return _map.Center + new FixedVector2(x, z);
        }
    }

    private static Fixed Mean(IEnumerable<Fixed> distances)
    {
        var all = distances.ToArray();
        return all.Length == 0 ? 0 : all.Aggregate((sum, distance) => sum + distance) / all.Length;
    }
}

/// <summary>How many units a squad walks from its spawn point to all that matters.</summary>
public sealed record SpawnDistances(FixedVector2 Spawn, Fixed ToExit, Fixed ToLoot, Fixed ToBoss, Fixed ToSquads);
