using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// Finds who may be near, of a few things on a wide ground. That is cut into strips along both of its sides, and each strip has a bit
/// for every thing that reaches into it: near to a place is who shares strips with it both ways.
internal sealed class BroadPhaseStrips
{
    /// 2 units wide. After 256 units they begin anew, which at worst finds somebody far away.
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

    /// Things are numbered as they come.
    public void Add(FixedVector3 place, long reach)
    {
        Mark(_alongX, place.X.Raw, reach);
        Mark(_alongZ, place.Z.Raw, reach);
        Count++;
    }

    /// A bit for each of the word's 64 things.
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
        var (found, last) = (0UL, LastOf(place, reach));
        for (var strip = (place - reach) >> WidthBits; strip <= last; strip++) found |= strips[At(strip, word)];
        return found;
    }

    /// Once around is enough.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static long LastOf(long place, long reach) =>
        Math.Min((place + reach) >> WidthBits, ((place - reach) >> WidthBits) + Strips - 1);

    private static int At(long strip, int word) => (word * Strips) + ((int)strip & (Strips - 1));
}
