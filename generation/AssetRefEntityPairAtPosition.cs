namespace Draskel.Generation;

/// <summary>An entity that is placed on the map, and its position.</summary>
public readonly record struct AssetRefEntityPairAtPosition(AssetGuid AssetGuid, FixedVector3 Position);

public static class AssetRefEntityPairAtPositionExtensions
{
    /// <summary>Groups the list by entity: each entity is listed once, with all its positions, in the order in which the entities first occur.</summary>
    public static SpawnData<AssetGuid>[] ToSpawnData(this IEnumerable<AssetRefEntityPairAtPosition> list) =>
    [
        .. list.GroupBy(pair => pair.AssetGuid)
            .Select(group => new SpawnData<AssetGuid> { Data = group.Key, Positions = [.. group.Select(pair => pair.Position)] }),
    ];
}
