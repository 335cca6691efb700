using System.Collections.Concurrent;
using System.Security.Cryptography;

namespace Draskel.Backend;

/// <summary>The key that tells this server from all others. It is stored with the players, so all hosts of one database are one server, wherever it moves.</summary>
public sealed class ServerKey(Store store)
{
    private readonly ConcurrentDictionary<string, string> _proofs = [];
    private byte[]? _key;

    /// <summary>The public key, by which games recognise this server.</summary>
    public async Task<string> ReadName()
    {
        using var key = Open(await Read());
        return Convert.ToBase64String(key.ExportSubjectPublicKeyInfo());
    }

    /// <summary>Signs a certificate with the server's key. With that, games that get this certificate know that they have reached this server.</summary>
    public async Task<string> Prove(string certificate)
    {
        var known = await Read();
        return _proofs.GetOrAdd(certificate, _ =>
        {
            using var key = Open(known);
            return ServerProof.Write(key, certificate);
        });
    }

    /// <summary>The secret by which all relays recognise this server's players. It outlives the relays: a player who comes back to a raid that has ended
    /// with its relay must be notified of that.</summary>
    public async Task<string> ReadSecretOfRelays() => Convert.ToHexString(HMACSHA256.HashData(await Read(), "relays"u8));

    private async Task<byte[]> Read()
    {
        while (_key == null)
        {
            if (await store.Read("SELECT key FROM host_key", row => row.GetString(0)) is [var known]) _key = Convert.FromBase64String(known);
            else await Make();
        }
        return _key;
    }

    private async Task Make()
    {
        using var fresh = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        await store.Write("INSERT INTO host_key (id, key) VALUES (1, @key) ON CONFLICT DO NOTHING", ("key", Convert.ToBase64String(fresh.ExportPkcs8PrivateKey())));
    }

    private static ECDsa Open(byte[] known)
    {
        var key = ECDsa.Create();
        key.ImportPkcs8PrivateKey(known, out _);
        return key;
    }
}
