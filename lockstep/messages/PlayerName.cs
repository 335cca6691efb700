using System.Buffers;

namespace Draskel.Lockstep;

/// How a player may be called.
public static class PlayerName
{
    private const int Shortest = 4, Longest = 20;

    private static readonly SearchValues<char> Letters =
        SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_ ");

    /// For whoever chooses one: nobody sees whether there are more blanks than one, or some at its ends.
    public static bool IsAllowed(ReadOnlySpan<char> name) =>
        IsReadable(name) && name[0] != ' ' && name[^1] != ' ' && !name.Contains("  ", StringComparison.Ordinal);

    /// What every font has, what nobody mistakes for a tag, and not only blanks. Some have been called so for long.
    public static bool IsReadable(ReadOnlySpan<char> name) =>
        name.Length is >= Shortest and <= Longest && !name.ContainsAnyExcept(Letters) && name.ContainsAnyExcept(' ');
}
