namespace Draskel.Simulation;

/// <summary>A map as its designer wrote it: one file for what players bump into and for what they see.
/// <para>X grows to the right and Z up the screen. Sizes are whole widths, not halves. Angles are degrees clockwise, seen from above.</para></summary>
[AssetFolder("maps", Nearest = true), ByName]
public sealed partial class MapDefinition : MapAsset, IChecked
{
    private BakedMap? _baked;

    public required FixedVector2 size;

    /// <summary>The map's centre.</summary>
    public FixedVector2 center;
    public required string biome;
    public Place[] places = [];

    public Block[] blocks = [];
    public Round[] rounds = [];

    /// <summary>Walls that stop feet, but neither bullets nor sight.</summary>
    public Block[] low = [];
    public House[] houses = [];
    public Box[] gates = [];

    public FixedVector2[] spawns = [];
    public FixedVector2[] exits = [];
    public Loot[] loot = [];

    /// <summary>Where gold pots and devices can stand. A raid uses some of these points: the first of them for pots, and the last ones for devices.</summary>
    public FixedVector2[] interactables = [];
    public FixedVector2[] bosses = [];
    public Entity[] entities = [];

    // Triggers, points, cameras and props are for the client's scene. The raid's rules don't use them.
    public Volume[] triggers = [];
    public Point[] points = [];
    public Point[] cameras = [];
    public Prop[] props = [];

    public override string SceneName => Name;
    public override EntityPrototype[] Entities => Baked.Entities;
    public override StaticCollider[] StaticColliders => Baked.Colliders;
    public override NavMesh[] NavMeshes => [Baked.Mesh];

    internal BakedMap Baked => _baked ?? throw new InvalidOperationException($"Map \"{Name}\" is used before all assets are loaded.");

    /// <summary>Bakes the map's ground. <c>more</c>: outlines of obstacles that stand on it besides the map's own.</summary>
    public NavMesh BakeGround(string name, IEnumerable<Outline> more) => Baked.BakeGround(name, more);

    /// <summary>Whether players can get from a spawn point to an exit without crossing the place.</summary>
    public bool CanBePassed(Volume place)
    {
        var outline = place.radius > 0 ? Outline.Around(place.at.XZ, place.radius) : Outline.Box(place.at.XZ, place.size.XZ, 0);
        var rest = BakeGround(place.name, [outline]);
        return spawns.Any(spawn => exits.Any(exit => rest.IslandAt(spawn.XOY) == rest.IslandAt(exit.XOY)));
    }

    public void Check(CheckReport report)
    {
        // The first map that is checked bakes all maps in parallel: one after the other would take too long.
        if (_baked == null)
        {
            Parallel.ForEach(report.Assets.All.OfType<MapDefinition>().Where(map => MapLimits.ProblemsOf(map).Count == 0),
                map => map._baked = new BakedMap(map, report.Assets));
        }

        if (_baked != null) new MapRules(this, report).Check();
        else foreach (var (field, text) in MapLimits.ProblemsOf(this)) report.Problem(field, text);
    }

    public override void Loaded(AssetDatabase assets)
    {
        _baked ??= new BakedMap(this, assets);
        assets.Add(Baked.Mesh);
    }
}
