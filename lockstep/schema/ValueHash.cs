namespace Draskel.Lockstep;

/// <summary>Hashes that every process computes alike, unlike the runtime's own ones of texts and arrays.</summary>
public static class ValueHash
{
    public static int OfItems<T>(ReadOnlySpan<T> items) where T : unmanaged
    {
        var hash = 0;
        foreach (ref readonly var item in items) hash = unchecked((hash * 31) + item.GetHashCode());
        return hash;
    }

    /// <summary>Null counts as an empty text.</summary>
    public static int OfText(string? text)
    {
        var hash = 0;
        foreach (var unit in text.AsSpan()) hash = unchecked((hash * 31) + unit);
        return hash;
    }
}
