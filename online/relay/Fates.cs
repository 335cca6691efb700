using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// What raids have left their players, by the raid's name and the player's secret. It outlives the rooms by days: whoever had no line asks when he has
/// one again. A raid of which nothing is known was called off.
internal sealed class Fates(int most = Fates.Most)
{
    /// They take some 50 MB. No relay has so many in a week, unless somebody makes them up: then the oldest are forgotten.
    private const int Most = 100_000;

    private readonly Dictionary<UInt128, byte[]> _known = [];

    /// Each once, the oldest first.
    private readonly Queue<(UInt128 Who, TimeSpan Since)> _order = [];

    /// In the game's own words.
    public byte[]? Of(string raid, string secret) => _known.GetValueOrDefault(Key(raid, secret));

    public void Keep(string raid, string secret, byte[] fate, TimeSpan now)
    {
        var who = Key(raid, secret);
        if (_known.TryAdd(who, fate)) _order.Enqueue((who, now));
        while (_order.Count > most || now - _order.Peek().Since > ReconnectInformation.Memory) _known.Remove(_order.Dequeue().Who);
    }

    /// A quarter of what the texts would take.
    private static UInt128 Key(string raid, string secret) =>
        BinaryPrimitives.ReadUInt128LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes($"{raid} {secret}")));
}
