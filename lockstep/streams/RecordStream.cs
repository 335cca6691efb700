/*
 * Serializes records field by field, with the same methods for both directions: the stream's mode
 * decides whether a field's bytes are written or overwritten. Simple values end up in Bytes, while
 * texts and lists put a length before their content. Reading therefore has to visit the fields in
 * the order in which they were written, since no names are stored.
 */
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>Writes records into a stream or reads them back, together with the items of their lists. Reading creates new lists in the frame.</summary>
public sealed class RecordStream(Frame frame, BitStream stream) : FieldVisitor(frame)
{
    public override void Field(string name, ref AssetGuid value) => Value(name, ref value);

    public override void Field(string name, ref QString64 value)
    {
        Span<char> text = stackalloc char[QString64.Capacity];
        if (stream.IsWriting) value.Text.CopyTo(text);
        // This also runs when writing, where the value gets its own text back.
        if (!value.TryRead(Text(text, value.ByteCount))) stream.MarkCorrupt();
    }

    public override void Field(string name, ref QString128 value)
    {
        Span<char> text = stackalloc char[QString128.Capacity];
        if (stream.IsWriting) value.Text.CopyTo(text);
        if (!value.TryRead(Text(text, value.ByteCount))) stream.MarkCorrupt();
    }

    public override void Record<T>(string name, ref T value) => T.Serialize(ref value, this);

    public override void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item)
    {
        var list = Frame.Heap.List(value);
        var count = Count(list.Exists, list.Count);
        if (stream.IsReading)
        {
            // An empty list still gets room for one item, so it stays distinct from a missing
            // list, whose handle becomes default.
            value = count < 0 ? default : Frame.Heap.Allocate<T>(Math.Max(count, 1));
            list = Frame.Heap.List(value);
        }

        for (var i = 0; i < count; i++)
        {
            // The item is walked as a local copy. When reading, it joins the list only once it is
            // complete, after any nested lists were allocated.
            T one = stream.IsReading ? default : list[i];
            item(this, name, ref one);
            if (stream.IsReading) list.Add(one);
        }
    }

    public override void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item)
    {
        var pairs = Frame.Heap.Dictionary(value).Pairs;
        var count = Count(pairs.Exists, pairs.Count);
        if (stream.IsReading)
        {
            value = count < 0 ? default : Frame.Heap.AllocateDictionary<TKey, TValue>(Math.Max(count, 1));
            pairs = Frame.Heap.Dictionary(value).Pairs;
        }

        for (var i = 0; i < count; i++)
        {
            HeapPair<TKey, TValue> pair = stream.IsReading ? default : pairs[i];
            key(this, name, ref pair.Key);
            item(this, name, ref pair.Value);
            if (stream.IsReading) pairs.Add(pair);
        }
    }

    public override void Array<T>(string name, Span<T> items, ItemWalk<T> item)
    {
        // No length is stored, so both sides must have arrays of equal size.
        foreach (ref var one in items) item(this, name, ref one);
    }

    /// <summary>
    /// Copies the value's memory as it is, so layout and byte order are part of the format.
    /// </summary>
    protected override void Value<T>(string name, ref T value) => Bytes(MemoryMarshal.AsBytes(new Span<T>(ref value)));

    private void Bytes(Span<byte> bytes)
    {
        foreach (ref var one in bytes) stream.Serialize(ref one);
    }

    /// <summary>Writes or reads the number of items in a list. -1: there is no list.</summary>
    private int Count(bool exists, int count)
    {
        stream.Serialize(ref exists);
        return exists ? stream.SerializeCount(count) : -1;
    }

    /// <summary>Writes or reads a text: its length in bytes, then the bytes.</summary>
    private ReadOnlySpan<char> Text(Span<char> text, ushort byteCount)
    {
        stream.Serialize(ref byteCount);
        // Checked before slicing, as a length that was read can be anything: 6 bytes give 3 chars,
        // 7 are refused.
        if (byteCount % 2 != 0 || byteCount / 2 > text.Length)
        {
            stream.MarkCorrupt();
            return [];
        }

        text = text[..(byteCount / 2)];
        Bytes(MemoryMarshal.AsBytes(text));
        return text;
    }
}
