using System.Buffers;

namespace Draskel.Lockstep;

/// <summary>How a player may be called.</summary>
public static class PlayerName
{
    private const int Shortest = 4, Longest = 20;

    private static readonly SearchValues<char> Letters =
        SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_ ");

    /// <summary>Whether a player may choose this name. Blanks side by side or at the ends are refused, since nobody would see them.</summary>
    public static bool IsAllowed(ReadOnlySpan<char> name) =>
        IsReadable(name) && name[0] != ' ' && name[^1] != ' ' && !name.Contains("  ", StringComparison.Ordinal);

    /// <summary>Whether the name has only letters that every font has and that can't be part of a tag, and isn't blank. Some players have had names
    /// for long that <c>IsAllowed</c> refuses.</summary>
    public static bool IsReadable(ReadOnlySpan<char> name) =>
        name.Length is >= Shortest and <= Longest && !name.ContainsAnyExcept(Letters) && name.ContainsAnyExcept(' ');
}
