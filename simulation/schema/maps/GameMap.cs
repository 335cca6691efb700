namespace Draskel.Simulation;

/// <summary>Marks the entity that stands for the map itself.</summary>
[Component]
public partial struct GameMap
{
    public MapSize MapSizeType;
    private readonly int _gap;
    public AssetRefMapConfig MapConfig;
    public FixedVector2 MapCenter;   // x and z
    public FixedVector2 MapSize;     // along x and z
    public MapLayout Layout;
}

public enum MapSize { Small, Medium, Big }

/// <summary>The places among which a raid's generator chooses.</summary>
[Record]
public partial struct MapLayout
{
    public HeapList<FixedVector3> Exits;
    public HeapList<FixedVector3> InteractableSpawn;
    public HeapList<LootSpawnPoint> ListSpawnLoot;
    public HeapList<FixedVector3> Spawns;
}

[Record]
public partial struct LootSpawnPoint
{
    public LootPointType Type;
    private readonly int _gap;
    public Fixed Weight;
    public FixedVector3 Position;
    public FixedVector3 Rotation;   // degrees
}

[AssetReference(typeof(MapConfig))] public partial struct AssetRefMapConfig;
