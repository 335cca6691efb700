using System.Buffers.Binary;
using System.Net;
using System.Net.Sockets;

namespace Draskel.Online;

/// Whoever has a line and is in no room yet. It may be anybody, so they take no places from players.
internal sealed class Strangers<T> where T : notnull
{
    public const int Most = 1024;
    public const int MostOfOneNetwork = 16;

    /// The oldest one first.
    private readonly List<(T Who, ulong Network, TimeSpan Since)> _all = [];

    public int Count => _all.Count;

    public bool Contains(T who) => _all.Exists(stranger => stranger.Who.Equals(who));

    public bool HasRoomFor(IPAddress from)
    {
        var network = NetworkOf(from);
        return _all.Count(stranger => stranger.Network == network) < MostOfOneNetwork;
    }

    /// Gives back who has to go for him, if anybody: somebody from where most are, or a crowd could keep everybody else out.
    public IEnumerable<T> Add(T who, IPAddress from, TimeSpan now)
    {
        _all.Add((who, NetworkOf(from), now));
        if (_all.Count <= Most) return [];
        var crowd = _all.CountBy(static stranger => stranger.Network).MaxBy(static network => network.Value).Key;
        return Take(_all.FindIndex(stranger => stranger.Network == crowd), 1);
    }

    public void Remove(T who) => _all.RemoveAll(stranger => stranger.Who.Equals(who));

    /// Takes out all who came before then.
    public IEnumerable<T> TakeOlder(TimeSpan than) => Take(0, _all.TakeWhile(stranger => stranger.Since < than).Count());

    private T[] Take(int first, int count)
    {
        T[] taken = [.. _all.Skip(first).Take(count).Select(static stranger => stranger.Who)];
        _all.RemoveRange(first, count);
        return taken;
    }

    /// Who has one address of IPv6 has all that begin with the same 64 bits.
    private static ulong NetworkOf(IPAddress address)
    {
        Span<byte> bytes = stackalloc byte[16];
        if (address.IsIPv4MappedToIPv6) address = address.MapToIPv4();
        address.TryWriteBytes(bytes, out _);
        return address.AddressFamily == AddressFamily.InterNetwork ? BinaryPrimitives.ReadUInt32BigEndian(bytes) : BinaryPrimitives.ReadUInt64BigEndian(bytes);
    }
}
