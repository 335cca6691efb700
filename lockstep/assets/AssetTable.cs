using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>A hash table of assets. It has to be fast: rules look up thousands of assets in a tick. Ids are hashes already, so the last bits of an id say where
/// in the table it is.</summary>
internal sealed class AssetTable
{
    /// <summary>The id of each asset in <c>_assets</c>, at the same place as there. 0: the place is free. If an id's own place is taken by another id, it is
    /// stored in the next free one.</summary>
    private long[] _ids = new long[16];
    private Asset?[] _assets = new Asset?[16];
    private int _count;

    public Asset? Find(long id)
    {
        var place = PlaceOf(id);
        return _ids[place] == 0 ? null : _assets[place];
    }

    public void Add(Asset asset)
    {
        if (++_count * 2 > _ids.Length) Enlarge();
        Put(asset.Id.Value, asset);
    }

    public void Clear()
    {
        Array.Clear(_ids);
        Array.Clear(_assets);
        _count = 0;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private int PlaceOf(long id)
    {
        var place = (int)id & (_ids.Length - 1);
        while (_ids[place] != id && _ids[place] != 0) place = (place + 1) & (_ids.Length - 1);
        return place;
    }

    private void Put(long id, Asset asset)
    {
        var place = PlaceOf(id);
        _ids[place] = id;
        _assets[place] = asset;
    }

    private void Enlarge()
    {
        var ids = _ids;
        var assets = _assets;
        _ids = new long[ids.Length * 2];
        _assets = new Asset?[ids.Length * 2];
        for (var i = 0; i < ids.Length; i++)
        {
            if (assets[i] is { } asset) Put(ids[i], asset);
        }
    }
}
