using System.Buffers.Binary;
using System.Text;
using System.Text.Unicode;

namespace Draskel.Lockstep;

/// <summary>Writes or reads values. The same code does both, so the order is always the same.
/// <para>Data from another machine may be cut off or wrong. The stream then gives zeros from that point on, and <c>IsCorrupt</c> is true. Reading never throws
/// an exception.</para></summary>
public sealed class BitStream
{
    private byte[] _bytes;
    private int _bits;
    private readonly int _end;

    private BitStream(byte[] bytes, int end, bool writing)
    {
        _bytes = bytes;
        _end = end;
        IsWriting = writing;
    }

    public static BitStream Write() => new(new byte[256], 0, writing: true);

    public static BitStream Read(ReadOnlySpan<byte> bytes) => new(bytes.ToArray(), bytes.Length * 8, writing: false);

    public bool IsWriting { get; }
    public bool IsReading => !IsWriting;

    /// <summary>True: the stream has ended too early, or contained an impossible value.</summary>
    public bool IsCorrupt { get; private set; }

    /// <summary>Whole bytes that are still to be read.</summary>
    public int BytesLeft => IsWriting ? 0 : (_end - _bits) / 8;

    public byte[] ToArray() => _bytes[..((_bits + 7) / 8)];

    /// <summary>Called when the rest of the stream can't mean anything.</summary>
    public void MarkCorrupt()
    {
        IsCorrupt = true;
        if (IsReading) _bits = _end;
    }

    public void Serialize(ref bool value)
    {
        var bit = value ? 1UL : 0;
        Serialize(ref bit, 1);
        value = bit != 0;
    }

    public void Serialize(ref byte value)
    {
        ulong bits = value;
        Serialize(ref bits, 8);
        value = (byte)bits;
    }

    public void Serialize(ref short value)
    {
        ulong bits = (ushort)value;
        Serialize(ref bits, 16);
        value = (short)bits;
    }

    public void Serialize(ref ushort value)
    {
        ulong bits = value;
        Serialize(ref bits, 16);
        value = (ushort)bits;
    }

    public void Serialize(ref int value)
    {
        ulong bits = (uint)value;
        Serialize(ref bits, 32);
        value = (int)bits;
    }

    public void Serialize(ref uint value)
    {
        ulong bits = value;
        Serialize(ref bits, 32);
        value = (uint)bits;
    }

    public void Serialize(ref long value)
    {
        var bits = (ulong)value;
        Serialize(ref bits, 64);
        value = (long)bits;
    }

    public void Serialize(ref ulong value) => Serialize(ref value, 64);

    /// <summary>Writes or reads the lowest <c>bits</c> bits of a number.</summary>
    public void Serialize(ref ulong value, int bits)
    {
        if (IsWriting) WriteBits(value, bits);
        else value = ReadBits(bits);
    }

    /// <summary>Writes or reads a value of an enumeration. If the enumeration doesn't name the number that was read, the stream is corrupt: no rule can handle
    /// such a value.</summary>
    public void Serialize<TEnum>(ref TEnum value) where TEnum : unmanaged, Enum
    {
        var number = Convert.ToInt32(value);
        Serialize(ref number);
        value = (TEnum)Enum.ToObject(typeof(TEnum), number);
        if (IsWriting || Enum.IsDefined(value)) return;
        MarkCorrupt();
        value = default;
    }

    public void Serialize(ref Bool32 value)
    {
        bool flag = value;
        Serialize(ref flag);
        value = flag;
    }

    public void Serialize(ref Fixed value)
    {
        var raw = value.Raw;
        Serialize(ref raw);
        value = Fixed.FromRaw(raw);
    }

    public void Serialize(ref FixedVector2 value)
    {
        Serialize(ref value.X);
        Serialize(ref value.Y);
    }

    public void Serialize(ref FixedVector3 value)
    {
        Serialize(ref value.X);
        Serialize(ref value.Y);
        Serialize(ref value.Z);
    }

    public void Serialize(ref FixedQuaternion value)
    {
        Serialize(ref value.X);
        Serialize(ref value.Y);
        Serialize(ref value.Z);
        Serialize(ref value.W);
    }

    public void Serialize(ref EntityHandle value)
    {
        var (index, version) = (value.Index, value.Version);
        Serialize(ref index);
        Serialize(ref version);
        value = new EntityHandle(index, version);
    }

