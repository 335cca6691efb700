using System.Buffers;

namespace Draskel.Lockstep;

/// How a player may be called: what every font has, what nobody mistakes for a tag, and not only blanks.
public static class PlayerName
{
    private const int Shortest = 4, Longest = 20;

    private static readonly SearchValues<char> Letters =
        SearchValues.Create("abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_ ");

    public static bool IsAllowed(ReadOnlySpan<char> name) =>
        name.Length is >= Shortest and <= Longest && !name.ContainsAnyExcept(Letters) && name.ContainsAnyExcept(' ');
}
