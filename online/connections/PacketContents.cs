using System.Buffers.Binary;

namespace Draskel.Online;

/// <summary>Finds out of what kind a packet of the sockets' library is, and how many messages it holds.</summary>
internal static class PacketContents
{
    /// <summary>The sockets' library's numbers for kinds of packets: joined reliable messages, a request for a connection, a packet outside of any connection,
    /// and several packets in one.</summary>
    private const int CertainOnes = 2, Request = 6, Lineless = 9, Several = 13;

    /// <summary>How many bytes stand before reliable messages: their kind, number and channel.</summary>
    private const int CertainHead = 4;

    public static bool AskForConnection(ReadOnlySpan<byte> packet) => KindOf(packet) == Request;

    public static bool BelongToNoConnection(ReadOnlySpan<byte> packet) => KindOf(packet) == Lineless;

    /// <summary>Counts the messages in a packet, and adds one for each packet that holds several. The library splits such a packet, even within another packet.
    /// Each message in it costs as much work as one that comes alone.</summary>
    public static int Count(ReadOnlySpan<byte> packet)
    {
        var count = 1;
        var kind = KindOf(packet);
        if (kind is not (CertainOnes or Several)) return count;
        var rest = packet[Math.Min(kind == Several ? 1 : CertainHead, packet.Length)..];
        while (rest.Length > sizeof(ushort))
        {
            var length = BinaryPrimitives.ReadUInt16LittleEndian(rest);
            if (length == 0 || length > rest.Length - sizeof(ushort)) break;
            count += kind == Several ? Count(rest.Slice(sizeof(ushort), length)) : 1;
            rest = rest[(sizeof(ushort) + length)..];
        }

        return count;
    }

    private static int KindOf(ReadOnlySpan<byte> packet) => packet[0] & 0x1f;
}
