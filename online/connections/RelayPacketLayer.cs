using System.Buffers.Binary;
using System.Net;
using System.Security.Cryptography;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// The relay's end of all lines: it lets in what they have sealed, and greetings that open one. A client greets until it hears something under its
/// line's seal. A greeting opens a line if it is sealed with the number of the client's address; any other is answered with that number, which whoever
/// writes a foreign address on his packets never hears. The relay keeps nothing for that, however many ask.
///
/// Whoever reads along does hear it, and may greet from that address as himself. So an address can have several lines, and none disturbs another.
internal sealed class RelayPacketLayer(RelayConnections lines, Func<TimeSpan> now, Action<IPEndPoint, byte[]> answer) : PacketLayerBase(PacketSeal.Size)
{
    /// A number is good in the period in which it was told, and in the next one.
    private static readonly TimeSpan PeriodLength = TimeSpan.FromSeconds(10);

    /// No number is good for longer.
    public static readonly TimeSpan NumbersLast = 2 * PeriodLength;

    private readonly UInt128 _numbers = BinaryPrimitives.ReadUInt128LittleEndian(RandomNumberGenerator.GetBytes(16));

    /// From the server, for all its relays. Empty: none answers for the players. None: it hasn't told yet, and nobody gets in.
    public string? Secret { get; set; }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        var packet = data.AsSpan(0, length);
        length = 0;
        if (packet.Length <= PacketSeal.Size || (lines.Find(from, packet) ?? Greet(from, packet)) is not { } line) return;
        if (!line.Seal.TryTake(packet) || !lines.MaySay(line, packet[..^PacketSeal.Size])) return;
        length = packet.Length - PacketSeal.Size;

        // Usually the library has found its own end of the line already.
        if (!line.Equals(from)) from = line;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        if ((to as RelayConnection ?? lines.Find(to)) is not { } line) return;
        if (!lines.MayHear(line, length))
        {
            length = 0;
            return;
        }

        length += PacketSeal.Size;
        line.Seal.Close(data.AsSpan(offset, length));
        if (!line.Client.Equals(to)) to = line.Client;
    }

    /// None for whoever has yet to hear his number.
    private RelayConnection? Greet(IPEndPoint from, ReadOnlySpan<byte> packet)
    {
        if (Hello.Find(packet[..^PacketSeal.Size]) is not { } hello || Secret is not { } relays) return null;
        var (client, secret) = (new IPEndPoint(from.Address, from.Port), PacketSeal.SecretOf(hello.UserId, hello.Key, relays));
        var period = now().Ticks / PeriodLength.Ticks;
        foreach (var number in (ReadOnlySpan<ulong>)[NumberOf(client, period), NumberOf(client, period - 1)])
        {
            var seal = new PacketSeal(secret, hello.Line, number, isRelay: true);
            if (seal.Fits(packet)) return PacketContents.AskForConnection(packet) ? lines.Open(client, hello, secret, seal, RateLimitKey.Of(hello, client.Address, relays)) : null;
        }

        // Shorter than the question, or others could be flooded from here.
        var question = new PacketSeal(secret, hello.Line, ClientPacketLayer.NoNumber, isRelay: true);
        answer(new RelayConnection(client, client, hello, secret, question), BitConverter.GetBytes(NumberOf(client, period)));
        return null;
    }

    private ulong NumberOf(IPEndPoint address, long period)
    {
        Span<byte> place = stackalloc byte[26];
        address.Address.TryWriteBytes(place, out var length);
        BinaryPrimitives.WriteUInt16LittleEndian(place[length..], (ushort)address.Port);
        BinaryPrimitives.WriteInt64LittleEndian(place[(length + 2)..], period);
        return SipHash.Of(_numbers, place[..(length + 10)]);
    }
}
