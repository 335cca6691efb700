using System.Numerics;
using Draskel.Engine.Models;
using Draskel.Engine.Props;
using Draskel.Engine.Rendering;

namespace Draskel.Engine.Maps;

/// <summary>What a prop may ask about its surroundings.</summary>
public sealed class PropSurroundings
{
    /// <summary>How far a flat prop lies above another one that it overlaps, so that the lower one doesn't show through. <c>PieceHeight</c>: the same for two
    /// props of one name, such as the pieces of a path. It is smaller, because many of these can overlap.</summary>
    private const float LevelHeight = .010f, PieceHeight = .002f;

    private readonly MapFile _map;
    private readonly Dictionary<MapProp, float> _levels = [];
    private readonly ILookup<string, MapProp> _byName;
    private readonly Footprint[] _doorsteps;

    public PropSurroundings(MapFile map, Biome biome, Catalogue<PropAttribute, BuildProp> props)
    {
        _map = map;
        _doorsteps = [.. map.Houses.SelectMany(static house => house.Doorsteps())];
        Biome = biome;
        MapProp[] flat = [.. map.Props.Where(prop => props[prop.Name].Info.Flat)];
        _byName = flat.ToLookup(prop => prop.Name);
        for (var i = 0; i < flat.Length; i++)
        {
            var prop = flat[i];
            var below = flat.Take(i).Where(other => Ground(prop).Overlaps(Ground(other)));
            _levels[prop] = below.Select(other => _levels[other] + (other.Name == prop.Name ? PieceHeight : LevelHeight))
                .Append(LevelHeight).Max();
        }
    }

    public Biome Biome { get; }

    /// <summary>The height at which a flat prop lies: on all those that it overlaps and that stand before it in the file.</summary>
    public float Level(MapProp prop) => _levels.GetValueOrDefault(prop);

    /// <summary>The height just above all flat props at this place.</summary>
    public float HighestLevel(Vector3 at) =>
        LevelHeight + _levels.Where(entry => Ground(entry.Key).Holds(at.X, at.Z)).Select(entry => entry.Value).DefaultIfEmpty().Max();

    public bool IsShared(MapProp prop, Vector3 at) =>
        _byName[prop.Name].Any(other => other != prop && Ground(other).Holds(at.X, at.Z));

    /// <summary>Whether the ground is bare at this place: without flat props, cover and doorsteps.</summary>
    public bool IsBare(Vector3 at) =>
        !_levels.Keys.Any(prop => Ground(prop).Holds(at.X, at.Z)) && !_map.Cover.Concat(_doorsteps).Any(cover => cover.Holds(at.X, at.Z));

    public string Doors(MapProp prop) =>
        _map.Houses.First(house => house.Walls.X == prop.X && house.Walls.Z == prop.Z).Doors;

    private static Footprint Ground(MapProp prop) => new(prop.X, prop.Z, prop.Size.X, prop.Size.Y, prop.Yaw);
}
