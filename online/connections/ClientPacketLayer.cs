using System.Buffers.Binary;
using System.Net;
using LiteNetLib.Layers;

namespace Draskel.Online;

/// The client's end of a line: seals what it sends, and hears only what the relay has sealed.
internal sealed class ClientPacketLayer(string secret, Guid line) : PacketLayerBase(PacketSeal.Size)
{
    /// Under its seal the relay only tells numbers.
    public const ulong NoNumber = 0;

    /// After so many greetings another number counts, too: the relay may have begun anew. They go out every tenth of a second.
    private const int MostGreetings = 10;

    /// The sockets' library may keep a whole packet's room for each message, however short.
    private const int RoomForMessage = 1500;

    private readonly PacketSeal _question = new(secret, line, NoNumber, isRelay: false);
    private PacketSeal? _seal;
    private ulong _number;
    private bool _isOpen;
    private PacketSeal? _doubt;
    private int _waiting;

    /// Bytes of memory for what the game hasn't looked at yet. All beyond that is lost, as on a bad line.
    public int MostWaiting { get; set; } = int.MaxValue;

    /// Since the last doubt the relay has spoken, though not on this line.
    public bool IsRelayThere { get; private set; }

    /// What to greet with when nothing comes any more. `line`: new each time, or somebody could say an old answer again.
    public void Doubt(Guid line) => (_doubt, IsRelayThere) = (new PacketSeal(secret, line, NoNumber, isRelay: false), false);

    /// The game looks at all that has come.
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
        else if (_doubt?.Fits(packet) == true) IsRelayThere = true;
        else if (!_isOpen && _question.Fits(packet)) Take(BinaryPrimitives.ReadUInt64LittleEndian(packet[^(PacketSeal.Size + sizeof(ulong))..]));
    }

    public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length)
    {
        length += PacketSeal.Size;
        var packet = data.AsSpan(offset, length);
        var seal = PacketContents.BelongToNoLine(packet) ? _doubt : _seal;
        (seal ?? _question).Close(packet);
    }

    /// The library takes packets in on a thread of its own, also while the game loads.
    private bool HasRoomFor(ReadOnlySpan<byte> packet)
    {
        if (Volatile.Read(ref _waiting) >= MostWaiting) return false;
        Interlocked.Add(ref _waiting, PacketContents.Count(packet) * RoomForMessage);
        return true;
    }

    private void Take(ulong number)
    {
        if (number == _number || _seal?.Said < MostGreetings) return;
        (_number, _seal) = (number, new PacketSeal(secret, line, number, isRelay: false));
    }
}
