using System.Buffers.Binary;
using System.Net;
using System.Security.Cryptography;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// <summary>The relay's end of all connections. It lets in packets that their clients have sealed, and greetings that open a connection. A client repeats its
/// greeting until it receives a packet that is sealed for its connection.
/// <para>A greeting opens a connection if it is sealed with the number that the relay has given the client's address. Any other greeting is answered with that
/// number. A client that forges its address never gets the answer. The relay stores nothing for these answers, however many clients ask.</para>
/// <para>An attacker who can read a client's packets does get the number, and can open a connection from the same address in his own name. So an address can
/// have several connections, and none disturbs another.</para></summary>
internal sealed class RelayPacketLayer(RelayConnections connections, Func<TimeSpan> now, Action<IPEndPoint, byte[]> answer)
    : PacketLayerBase(PacketSeal.Size)
{
    /// <summary>The relay sends each client's address a number to greet with. It is valid in the period in which it was sent, and in the next one.</summary>
    private static readonly TimeSpan PeriodLength = TimeSpan.FromSeconds(10);

    /// <summary>How long a number is valid at most.</summary>
    public static readonly TimeSpan NumbersLast = 2 * PeriodLength;

    private readonly UInt128 _numbers = BinaryPrimitives.ReadUInt128LittleEndian(RandomNumberGenerator.GetBytes(16));

    /// <summary>The secret that the server gives all its relays. Empty: no server vouches for the players. Null: the server hasn't given it yet, and nobody gets in.</summary>
    public string? Secret { get; set; }

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        var packet = data.AsSpan(0, length);
        length = 0;
        if (packet.Length <= PacketSeal.Size || (connections.Find(from, packet) ?? Greet(from, packet)) is not { } connection) return;
        if (!connection.Seal.TryTake(packet) || !connections.MayClientSend(connection, packet[..^PacketSeal.Size])) return;
        length = packet.Length - PacketSeal.Size;

        // The library may know the connection by a made-up address. Usually `from` is already the address that it knows, and stays.
        if (!connection.Equals(from)) from = connection;
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        if ((to as RelayConnection ?? connections.Find(to)) is not { } connection) return;
        if (!connections.MaySendToClient(connection, length))
        {
            length = 0;
            return;
        }

        length += PacketSeal.Size;
        connection.Seal.Close(data.AsSpan(offset, length));
        if (!connection.Client.Equals(to)) to = connection.Client;
    }

    /// <summary>Handles a packet that belongs to no open connection. Null: it opens none either. If the client doesn't know its number yet, the number is sent
    /// to it.</summary>
    private RelayConnection? Greet(IPEndPoint from, ReadOnlySpan<byte> packet)
    {
        if (Hello.Find(packet[..^PacketSeal.Size]) is not { } hello || Secret is not { } relays) return null;
        var client = new IPEndPoint(from.Address, from.Port);
        var secret = PacketSeal.SecretOf(hello.UserId, hello.Key, relays);
        var period = now().Ticks / PeriodLength.Ticks;
        foreach (var number in (ReadOnlySpan<ulong>)[NumberOf(client, period), NumberOf(client, period - 1)])
        {
            var seal = new PacketSeal(secret, hello.Connection, number, isRelay: true);
            if (!seal.Fits(packet)) continue;
            if (!PacketContents.AskForConnection(packet)) return null;
            return connections.Open(client, hello, secret, seal, RateLimitKey.Of(hello, client.Address, relays));
        }

        // The answer is shorter than the greeting. Otherwise, an attacker could forge a victim's address and let the relay flood it.
        var question = new PacketSeal(secret, hello.Connection, ClientPacketLayer.NoNumber, isRelay: true);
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
