using System.Buffers.Binary;

namespace Draskel.Lockstep;

/// <summary>Reads a message that may be cut or wrong: then it gives zeros, and <c>IsCorrupt</c> is true.</summary>
public ref struct MessageReader
{
    private ReadOnlySpan<byte> _left;

    public MessageReader(ReadOnlySpan<byte> message)
    {
        _left = message;
        Kind = (MessageKind)Byte();
    }

    public MessageKind Kind { get; }

    public bool IsCorrupt { get; private set; }

    public readonly bool IsAtEnd => _left.IsEmpty;

    public byte Byte()
    {
        var bytes = Bytes(1);
        return bytes.IsEmpty ? (byte)0 : bytes[0];
    }

    public short Short()
    {
        var bytes = Bytes(2);
        return bytes.IsEmpty ? (short)0 : BinaryPrimitives.ReadInt16LittleEndian(bytes);
    }

    public int Tick()
    {
        var bytes = Bytes(3);
        return bytes.IsEmpty ? 0 : bytes[0] | (bytes[1] << 8) | (bytes[2] << 16);
    }

    public ulong Long()
    {
        var bytes = Bytes(8);
        return bytes.IsEmpty ? 0 : BinaryPrimitives.ReadUInt64LittleEndian(bytes);
    }

    public string Text() => UntrustedText.Plain(System.Text.Encoding.UTF8.GetString(Bytes(Byte())));

    public ReadOnlySpan<byte> Bytes(int count)
    {
        if (count > _left.Length)
        {
            IsCorrupt = true;
            _left = default;
            return default;
        }

        var bytes = _left[..count];
        _left = _left[count..];
        return bytes;
    }

    /// <summary>What the message still holds.</summary>
    public ReadOnlySpan<byte> Rest()
    {
        var rest = _left;
        _left = default;
        return rest;
    }
}
