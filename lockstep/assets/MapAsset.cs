namespace Draskel.Lockstep;

/// A map as the simulation sees it.
public sealed class MapAsset : Asset
{
    /// The entities that the map's designer placed. Other prototypes name them by their place in this list.
    public EntityPrototype[] Entities { get; init; } = [];

    /// What the client loads to show the map.
    public string SceneName { get; init; } = "";
}

[AssetReference(typeof(MapAsset))] public partial struct AssetRefMapAsset;
