namespace Draskel.Lockstep;

/// <summary>Passes one item of a list, a dictionary or an array to a visitor.</summary>
public delegate void ItemWalk<T>(FieldVisitor visitor, string name, ref T item);

/// <summary>Walks over records field by field: the generator writes one call for each field. What happens to the fields is up to the subclass.</summary>
public abstract class FieldVisitor(Frame frame)
{
    protected Frame Frame { get; } = frame;

    /// <summary>Called before a field with the attribute <c>[Most]</c>, with its limit.</summary>
    public virtual FieldVisitor AtMost(int most) => this;

    public void Field(string name, ref byte value) => Value(name, ref value);
    public void Field(string name, ref short value) => Value(name, ref value);
    public void Field(string name, ref ushort value) => Value(name, ref value);
    public void Field(string name, ref int value) => Value(name, ref value);
    public void Field(string name, ref uint value) => Value(name, ref value);
    public void Field(string name, ref long value) => Value(name, ref value);
    public void Field(string name, ref ulong value) => Value(name, ref value);
    public void Field(string name, ref Fixed value) => Value(name, ref value);
    public void Field(string name, ref Bool32 value) => Value(name, ref value);
    public void Field(string name, ref LayerMask value) => Value(name, ref value);
    public void Field(string name, ref FixedVector2 value) => Value(name, ref value);
    public void Field(string name, ref FixedVector3 value) => Value(name, ref value);
    public void Field(string name, ref FixedQuaternion value) => Value(name, ref value);
    public void Field(string name, ref EntityHandle value) => Value(name, ref value);
    public void Field(string name, ref PlayerHandle value) => Value(name, ref value);
    public void Field(string name, ref RandomGenerator value) => Value(name, ref value.State);
    public abstract void Field(string name, ref AssetGuid value);
    public abstract void Field(string name, ref QString64 value);
    public abstract void Field(string name, ref QString128 value);
    public void Enumeration<T>(string name, ref T value) where T : unmanaged, Enum => Value(name, ref value);

    public abstract void Record<T>(string name, ref T value) where T : unmanaged, IRecord<T>;

    public abstract void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item) where T : unmanaged;

    public abstract void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged;

    /// <summary>An array whose items are stored in the record itself.</summary>
    public abstract void Array<T>(string name, Span<T> items, ItemWalk<T> item) where T : unmanaged;

    /// <summary>A number or another simple value, all of whose bytes count.</summary>
    protected abstract void Value<T>(string name, ref T value) where T : unmanaged;
}
