namespace Draskel.Lockstep;

/// Shows one item of a list to a walker.
public delegate void ItemWalk<T>(FrameSerializer serializer, string name, ref T item);

/// Walks over records field by field: the generator writes one call for each field. What happens to the fields is up to the walker.
/// Records can have fields of every type that `Field` takes here.
public abstract class FrameSerializer
{
    public abstract void Field(string name, ref byte value);
    public abstract void Field(string name, ref short value);
    public abstract void Field(string name, ref ushort value);
    public abstract void Field(string name, ref int value);
    public abstract void Field(string name, ref uint value);
    public abstract void Field(string name, ref long value);
    public abstract void Field(string name, ref ulong value);
    public abstract void Field(string name, ref Fixed value);

    public void Field(string name, ref LayerMask value)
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
    public abstract void Field(string name, ref QString64 value);
    public abstract void Field(string name, ref QString128 value);

    public void Field(string name, ref RandomGenerator value) => Field(name, ref value.State);

    public abstract void Enumeration<T>(string name, ref T value) where T : unmanaged, Enum;

    public abstract void Record<T>(string name, ref T value) where T : unmanaged, IRecord<T>;

    public abstract void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item) where T : unmanaged;

    public abstract void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged;

    /// Items that stand in the record itself.
    public abstract void Array<T>(string name, Span<T> items, ItemWalk<T> item) where T : unmanaged;
}
