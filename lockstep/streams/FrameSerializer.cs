namespace Draskel.Lockstep;

/// Walks over records field by field: the generator writes one call for each field. What happens to the fields is up to the walker.
public abstract class FrameSerializer
{
    /// Sixteen-bit values.
    public abstract void Field(string name, ref short value);
    public abstract void Field(string name, ref ushort value);
    public abstract void Field(string name, ref int value);
    public abstract void Field(string name, ref uint value);
    public abstract void Field(string name, ref long value);
    public abstract void Field(string name, ref ulong value);

    public virtual void Field(string name, ref Fixed value)
    {
        var raw = value.Raw;
        Field(name, ref raw);
        value = Fixed.FromRaw(raw);
    }

    public virtual void Field(string name, ref LayerMask value)
    {
        var bits = value.Bits;
        Field(name, ref bits);
        value = new LayerMask(bits);
    }

    public abstract void Field(string name, ref Bool32 value);
    public abstract void Field(string name, ref FixedVector2 value);
    public abstract void Field(string name, ref FixedVector3 value);
    public abstract void Field(string name, ref FixedQuaternion value);
    public abstract void Field(string name, ref EntityHandle value);
    public abstract void Field(string name, ref PlayerHandle value);
    public abstract void Field(string name, ref AssetGuid value);
    public abstract void Enumeration<T>(string name, ref T value) where T : unmanaged, Enum;
    public abstract void Record<T>(string name, ref T value) where T : unmanaged, IRecord<T>;
    public abstract void List<T>(string name, ref HeapList<T> value) where T : unmanaged;
    public abstract void Dictionary<TKey, TValue>(string name, ref HeapDictionary<TKey, TValue> value)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged;

    /// Fixed texts, bit sets and other plain runs of bytes.
    public abstract void Bytes(string name, Span<byte> value);
}
