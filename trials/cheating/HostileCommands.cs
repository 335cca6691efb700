using System.Reflection;
using Draskel.Lockstep;
using Draskel.Simulation;
using Draskel.Trials.Wire;

namespace Draskel.Trials.Cheating;

/// <summary>Commands and players' data as a changed client would make them: mostly about entities and items that exist, often with values at the
/// limits.</summary>
public sealed class HostileCommands(Frame frame, int seed) : Samples(seed)
{
    private static readonly int[] OddNumbers = [int.MinValue, -1, 0, 0, 1, 2, 5, 100, 60_000, int.MaxValue];
    private static readonly Fixed[] OddFractions = [Fixed.MinValue, -1000, -1, 0, 0, Fixed.Half, 1, 2, 1000, Fixed.MaxValue];

    private readonly Dictionary<Type, AssetGuid[]> _assets = [];

    protected override object Make(Type type)
    {
        if (Random.Next(10) == 0) return base.Make(type);
        if (type == typeof(EntityHandle)) return AnyEntity();
        if (type == typeof(int)) return Random.Next(2) == 0 ? AnyItem() : One(OddNumbers);
        if (type == typeof(ushort)) return (ushort)One(OddNumbers);
        if (type == typeof(bool)) return Random.Next(2) == 0;
        if (type == typeof(Fixed)) return One(OddFractions);
        if (type == typeof(FixedVector3)) return PlaceOf(AnyEntity());
        if (type == typeof(string)) return NameOf(AnyEntity());
        if (type.IsEnum) return One([.. Enum.GetValues(type).Cast<object>()]);
        if (type.GetCustomAttribute<AssetReferenceAttribute>() is { Asset: var kind })
            return Activator.CreateInstance(type, One(AssetsOf(kind)))!;
        return base.Make(type);
    }

    /// <summary>Any entity: other players, their boxes and pockets, enemies, ways out, or the cheat himself. In half of all cases only players are
    /// considered.</summary>
    private EntityHandle AnyEntity()
    {
        var chosen = EntityHandle.None;
        var seen = 0;
        var wantsPlayer = Random.Next(2) == 0;
        foreach (var entity in frame.Each())
        {
            if (wantsPlayer && !frame.Has<PlayerLink>(entity)) continue;
            if (Random.Next(++seen) == 0) chosen = entity;
        }

        return chosen;
    }

    private int AnyItem()
    {
        var chosen = 0;
        var seen = 0;
        foreach (var entity in frame.Each<Inventory>())
        {
            foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(entity).InventoryItems))
            {
                if (Random.Next(++seen) == 0) chosen = item.InstanceId;
            }
        }

        return chosen;
    }

    private FixedVector3 PlaceOf(EntityHandle entity) => frame.TryGet(entity, out Transform3D there) ? there.Position : default;

    private string NameOf(EntityHandle entity) => frame.TryGet(entity, out PlayerLink link) ? link.UserId.ToString() : "";

    private AssetGuid[] AssetsOf(Type kind)
    {
        if (!_assets.TryGetValue(kind, out var known))
            _assets[kind] = known = [.. frame.Context.Assets.All.Where(kind.IsInstanceOfType).Select(asset => asset.Id), default];
        return known;
    }

    private T One<T>(T[] all) => all[Random.Next(all.Length)];
}
