using System.Buffers;

namespace Draskel.Lockstep;

/// <summary>The rules for players' names.</summary>
public static class PlayerName
{
    private const int Shortest = 4, Longest = 20;

    private static readonly SearchValues<char> Letters =
        SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_ ");

    /// <summary>Whether a player may choose this name. Blanks side by side or at the ends are refused, since nobody would see them.</summary>
    public static bool IsAllowed(ReadOnlySpan<char> name) =>
        IsReadable(name) && name[0] != ' ' && name[^1] != ' ' && !name.Contains("  ", StringComparison.Ordinal);

    /// <summary>Whether the name can be shown: all fonts have its letters, they can't be part of a formatting tag, and it isn't blank. This is less strict than
    /// <c>IsAllowed</c>: some players have old names that <c>IsAllowed</c> refuses.</summary>
    public static bool IsReadable(ReadOnlySpan<char> name) =>
        name.Length is >= Shortest and <= Longest && !name.ContainsAnyExcept(Letters) && name.ContainsAnyExcept(' ');
}
