using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;

namespace Draskel.Lockstep;

/// <summary>The kinds and bounds of many colliders, stored so that four are compared at once. Each collider has an index, its place. 64 places are a word, with
/// a bit for each.</summary>
internal sealed class ColliderTable(int words)
{
    private const int Kinds = 64;
    private const byte NoKind = Kinds;
    private const int SidesInWord = 256;

    /// <summary>The bounds on the ground. For each group of four places, there are four lowest x, four highest x, four lowest z and four highest z.</summary>
    private readonly int[] _sides = new int[words * SidesInWord];

    /// <summary>For each word, and for each kind of collider, a bit for each place that has this kind.</summary>
    private readonly ulong[] _byKind = new ulong[words * Kinds];
    private readonly byte[] _kinds = Enumerable.Repeat(NoKind, words * 64).ToArray();

    public int Words => words;

    /// <summary>A bit for each kind that any collider has had since the table was made.</summary>
    public ulong UsedKinds { get; private set; }

    public void Put(int place, int kind, long x, long z, long reachX, long reachZ)
    {
        Remove(place);
        _kinds[place] = (byte)kind;
        _byKind[((place >> 6) * Kinds) + kind] |= 1UL << place;
        UsedKinds |= 1UL << kind;

        var sides = _sides.AsSpan(((place >> 2) * 16) + (place & 3));
        sides[0] = QueryBounds.Coarse(x - reachX);
        sides[4] = QueryBounds.Coarse(x + reachX);
        sides[8] = QueryBounds.Coarse(z - reachZ);
        sides[12] = QueryBounds.Coarse(z + reachZ);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public void Remove(int place)
    {
        if (_kinds[place] == NoKind) return;
        _byKind[((place >> 6) * Kinds) + _kinds[place]] &= ~(1UL << place);
        _kinds[place] = NoKind;
    }

    /// <summary>The word's colliders of certain kinds.</summary>
    public ulong OfKinds(ulong kinds, int word)
    {
        var all = 0UL;
        for (; kinds != 0; kinds &= kinds - 1) all |= _byKind[(word * Kinds) + BitOperations.TrailingZeroCount(kinds)];
        return all;
    }

    /// <summary>Which of these places have a collider whose bounds overlap the box.</summary>
    public ulong Touching(in QueryBounds box, int word, ulong places)
    {
        var touching = 0UL;
        for (var left = places; left != 0;)
        {
            // Most queries ask for few places, so only the groups of four that have one are compared.
            var first = BitOperations.TrailingZeroCount(left) & ~3;
            left &= ~(15UL << first);
            var sides = MemoryMarshal.Cast<int, Vector128<int>>(_sides.AsSpan((word * SidesInWord) + (first * 4), 16));
            var isApart = Vector128.GreaterThan(sides[0], box.MaxX) | Vector128.LessThan(sides[1], box.MinX)
                | Vector128.GreaterThan(sides[2], box.MaxZ) | Vector128.LessThan(sides[3], box.MinZ);
            touching |= (ulong)(~isApart).ExtractMostSignificantBits() << first;
        }

        return touching & places;
    }
}
