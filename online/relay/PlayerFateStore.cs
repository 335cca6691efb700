using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>Keeps what raids have left their players, by the raid's name and the player's secret. The results are kept for days after the rooms have closed,
/// for players who had no connection and ask later. If a raid's room has closed and no result is listed here, the raid counts as called off.</summary>
internal sealed class PlayerFateStore(int most = PlayerFateStore.Most)
{
    /// <summary>At most how many results are kept. They take some 50 MB. If there are more, the oldest are forgotten.</summary>
    private const int Most = 100_000;

    private readonly Dictionary<UInt128, byte[]> _known = [];

    /// <summary>The keys of <c>_known</c>, the oldest first.</summary>
    private readonly Queue<(UInt128 Who, TimeSpan Since)> _order = [];

    /// <summary>Null: nothing is known. Otherwise, the fate in the game's own format.</summary>
    public byte[]? Of(string raid, string secret) => _known.GetValueOrDefault(Key(raid, secret));

    public void Keep(string raid, string secret, byte[] fate, TimeSpan now)
    {
        var who = Key(raid, secret);
        if (_known.TryAdd(who, fate)) _order.Enqueue((who, now));
        while (_order.Count > most || now - _order.Peek().Since > ReconnectInformation.FateLifetime) _known.Remove(_order.Dequeue().Who);
    }

    /// <summary>A hash takes less memory than the texts would.</summary>
    private static UInt128 Key(string raid, string secret) =>
        BinaryPrimitives.ReadUInt128LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes($"{raid} {secret}")));
}