    public void Serialize(ref PlayerHandle value)
    {
        var slot = value.Slot;
        Serialize(ref slot);
        value = PlayerHandle.OfSlot(slot);
    }

    public void Serialize(ref AssetGuid value)
    {
        var id = value.Value;
        Serialize(ref id);
        value = new AssetGuid(id);
    }

    /// <summary>Writes or reads a text: a bit that says whether it isn't null, 16 bits for the length, then UTF-8. A text that was read may come from any
    /// machine, so formatting tags are removed.</summary>
    public void Serialize(ref string? value)
    {
        var present = value != null;
        Serialize(ref present);
        if (!present)
        {
            value = null;
            return;
        }

        var text = IsWriting ? Encoding.UTF8.GetBytes(value!) : [];
        if (text.Length > ushort.MaxValue) throw new ArgumentException($"A text of {text.Length} bytes is too long to be sent.");
        var length = (ushort)text.Length;
        Serialize(ref length);
        SerializeRaw(ref text, length);
        if (IsWriting) return;

        // Refuses invalid UTF-8: decoding would replace it with longer characters, and the text could become too long to be sent on.
        if (!Utf8.IsValid(text)) MarkCorrupt();
        value = IsCorrupt ? "" : UntrustedText.Plain(Encoding.UTF8.GetString(text));
    }

    /// <summary>Writes or reads bytes: 32 bits for their number, then the bytes.</summary>
    public void Serialize(ref byte[]? value)
    {
        value ??= [];
        var length = value.Length;
        Serialize(ref length);
        SerializeRaw(ref value, length);
    }

    /// <summary>Writes or reads the number of elements that follow. If the rest of the stream is too short for so many, the stream is corrupt. Otherwise, a
    /// wrong number could make a peer reserve memory for elements that never come.</summary>
    public int SerializeCount(int count, int smallestElementBits = 8)
    {
        Serialize(ref count);
        if (IsWriting || (count >= 0 && (long)count * smallestElementBits <= _end - _bits)) return count;
        MarkCorrupt();
        return 0;
    }

    private void SerializeRaw(ref byte[] bytes, int length)
    {
        if (IsReading)
        {
            if (length < 0 || (long)length * 8 > _end - _bits)
            {
                MarkCorrupt();
                bytes = [];
                return;
            }

            bytes = new byte[length];
        }

        if ((_bits & 7) == 0)
        {
            CopyWhole(bytes);
            return;
        }

        for (var i = 0; i < length; i++) Serialize(ref bytes[i]);
    }

    private void CopyWhole(byte[] bytes)
    {
        var at = _bits / 8;
        _bits += bytes.Length * 8;
        if (IsReading)
        {
            _bytes.AsSpan(at, bytes.Length).CopyTo(bytes);
            return;
        }

        if (at + bytes.Length + 16 > _bytes.Length) Array.Resize(ref _bytes, Math.Max(_bytes.Length * 2, at + bytes.Length + 16));
        bytes.CopyTo(_bytes, at);
    }

    private void WriteBits(ulong value, int count)
    {
        if ((_bits + 64 + 7) / 8 + 1 >= _bytes.Length) Array.Resize(ref _bytes, _bytes.Length * 2);
        while (count > 0)
        {
            var offset = _bits & 7;
            var take = Math.Min(8 - offset, count);
            _bytes[_bits >> 3] |= (byte)((value & ((1UL << take) - 1)) << offset);
            value >>= take;
            _bits += take;
            count -= take;
        }
    }

    private ulong ReadBits(int count)
    {
        if (_bits + count > _end)
        {
            MarkCorrupt();
            return 0;
        }

        if ((_bits & 7) == 0 && count == 64)
        {
            var whole = BinaryPrimitives.ReadUInt64LittleEndian(_bytes.AsSpan(_bits >> 3));
            _bits += 64;
            return whole;
        }

        ulong value = 0;
        for (var done = 0; done < count;)
        {
            var offset = _bits & 7;
            var take = Math.Min(8 - offset, count - done);
            value |= (ulong)((_bytes[_bits >> 3] >> offset) & ((1 << take) - 1)) << done;
            _bits += take;
            done += take;
        }

        return value;
    }
}
