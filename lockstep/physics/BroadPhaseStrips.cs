using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Finds which of a few objects may be near a place on a large map. The ground is divided into strips along x, and also into strips along z. Each
/// strip has a bit for every object that reaches into it. An object may be near if it shares a strip of each kind with the place.</summary>
internal sealed class BroadPhaseStrips
{
    /// <summary>Strips are 2 units wide. After 256 units the same strips are used again. At worst, a search therefore also finds an object that is far
    /// away.</summary>
    private const int WidthBits = Fixed.FractionBits + 1;
    private const int Strips = 128;

    private readonly ulong[] _alongX = new ulong[Frame.MaxEntities / 64 * Strips];
    private readonly ulong[] _alongZ = new ulong[Frame.MaxEntities / 64 * Strips];

    public int Count { get; private set; }

    public void Clear()
    {
        var used = (Count + 63) / 64 * Strips;
        Array.Clear(_alongX, 0, used);
        Array.Clear(_alongZ, 0, used);
        Count = 0;
    }

    /// <summary>Adds an object. Objects are numbered in the order in which they are added.</summary>
    public void Add(FixedVector3 place, long reach)
    {
        Mark(_alongX, place.X.Raw, reach);
        Mark(_alongZ, place.Z.Raw, reach);
        Count++;
    }

    /// <summary>Which of 64 objects may be near the place, as a bit for each. <c>word</c>: 0 stands for the first 64 objects, 1 for the next 64, and so
    /// on.</summary>
    public ulong Near(FixedVector3 place, long reach, int word) =>
        Look(_alongX, place.X.Raw, reach, word) & Look(_alongZ, place.Z.Raw, reach, word);

    private void Mark(ulong[] strips, long place, long reach)
    {
        var last = LastOf(place, reach);
        for (var strip = (place - reach) >> WidthBits; strip <= last; strip++) strips[At(strip, Count >> 6)] |= 1UL << Count;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static ulong Look(ulong[] strips, long place, long reach, int word)
    {
        var found = 0UL;
        var last = LastOf(place, reach);
        for (var strip = (place - reach) >> WidthBits; strip <= last; strip++) found |= strips[At(strip, word)];
        return found;
    }

    /// <summary>The last strip that an object reaches into. It is limited, so that a very large object doesn't use the same strip twice.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static long LastOf(long place, long reach) =>
        Math.Min((place + reach) >> WidthBits, ((place - reach) >> WidthBits) + Strips - 1);

    private static int At(long strip, int word) => (word * Strips) + ((int)strip & (Strips - 1));
}
