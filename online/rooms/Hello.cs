using Draskel.Lockstep;

namespace Draskel.Online;

/// What a client says when it asks for a connection.
internal readonly record struct Hello(string UserId, Guid Key, string Version, string Token)
{
    /// Other programs, and clients that speak another way, are refused by it.
    private const int Protocol = 0x4400 + Wire.Protocol;

    public byte[] ToBytes() =>
        new MessageWriter().Begin(0).Short(Protocol).Text(UserId).Bytes(Key.ToByteArray()).Text(Version).Text(Token).Written.ToArray();

    /// None for bytes that aren't a greeting.
    public static Hello? Read(ReadOnlySpan<byte> bytes)
    {
        var message = new MessageReader(bytes);
        var protocol = message.Short();
        var userId = message.Text();
        var key = message.Bytes(16);
        var (version, token) = (message.Text(), message.Text());
        return message.IsCorrupt || protocol != Protocol || userId == "" ? null : new Hello(userId, new Guid(key), version, token);
    }
}
