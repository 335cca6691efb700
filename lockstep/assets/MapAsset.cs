namespace Draskel.Lockstep;

/// <summary>A map as the simulation sees it.</summary>
[NotInPrototype]
public class MapAsset : Asset
{
    /// <summary>The entities that the map's designer placed. Other prototypes name them by their place in this list.</summary>
    public virtual EntityPrototype[] Entities { get; init; } = [];

    /// <summary>The parts that never move. Commands and clients name them by their place in this list.</summary>
    public virtual StaticCollider[] StaticColliders { get; init; } = [];

    /// <summary>The grounds on which agents walk. Each is an asset of its own too, named "MAP/NAME".</summary>
    public virtual NavMesh[] NavMeshes { get; init; } = [];

    /// <summary>What the client loads to show the map.</summary>
    public virtual string SceneName { get; init; } = "";

    // Threads may make it twice, with the same result.
    internal StaticColliders Colliders => field ??= new StaticColliders(StaticColliders);

    public NavMesh? FindNavMesh(string name) => Array.Find(NavMeshes, mesh => mesh.Name == $"{Name}/{name}");
}

[AssetReference(typeof(MapAsset))] public partial struct AssetRefMapAsset;
