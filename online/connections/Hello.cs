using System.Buffers.Binary;
using Draskel.Lockstep;

namespace Draskel.Online;

/// What a client says when it asks for a connection. Anybody on the way can read it. `Line`: chosen anew for each one.
internal readonly record struct Hello(string UserId, Guid Key, string Version, Guid Line)
{
    /// Other programs, and clients that speak another way, are refused by it.
    private const int Protocol = 0x4400 + Wire.Protocol;

    /// Its length stands at its end: the sockets' library puts words of its own before it.
    public byte[] ToBytes()
    {
        var message = new MessageWriter().Begin(0).Short(Protocol).Text(UserId).Bytes(Key.ToByteArray()).Text(Version).Bytes(Line.ToByteArray());
        return message.Short(message.Written.Length + 2).Written.ToArray();
    }

    /// None for a packet that doesn't end with a greeting.
    public static Hello? Find(ReadOnlySpan<byte> packet)
    {
        var length = packet.Length < 2 ? 0 : BinaryPrimitives.ReadUInt16LittleEndian(packet[^2..]);
        return length == 0 || length > packet.Length ? null : Read(new MessageReader(packet[^length..]));
    }

    private static Hello? Read(MessageReader message)
    {
        var protocol = message.Short();
        var userId = message.Text();
        var key = message.Bytes(16);
        var version = message.Text();
        var line = message.Bytes(16);
        message.Short();
        return message.IsCorrupt || !message.IsAtEnd || protocol != Protocol || userId == "" || !ForeignText.IsLine(userId)
            ? null : new Hello(userId, new Guid(key), version, new Guid(line));
    }
}
