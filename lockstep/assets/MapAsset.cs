namespace Draskel.Lockstep;

/// A map as the simulation sees it.
[NotInPrototype]
public class MapAsset : Asset
{
    /// The entities that the map's designer placed. Other prototypes name them by their place in this list.
    public virtual EntityPrototype[] Entities { get; init; } = [];

    /// The parts that never move. Commands and clients name them by their place in this list.
    public virtual StaticCollider[] StaticColliders { get; init; } = [];

    /// The grounds on which agents walk. Each is an asset of its own too, named "MAP/NAME".
    public virtual NavMesh[] NavMeshes { get; init; } = [];

    /// What the client loads to show the map.
    public virtual string SceneName { get; init; } = "";

    // Threads may make it twice, with the same result.
    internal StaticColliders Colliders => field ??= new StaticColliders(StaticColliders);

    public NavMesh? FindNavMesh(string name) => Array.Find(NavMeshes, mesh => mesh.Name == $"{Name}/{name}");
}

[AssetReference(typeof(MapAsset))] public partial struct AssetRefMapAsset;
