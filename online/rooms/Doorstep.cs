using System.Buffers.Binary;
using System.Net;
using System.Security.Cryptography;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// Lets in only packets that end with the number of the address they come from. Who asks is told his; whoever writes a foreign address on
/// his packets never hears it. The relay keeps nothing for that, however many ask.
internal sealed class Doorstep(Action<IPEndPoint, byte[]> answer) : PacketLayerBase(OwnNumber.Size)
{
    private readonly byte[] _secret = RandomNumberGenerator.GetBytes(32);

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        length -= OwnNumber.Size;
        var isPacket = length > 0;
        var given = isPacket ? BinaryPrimitives.ReadUInt64LittleEndian(data.AsSpan(length)) : 0;
        if (isPacket && (given == OwnNumber.Unknown || given != NumberOf(from)))
        {
            // No longer than the question, or others could be flooded from here.
            if (given == OwnNumber.Unknown) answer(from, BitConverter.GetBytes(NumberOf(from)));
            isPacket = false;
        }

        if (!isPacket) length = 0;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length) { }

    private ulong NumberOf(IPEndPoint address)
    {
        Span<byte> place = stackalloc byte[18];
        address.Address.TryWriteBytes(place, out var length);
        BinaryPrimitives.WriteUInt16LittleEndian(place[length..], (ushort)address.Port);
        Span<byte> hash = stackalloc byte[HMACSHA256.HashSizeInBytes];
        HMACSHA256.HashData(_secret, place[..(length + 2)], hash);
        return Math.Max(BinaryPrimitives.ReadUInt64LittleEndian(hash), 1);
    }
}

/// Ends a client's packets with the number that the relay has told it.
internal sealed class OwnNumber() : PacketLayerBase(Size)
{
    public const int Size = 8;

    /// Stands there until the relay has answered, and asks for it.
    public const ulong Unknown = 0;

    public ulong Value { get; set; }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length) { }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        BinaryPrimitives.WriteUInt64LittleEndian(data.AsSpan(offset + length), Value);
        length += Size;
    }
}
