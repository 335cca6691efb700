using System.Buffers.Binary;
using System.Net;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// <summary>The client's end of a connection: seals what it sends, and lets in only what the relay has sealed.</summary>
internal sealed class ClientPacketLayer(string secret, Guid connection) : PacketLayerBase(PacketSeal.Size)
{
    /// <summary>The number with which greetings are sealed when the client uses no number from the relay: its first greetings, and those of <c>Doubt</c>. The
    /// relay's answers to them are sealed with it, too, and bring the number for the client's address.</summary>
    public const ulong NoNumber = 0;

    /// <summary>How many greetings the client sends with one number before it accepts another number: the relay may have restarted, and no longer know the
    /// first one. Greetings go out every tenth of a second.</summary>
    private const int MostGreetings = 10;

    /// <summary>How many bytes of memory a message may take: the sockets' library may keep a whole packet's buffer for it, however short it is.</summary>
    private const int RoomForMessage = 1500;

    private readonly PacketSeal _question = new(secret, connection, NoNumber, isRelay: false);
    private PacketSeal? _seal;
    private ulong _number;
    private bool _isOpen;
    private PacketSeal? _doubt;
    private int _waiting;

    /// <summary>At most how many bytes of memory may be taken by messages that the game hasn't read yet. Packets beyond that are dropped, as on a bad connection.</summary>
    public int MostWaiting { get; set; } = int.MaxValue;

    /// <summary>The relay has answered since the last <c>Doubt</c>. So it is there, even if this connection is dead.</summary>
    public bool IsRelayThere { get; private set; }

    /// <summary>Prepares a greeting that asks whether the relay is still there, for when nothing comes any more. <c>connection</c>: a new id each time. Otherwise, an attacker
    /// could send an old answer again.</summary>
    public void Doubt(Guid connection)
    {
        _doubt = new PacketSeal(secret, connection, NoNumber, isRelay: false);
        IsRelayThere = false;
    }

    /// <summary>Resets the count of waiting messages, since the game now reads all of them.</summary>
    public void Empty() => Volatile.Write(ref _waiting, 0);

    public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
    {
        var packet = data.AsSpan(0, length);
        length = 0;
        if (_seal?.Fits(packet) == true)
        {
            _isOpen = true;
            if (_seal.TryTake(packet) && HasRoomFor(packet[..^PacketSeal.Size])) length = packet.Length - PacketSeal.Size;
        }
        else if (_doubt?.Fits(packet) == true)
        {
            IsRelayThere = true;
        }
        else if (!_isOpen && _question.Fits(packet))
        {
            var number = packet[^(PacketSeal.Size + sizeof(ulong))..];
            Take(BinaryPrimitives.ReadUInt64LittleEndian(number));
        }
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        length += PacketSeal.Size;
        var packet = data.AsSpan(offset, length);
        var seal = PacketContents.BelongToNoConnection(packet) ? _doubt : _seal;
        (seal ?? _question).Close(packet);
    }

    /// <summary>Counts a received packet's messages. False: too many messages wait for the game already, and the packet is dropped. They pile up while the game
    /// loads, since the library receives packets on a thread of its own.</summary>
    private bool HasRoomFor(ReadOnlySpan<byte> packet)
    {
        if (Volatile.Read(ref _waiting) >= MostWaiting) return false;
        Interlocked.Add(ref _waiting, PacketContents.Count(packet) * RoomForMessage);
        return true;
    }

    private void Take(ulong number)
    {
        if (number == _number || _seal?.SealedCount < MostGreetings) return;
        _number = number;
        _seal = new PacketSeal(secret, connection, number, isRelay: false);
    }
}
