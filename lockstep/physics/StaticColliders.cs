using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>All colliders of a map that never move, sorted so that neighbours are next to each other. They are prepared once for each map, and all frames share
/// them.</summary>
internal sealed class StaticColliders
{
    private const int BlockSize = 64;

    private readonly ColliderTable _table;

    /// <summary>The common bounds of each block of 64 neighbouring colliders, so that a query can skip whole blocks.</summary>
    private readonly ColliderTable _blocks;

    /// <summary>The number of the collider at each place of <c>_table</c>.</summary>
    private readonly int[] _order;

    public StaticColliders(StaticCollider[] colliders)
    {
        All = colliders;
        Shapes = [.. colliders.Select(collider => new PlacedShape(collider))];
        InitiallyOff = new ulong[(colliders.Length + 63) / 64];
        for (var i = 0; i < colliders.Length; i++)
        {
            if (!colliders[i].Enabled) InitiallyOff[i >> 6] |= 1UL << i;
        }

        _order = [.. Enumerable.Range(0, colliders.Length).Where(i => !Shapes[i].IsEmpty).OrderBy(Neighbourhood).ThenBy(i => i)];
        var words = (_order.Length + BlockSize - 1) / BlockSize;
        _table = new ColliderTable(words);
        _blocks = new ColliderTable((words + 63) / 64);
        for (var word = 0; word < words; word++) Fill(word);
    }

    public StaticCollider[] All { get; }
    public PlacedShape[] Shapes { get; }
    public ulong[] InitiallyOff { get; }

    /// <summary>Whether the map has any colliders of the kinds that the query asks for.</summary>
    public bool Has(in QueryFilter filter) => (_table.UsedKinds & filter.OfMap) != 0;

    /// <summary>Adds the colliders that may touch the box to <c>found</c>. Their numbers follow those of all entities.</summary>
    public void Find(in QueryBounds box, ulong kinds, int[] found, ref int count)
    {
        kinds &= _table.UsedKinds;
        if (kinds == 0) return;

        for (var group = 0; group < _blocks.Words; group++)
        {
            for (var blocks = _blocks.Touching(box, group, _blocks.OfKinds(1, group)); blocks != 0; blocks &= blocks - 1)
            {
                var word = (group * 64) + BitOperations.TrailingZeroCount(blocks);
                for (var near = _table.Touching(box, word, _table.OfKinds(kinds, word)); near != 0; near &= near - 1)
                    found[count++] = Frame.MaxEntities + _order[(word * 64) + BitOperations.TrailingZeroCount(near)];
            }
        }
    }

    private void Fill(int word)
    {
        var (minX, maxX, minZ, maxZ) = (long.MaxValue, long.MinValue, long.MaxValue, long.MinValue);
        for (var place = word * BlockSize; place < Math.Min(_order.Length, (word + 1) * BlockSize); place++)
        {
            var collider = All[_order[place]];
            var centre = Shapes[_order[place]].Centre;
            var reach = Shapes[_order[place]].Reach;
            _table.Put(place, QueryFilter.KindOf(collider.Layer, collider.IsTrigger), centre.X.Raw, centre.Z.Raw, reach.X.Raw, reach.Z.Raw);
            (minX, maxX) = (Math.Min(minX, centre.X.Raw - reach.X.Raw), Math.Max(maxX, centre.X.Raw + reach.X.Raw));
            (minZ, maxZ) = (Math.Min(minZ, centre.Z.Raw - reach.Z.Raw), Math.Max(maxZ, centre.Z.Raw + reach.Z.Raw));
        }

        // Half of each size is rounded down, so one is added to keep the block large enough.
        _blocks.Put(word, 0, (minX + maxX) / 2, (minZ + maxZ) / 2, ((maxX - minX) / 2) + 1, ((maxZ - minZ) / 2) + 1);
    }

    /// <summary>The key by which colliders are sorted. Colliders in the same square of the ground have the same key, and those in neighbouring squares mostly
    /// have similar ones. Large colliders come first: scattered among small ones, they would make many blocks as large as half of the map.</summary>
    private long Neighbourhood(int index)
    {
        const int squareBits = 3 + Fixed.FractionBits;
        var (centre, reach) = (Shapes[index].Centre, Shapes[index].Reach);
        if (Fixed.Max(reach.X, reach.Z) > 8) return -1;

        var (x, z) = ((uint)(centre.X.Raw >> squareBits) + 0x8000, (uint)(centre.Z.Raw >> squareBits) + 0x8000);
        var result = 0L;
        for (var bit = 0; bit < 16; bit++) result |= (long)((x >> bit & 1) | ((z >> bit & 1) << 1)) << (2 * bit);
        return result;
    }
}
