using System.Buffers.Binary;
using System.Net;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// The client's end of a line: seals what it sends, as soon as the relay has told it the number of its address, and hears only what the relay has sealed.
internal sealed class Caller(string secret, long time) : PacketLayerBase(Seal.Size)
{
    private IPEndPoint? _relay;
    private Seal? _seal;

    /// For whoever only wants to know whether somebody is there.
    public Action? Answered { get; init; }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        length -= Seal.Size;
        var last = length > 0 ? BinaryPrimitives.ReadUInt64LittleEndian(data.AsSpan(length)) : 0;
        if (length > 0 && _seal?.Of(data.AsSpan(0, length), isToRelay: false) == last) return;

        // The sockets' library puts one byte before the number.
        if (length == 1 && _seal == null && from.Equals(_relay))
        {
            _seal = new Seal(secret, time, last);
            Answered?.Invoke();
        }

        length = 0;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        _relay = to;
        BinaryPrimitives.WriteUInt64LittleEndian(data.AsSpan(offset + length), _seal?.Of(data.AsSpan(offset, length), isToRelay: true) ?? Seal.None);
        length += Seal.Size;
    }
}
