using System.Runtime.InteropServices;
using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>Flips one bit of one field in each record that it walks over.</summary>
public sealed class FieldDamage(Frame frame, string field, int bit) : FieldVisitor(frame)
{
    public override void Field(string name, ref AssetGuid value) { }
    public override void Field(string name, ref QString64 value) { }
    public override void Field(string name, ref QString128 value) { }
    public override void Record<T>(string name, ref T value) { }
    public override void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item) { }
    public override void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item) { }
    public override void Array<T>(string name, Span<T> items, ItemWalk<T> item) { }

    protected override void Value<T>(string name, ref T value)
    {
        if (name == field) MemoryMarshal.AsBytes(new Span<T>(ref value))[bit / 8] ^= (byte)(1 << (bit % 8));
    }
}
