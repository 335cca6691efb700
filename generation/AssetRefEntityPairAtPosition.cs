namespace Draskel.Generation;

/// <summary>A thing and where it is to stand.</summary>
public readonly record struct AssetRefEntityPairAtPosition(AssetGuid assetGUID, FixedVector3 position);

public static class AssetRefEntityPairAtPositionExtensions
{
    /// <summary>Lists each thing once, with all its places, in the order in which the things first occur.</summary>
    public static SpawnData<AssetGuid>[] ToSpawnData(this IEnumerable<AssetRefEntityPairAtPosition> list) =>
    [
        .. list.GroupBy(pair => pair.assetGUID)
            .Select(group => new SpawnData<AssetGuid> { Data = group.Key, Positions = [.. group.Select(pair => pair.position)] }),
    ];
}
