using Draskel.Engine.Models;
using Draskel.Engine.Rendering;
using Draskel.Engine.Shapes;

namespace Draskel.Engine.Maps;

/// <summary>All shapes of a map, not yet on the graphics card. Any thread may build it.</summary>
public sealed class BuiltMap
{
    public BuiltMap(MapFile map, MeshLibrary meshes)
    {
        var biome = meshes.Biomes[map.Biome].Build();
        (Light, Area, Cover) = (biome.Light, map.Area, map.Cover);
        Backdrop = new(meshes);
        biome.Backdrop?.Invoke(Backdrop.Solid, map.Area);
        Blocks = MapBlocks.Build(map, new(map, biome, meshes.Props), meshes);
        Gates = map.Gates.ToDictionary(gate => gate.Name, gate => gate.Build(meshes.NewShape()));
    }

    public Lighting Light { get; }
    public Footprint Area { get; }
    public IReadOnlyList<Footprint> Cover { get; }
    public MapBlock[] Blocks { get; }

    /// <summary>What low cameras see far behind the map.</summary>
    public MapBlock Backdrop { get; }
    public Dictionary<string, ShapeBuilder> Gates { get; }
}
