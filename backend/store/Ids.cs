using System.Security.Cryptography;
using System.Text;

namespace Draskel.Backend;

/// Names of players, squads, tickets and matches. Nobody can guess one.
public static class Ids
{
    public static string New() => RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// Takes equally long wherever the two differ. Nobody knows a secret that is empty.
    public static bool Knows(string shown, string secret) =>
        secret != "" && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(shown), Encoding.UTF8.GetBytes(secret));

    public static bool IsOne(string? text) => text is { Length: 32 } && text.All(char.IsAsciiHexDigitLower);
}
