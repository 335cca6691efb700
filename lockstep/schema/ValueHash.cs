namespace Draskel.Lockstep;

/// Hashes that every process computes alike, unlike the runtime's own ones of texts and arrays.
public static class ValueHash
{
    public static int OfItems<T>(ReadOnlySpan<T> items) where T : unmanaged
    {
        var hash = 0;
        foreach (ref readonly var item in items) hash = unchecked((hash * 31) + item.GetHashCode());
        return hash;
    }

    /// Null counts as an empty text.
    public static int OfText(string? text)
    {
        var hash = 0;
        foreach (var unit in text.AsSpan()) hash = unchecked((hash * 31) + unit);
        return hash;
    }
}
