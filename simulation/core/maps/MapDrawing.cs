namespace Draskel.Simulation;

/// A map as its designer wrote it: one file for what players bump into and for what they see.
/// Places count x to the right and z up the screen, sizes are whole ones, turns are degrees clockwise from above.
[AssetFolder("maps", Nearest = true)]
public sealed class MapDrawing : MapAsset, IChecked
{
    private BakedMap? _baked;

    public required FixedVector2 size;

    /// The middle of the size.
    public FixedVector2 center;
    public required string biome;
    public MapPlace[] places = [];

    public MapBlock[] blocks = [];
    public MapRound[] rounds = [];

    /// Walls that stop feet, but neither bullets nor sight.
    public MapBlock[] low = [];
    public MapHouse[] houses = [];
    public MapBox[] gates = [];

    public FixedVector2[] spawns = [];
    public FixedVector2[] exits = [];
    public MapLoot[] loot = [];

    /// Pots stand on the first half of the list, devices on the second.
    public FixedVector2[] interactables = [];
    public FixedVector2[] bosses = [];
    public MapEntity[] entities = [];

    // For the client's scene.
    public MapBox[] triggers = [];
    public MapPoint[] points = [];
    public MapPoint[] cameras = [];
    public MapProp[] props = [];

    public override string SceneName => Name;
    public override EntityPrototype[] Entities => Baked.Entities;
    public override StaticCollider[] StaticColliders => Baked.Colliders;
    public override NavMesh[] NavMeshes => [Baked.Mesh];

    internal BakedMap Baked => _baked ?? throw new InvalidOperationException($"Map \"{Name}\" is used before all assets are loaded.");

    public void Check(CheckReport report)
    {
        // All maps at once, as each takes a core for a moment.
        if (_baked == null) Parallel.ForEach(report.Assets.All.OfType<MapDrawing>(), map => map._baked = new BakedMap(map, report.Assets));
        new MapRules(this, report).Check();
    }

    public override void Loaded(AssetDatabase assets)
    {
        _baked ??= new BakedMap(this, assets);
        assets.Add(Baked.Mesh);
    }
}

public struct MapPlace
{
    public string name;
    public Fixed x, z;
}

public struct MapBlock
{
    public Fixed x, z, width, depth;
    public int? yaw;
}

public struct MapRound
{
    public Fixed x, z, radius;
}

public struct MapHouse
{
    public Fixed x, z, width, depth;

    /// The sides with a door: N, S, E and W.
    public string doors;
}

public struct MapLoot
{
    public Fixed x, z;
    public LootPointType type;
    public LootAmount amount;
}

/// As a weight it decides on items and on guards.
public enum LootAmount { Small, Medium, Big, VeryBig }

/// An entity that is there from the start.
public struct MapEntity
{
    public required string prototype;
    public required FixedVector3 at;
    public Fixed yaw;

    /// Components that differ from the prototype's.
    public ComponentPrototype[]? set;
}

public struct MapBox
{
    public required string name;
    public required FixedVector3 at, size;
}

public struct MapPoint
{
    public required string name;
    public required FixedVector3 at;

    /// Of cameras, downward.
    public Fixed pitch;
}

/// A thing that is drawn: its footprint, or a factor on its own size twice.
public struct MapProp
{
    public string name;
    public Fixed x, z;
    public int yaw;
    public FixedVector2 size;
}
