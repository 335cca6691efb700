using System.Buffers.Binary;
using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>A client's greeting, with which it asks for a connection. Anybody on the way can read it. <c>Connection</c>: the connection's id, a new one for each.</summary>
internal readonly record struct Hello(string UserId, Guid Key, string Version, Guid Connection)
{
    /// <summary>Greetings from other programs, and from clients with another protocol, are ignored.</summary>
    private const int Protocol = 0x4400 + BackendProtocol.Protocol;

    /// <summary>Writes the greeting, with its length at the end: the sockets' library puts bytes of its own before it, so the relay has to find its start from
    /// the end.</summary>
    public byte[] ToBytes()
    {
        var message = new MessageWriter().Begin(0).Short(Protocol).Text(UserId).Bytes(Key.ToByteArray()).Text(Version).Bytes(Connection.ToByteArray());
        return message.Short(message.Written.Length + 2).Written.ToArray();
    }

    /// <summary>Null: the packet doesn't end with a greeting.</summary>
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
        if (message.IsCorrupt || !message.IsAtEnd || protocol != Protocol) return null;
        return userId == "" || !UntrustedText.IsLine(userId) ? null : new Hello(userId, new Guid(key), version, new Guid(line));
    }
}
