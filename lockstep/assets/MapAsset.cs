namespace Draskel.Lockstep;

/// A map as the simulation sees it.
public sealed class MapAsset : Asset
{
    /// The entities that the map's designer placed. Other prototypes name them by their place in this list.
    public EntityPrototype[] Entities { get; init; } = [];

    /// The parts that never move. Commands and clients name them by their place in this list.
    public StaticCollider[] StaticColliders { get; init; } = [];

    /// What the client loads to show the map.
    public string SceneName { get; init; } = "";

    // Threads may make it twice, with the same result.
    internal StaticGrid Grid => field ??= new StaticGrid(StaticColliders);
}

[AssetReference(typeof(MapAsset))] public partial struct AssetRefMapAsset;
