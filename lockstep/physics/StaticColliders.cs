using System.Numerics;

namespace Draskel.Lockstep;

/// <summary>A map's own colliders, neighbours beside each other. Made once for each map and shared by all frames.</summary>
internal sealed class StaticColliders
{
    private const int BlockSize = 64;

    private readonly ColliderTable _table;

    /// <summary>For each block of 64 neighbours, what they cover together.</summary>
    private readonly ColliderTable _blocks;

    /// <summary>Which collider stands at each place of the table.</summary>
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

    /// <summary>Whether the query can find anything here, wherever it looks.</summary>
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

        // One more, for what the divisions cut off.
        _blocks.Put(word, 0, (minX + maxX) / 2, (minZ + maxZ) / 2, ((maxX - minX) / 2) + 1, ((maxZ - minZ) / 2) + 1);
    }

    /// <summary>The order of colliders in the table. Those in one square of the ground get numbers near each other, and so do squares side by side.
    /// Large ones come first: among small ones they would stretch a block over half of the map.</summary>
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
