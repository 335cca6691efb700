using System.Buffers.Binary;

namespace Draskel.Lockstep;

/// <summary>Puts a message together in a buffer that it uses again and again.</summary>
public sealed class MessageWriter
{
    private byte[] _bytes = new byte[1500];
    private int _length;

    /// <summary>The message that was written. Valid until the next <c>Begin</c>.</summary>
    public ReadOnlySpan<byte> Written => _bytes.AsSpan(0, _length);

    public MessageWriter Begin(MessageKind kind)
    {
        _length = 0;
        return Byte((byte)kind);
    }

    public MessageWriter Byte(int value)
    {
        Room(1)[0] = (byte)value;
        return this;
    }

    public MessageWriter Short(int value)
    {
        BinaryPrimitives.WriteInt16LittleEndian(Room(2), (short)value);
        return this;
    }

    /// <summary>Writes a tick's number in 24 bits, which last for more than three days.</summary>
    public MessageWriter Tick(int tick)
    {
        var room = Room(3);
        room[0] = (byte)tick;
        room[1] = (byte)(tick >> 8);
        room[2] = (byte)(tick >> 16);
        return this;
    }

    public MessageWriter Long(ulong value)
    {
        BinaryPrimitives.WriteUInt64LittleEndian(Room(8), value);
        return this;
    }

    /// <summary>Writes a short text, such as a name. It is cut off after 255 bytes of UTF-8.</summary>
    public MessageWriter Text(string text)
    {
        var bytes = System.Text.Encoding.UTF8.GetBytes(text);
        var length = Math.Min(bytes.Length, 255);
        return Byte(length).Bytes(bytes.AsSpan(0, length));
    }

    /// <summary>Writes bytes without their length. They have to be the end of the message, or their length must be known to the reader.</summary>
    public MessageWriter Bytes(ReadOnlySpan<byte> bytes)
    {
        bytes.CopyTo(Room(bytes.Length));
        return this;
    }

    /// <summary>Adds this many bytes, which the caller has to fill in at once.</summary>
    public Span<byte> Room(int bytes)
    {
        if (_length + bytes > _bytes.Length) Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, _length + bytes));
        _length += bytes;
        return _bytes.AsSpan(_length - bytes, bytes);
    }

    /// <summary>Removes this many bytes from the end of the message: the caller had asked <c>Room</c> for more than it needed.</summary>
    public void Shorten(int bytes) => _length -= bytes;
}
