using System.Security.Cryptography;
using System.Text;

namespace Draskel.Backend;

/// <summary>Random ids of players, squads, tickets and matches. Nobody can guess one.</summary>
public static class Ids
{
    public static string New() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Compares in constant time, so that the duration says nothing about the secret. An empty secret matches nothing.</summary>
    public static bool Knows(string shown, string secret) =>
        secret != "" && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(shown), Encoding.UTF8.GetBytes(secret));

    public static bool IsOne(string? text) => text is { Length: 32 } && text.All(char.IsAsciiHexDigitLower);
}
