using System.Buffers.Binary;
using Draskel.Lockstep;

namespace Draskel.Online;

/// What a client says when it asks for a connection. Anybody on the way can read it. `Time`: of two greetings from one address the newer one counts.
internal readonly record struct Hello(string UserId, Guid Key, string Version, long Time)
{
    /// Other programs, and clients that speak another way, are refused by it.
    private const int Protocol = 0x4400 + Wire.Protocol;

    /// Its length stands at its end: the sockets' library puts words of its own before it.
    public byte[] ToBytes()
    {
        var message = new MessageWriter().Begin(0).Short(Protocol).Text(UserId).Bytes(Key.ToByteArray()).Text(Version).Long((ulong)Time);
        return message.Short(message.Written.Length + 2).Written.ToArray();
    }

    /// None for a packet that doesn't end with a greeting.
    public static Hello? Find(ReadOnlySpan<byte> packet)
    {
        var length = packet.Length < 2 ? 0 : BinaryPrimitives.ReadUInt16LittleEndian(packet[^2..]);
        return length == 0 || length > packet.Length ? null : Read(packet[^length..], out _);
    }

    /// None for bytes that aren't a greeting. Rest: what follows it.
    public static Hello? Read(ReadOnlySpan<byte> bytes, out ReadOnlySpan<byte> rest)
    {
        var message = new MessageReader(bytes);
        var protocol = message.Short();
        var userId = message.Text();
        var key = message.Bytes(16);
        var (version, time, _) = (message.Text(), (long)message.Long(), message.Short());
        rest = message.Rest();
        return message.IsCorrupt || protocol != Protocol || userId == "" ? null : new Hello(userId, new Guid(key), version, time);
    }
}
