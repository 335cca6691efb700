using System.Security.Cryptography;

namespace Draskel.Backend;

/// Names of players, squads, tickets and matches. Nobody can guess one.
public static class Ids
{
    public static string New() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    public static bool IsOne(string? text) => text is { Length: 32 } && text.All(char.IsAsciiHexDigitLower);
}
