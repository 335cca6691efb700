namespace Draskel.Simulation;

/// <summary>A map as its designer wrote it: one file for what players bump into and for what they see.
/// <para>X grows to the right and Z up the screen. Sizes are whole widths, not halves. Angles are degrees clockwise, seen from above.</para></summary>
[AssetFolder("maps", Nearest = true), ByName]
public sealed partial class MapDefinition : MapAsset, IChecked
{
    private BakedMap? _baked;

    public required FixedVector2 Size;

    /// <summary>The map's centre.</summary>
    public FixedVector2 Center;
    public required string Biome;
    public Place[] Places = [];

    public Block[] Blocks = [];
    public Round[] Rounds = [];

    /// <summary>Walls that stop feet, but neither bullets nor sight.</summary>
    public Block[] Low = [];
    public House[] Houses = [];
    public Box[] Gates = [];

    public FixedVector2[] Spawns = [];
    public FixedVector2[] Exits = [];
    public LootSpot[] Loot = [];

    /// <summary>Where gold pots and devices can stand. A raid uses some of these points: the first of them for pots, and the last ones for devices.</summary>
    public FixedVector2[] Interactables = [];
    public FixedVector2[] Bosses = [];
    public Entity[] Entities = [];

    // Triggers, points, cameras and props are for the client's scene. The raid's rules don't use them.
    public Volume[] Triggers = [];
    public Point[] Points = [];
    public Point[] Cameras = [];
    public Prop[] Props = [];

    public override string SceneName => Name;
    public override EntityPrototype[] EntityPrototypes => Baked.Entities;
    public override StaticCollider[] StaticColliders => Baked.Colliders;
    public override NavMesh[] NavMeshes => [Baked.Mesh];

    internal BakedMap Baked => _baked ?? throw new InvalidOperationException($"Map \"{Name}\" is used before all assets are loaded.");

    /// <summary>Bakes the map's ground. <c>more</c>: outlines of obstacles that stand on it besides the map's own.</summary>
    public NavMesh BakeGround(string name, IEnumerable<Outline> more) => Baked.BakeGround(name, more);

    /// <summary>Whether players can get from a spawn point to an exit without crossing the place.</summary>
    public bool CanBePassed(Volume place)
    {
        var outline = place.Radius > 0 ? Outline.Around(place.At.XZ, place.Radius) : Outline.Box(place.At.XZ, place.Size.XZ, 0);
        var rest = BakeGround(place.Name, [outline]);
        return Spawns.Any(spawn => Exits.Any(exit => rest.IslandAt(spawn.XOY) == rest.IslandAt(exit.XOY)));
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
