using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>The id by which a server knows a player, in place of an account with a password. Each server knows him by another one, so the person who runs it can't log
/// in as his players elsewhere.</summary>
internal static class PlayerId
{
    public static string At(string server, string secret) =>
        Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(server)));

    /// <summary>Servers only keep this hash of an id.</summary>
    public static string HashOf(string id) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(id)));
}

/// <summary>The id that older games showed to all servers, encrypted for one server. With it the server finds the account that the player had there before.
/// Only a server that has kept the id's hash can read it, and only the server for which it is meant can use it.</summary>
internal sealed record FormerId(string Beginning, string Hidden)
{
    private const int Length = 8, MostHidden = 256;

    public bool IsSound => Hidden.Length <= MostHidden && Beginning.Length == Length && Beginning.All(char.IsAsciiHexDigitUpper);

    public static FormerId Hide(string former, string server, string id)
    {
        var hash = PlayerId.HashOf(former);
        return new(hash[..Length], Convert.ToBase64String(Mix(Encoding.UTF8.GetBytes(former), hash, server, id)));
    }

    /// <summary>Whether the hidden id has this hash, and was hidden for this server and the player's new id there.</summary>
    public bool Opens(string hash, string server, string id)
    {
        var hidden = new byte[Hidden.Length];
        return Convert.TryFromBase64String(Hidden, hidden, out var length) && length > 0 &&
            PlayerId.HashOf(Encoding.UTF8.GetString(Mix(hidden[..length], hash, server, id))) == hash;
    }

    /// <summary>Encrypts a text, or decrypts an encrypted one.</summary>
    private static byte[] Mix(byte[] text, string hash, string server, string id)
    {
        var mask = HKDF.DeriveKey(HashAlgorithmName.SHA256, Encoding.ASCII.GetBytes(hash), text.Length, info: Encoding.UTF8.GetBytes($"{server} {id}"));
        for (var i = 0; i < mask.Length; i++) mask[i] ^= text[i];
        return mask;
    }
}
