using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// Ends each packet of one line with the line's name, the packet's number, and what only the line's two ends can work out. Whoever reads along can
/// write nothing into the line, say nothing again, nor open another one like it.
internal sealed class PacketSeal
{
    public const int Size = sizeof(uint) + NumberAndSeal;

    private const int NumberAndSeal = sizeof(uint) + sizeof(ulong);

    /// So many packets may overtake one. More than the sockets' library ever has under way.
    private const int MostOvertaking = 256;

    /// One for each way: else a packet could be sent back to whom it came from.
    private readonly UInt128 _own, _others;

    /// The newest packet for each remainder. None before the first one: the relay makes many seals only to compare.
    private uint[]? _heard;
    private uint _said;

    /// `line`: chosen by the client. `number`: told by the relay to the client's address.
    public PacketSeal(string secret, Guid line, ulong number, bool isRelay)
    {
        var keys = HMACSHA512.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes($"{line:N}{number}"));
        var (toRelay, toClient) = (BinaryPrimitives.ReadUInt128LittleEndian(keys), BinaryPrimitives.ReadUInt128LittleEndian(keys.AsSpan(16)));
        Name = BinaryPrimitives.ReadUInt32LittleEndian(keys.AsSpan(32));
        (_own, _others) = isRelay ? (toClient, toRelay) : (toRelay, toClient);
    }

    /// Tells the relay whose line a packet belongs to, among all from one address. Nobody else can choose the same one before it is used.
    public uint Name { get; }

    /// So many packets.
    public uint Said => _said;

    /// The name that a packet bears, whether it fits or not.
    public static uint NameOn(ReadOnlySpan<byte> packet) => BinaryPrimitives.ReadUInt32LittleEndian(packet[^Size..]);

    /// Fills the packet's end. For any thread: the sockets' library has several.
    public void Close(Span<byte> packet)
    {
        BinaryPrimitives.WriteUInt32LittleEndian(packet[^Size..], Name);
        BinaryPrimitives.WriteUInt32LittleEndian(packet[^NumberAndSeal..], Interlocked.Increment(ref _said));
        BinaryPrimitives.WriteUInt64LittleEndian(packet[^sizeof(ulong)..], SipHash.Of(_own, packet[..^sizeof(ulong)]));
    }

    /// The line's other end has said this, now or before.
    public bool Fits(ReadOnlySpan<byte> packet) =>
        packet.Length > Size && SipHash.Of(_others, packet[..^sizeof(ulong)]) == BinaryPrimitives.ReadUInt64LittleEndian(packet[^sizeof(ulong)..]);

    /// False for a packet that was there before. Only for one that fits.
    public bool TryTake(ReadOnlySpan<byte> packet)
    {
        var number = BinaryPrimitives.ReadUInt32LittleEndian(packet[^NumberAndSeal..]);
        ref var newest = ref (_heard ??= new uint[MostOvertaking])[number % MostOvertaking];
        if (number <= newest) return false;
        newest = number;
        return true;
    }

    /// A player's own, which he never says to a relay. `relays`: what the server has told its relays. Empty where none answers for the players:
    /// then his key is all that he has, and everybody on the way can read it.
    public static string SecretOf(string userId, Guid key, string relays) =>
        relays == "" ? $"{key:N}" : Convert.ToHexString(HMACSHA256.HashData(Encoding.UTF8.GetBytes(relays), Encoding.UTF8.GetBytes($"{key:N}{userId}")));
}
