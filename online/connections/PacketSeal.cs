using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// <summary>Ends each packet of one connection with the connection's name, the packet's number, and an authentication code. If a server vouches for the
/// players, only the two ends can compute this code: see <c>SecretOf</c>. Then an attacker who reads along can't write into the connection, send a packet
/// again, or open a connection in the player's name.</summary>
internal sealed class PacketSeal
{
    public const int Size = sizeof(uint) + NumberAndSeal;

    private const int NumberAndSeal = sizeof(uint) + sizeof(ulong);

    /// <summary>How many packets may overtake one before it is dropped as old. If it was a reliable one, the sockets' library sends it again.</summary>
    private const int MostOvertaking = 256;

    /// <summary>A key for each direction. Otherwise, a packet could be sent back to its own sender.</summary>
    private readonly UInt128 _own, _others;

    /// <summary>The numbers of the newest packets received, at the index <c>number % MostOvertaking</c>. Null until the first packet arrives: the relay makes
    /// many seals only to see whether a greeting fits them, and those need no array.</summary>
    private uint[]? _newest;
    private uint _sealed;

    /// <summary><c>connection</c>: the connection's id, chosen by the client. <c>number</c>: the one that the relay has sent to the client's address.</summary>
    public PacketSeal(string secret, Guid connection, ulong number, bool isRelay)
    {
        var keys = HMACSHA512.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes($"{connection:N}{number}"));
        var (toRelay, toClient) = (BinaryPrimitives.ReadUInt128LittleEndian(keys), BinaryPrimitives.ReadUInt128LittleEndian(keys.AsSpan(16)));
        Name = BinaryPrimitives.ReadUInt32LittleEndian(keys.AsSpan(32));
        (_own, _others) = isRelay ? (toClient, toRelay) : (toRelay, toClient);
    }

    /// <summary>Tells the relay which of all connections from one address a packet belongs to. The name is computed from the player's secret, so another player
    /// can't find it out and take it first.</summary>
    public uint Name { get; }

    /// <summary>How many packets it has sealed.</summary>
    public uint SealedCount => _sealed;

    /// <summary>The name on a packet, whether its seal fits or not.</summary>
    public static uint NameOn(ReadOnlySpan<byte> packet) => BinaryPrimitives.ReadUInt32LittleEndian(packet[^Size..]);

    /// <summary>Seals a packet: fills its last <c>Size</c> bytes. For any thread, since the sockets' library has several.</summary>
    public void Close(Span<byte> packet)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(packet[^Size..], Name);
        BinaryPrimitives.WriteUInt32LittleEndian(packet[^NumberAndSeal..], Interlocked.Increment(ref _sealed));
        BinaryPrimitives.WriteUInt64LittleEndian(packet[^sizeof(ulong)..], SipHash.Of(_own, packet[..^sizeof(ulong)]));
    }

    /// <summary>Whether the connection's other end has sealed this packet, now or earlier.</summary>
    public bool Fits(ReadOnlySpan<byte> packet)
    {
        if (packet.Length <= Size) return false;
        var code = BinaryPrimitives.ReadUInt64LittleEndian(packet[^sizeof(ulong)..]);
        return SipHash.Of(_others, packet[..^sizeof(ulong)]) == code;
    }

    /// <summary>False: the packet has come before, or is too old to tell. Call this only if <c>Fits</c> is true for the packet.</summary>
    public bool TryTake(ReadOnlySpan<byte> packet)
    {
        var number = BinaryPrimitives.ReadUInt32LittleEndian(packet[^NumberAndSeal..]);
        ref var newest = ref (_newest ??= new uint[MostOvertaking])[number % MostOvertaking];
        if (number <= newest) return false;
        newest = number;
        return true;
    }

    /// <summary>Computes the secret of a player's connections. <c>relays</c>: the secret that the server has given its relays. With it, the player's secret is
    /// never sent to a relay. Empty: no server vouches for the players. Then the secret is only the player's key, which anybody between him and the relay can
    /// read.</summary>
    public static string SecretOf(string userId, Guid key, string relays)
    {
        if (relays == "") return $"{key:N}";
        var player = Encoding.UTF8.GetBytes($"{key:N}{userId}");
        return Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(relays), player));
    }
}
