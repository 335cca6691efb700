namespace Draskel.Lockstep;

/// <summary>A map as the simulation sees it.</summary>
[NotInPrototype]
public class MapAsset : Asset
{
    /// <summary>The entities that the map's designer placed. Their prototypes refer to each other by the index in this list (see <c>MapEntityId</c>).</summary>
    public virtual EntityPrototype[] EntityPrototypes { get; init; } = [];

    /// <summary>The map's colliders that never move. Commands and clients refer to them by the index in this list.</summary>
    public virtual StaticCollider[] StaticColliders { get; init; } = [];

    /// <summary>The grounds on which agents walk. Each is an asset of its own too, named "MAP/NAME".</summary>
    public virtual NavMesh[] NavMeshes { get; init; } = [];

    /// <summary>The scene that the client loads to show the map.</summary>
    public virtual string SceneName { get; init; } = "";

    // Made at the first use. Two threads may do this at the same time, with the same result.
    internal StaticColliders Colliders => field ??= new StaticColliders(StaticColliders);

    public NavMesh? FindNavMesh(string name) => Array.Find(NavMeshes, mesh => mesh.Name == $"{Name}/{name}");
}

[AssetReference(typeof(MapAsset))] public partial struct AssetRefMapAsset;
