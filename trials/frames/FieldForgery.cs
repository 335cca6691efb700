using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Draskel.Lockstep;

namespace Draskel.Trials.Frames;

/// <summary>Puts an odd value into the field <c>target</c> of each record that it visits, or into every field if <c>target</c> is <c>All</c>. Null: it changes
/// nothing, and only collects the fields' names.</summary>
public sealed class FieldForgery(Frame frame, string? target, OddValue value, AssetGuid asset) : FieldVisitor(frame)
{
    public const string All = "*";

    private string _path = "";
    private int _lastList;

    /// <summary>The limits of the next field and of the present one. Null: none.</summary>
    private int? _nextMost, _most;

    /// <summary>The names of all fields that were visited, including those of the entries in lists. Empty if <c>target</c> isn't null.</summary>
    public SortedSet<string> Fields { get; } = new(StringComparer.Ordinal);

    /// <summary>How many fields were changed.</summary>
    public int Changes { get; private set; }

    /// <summary>The entity whose record is walked over.</summary>
    public EntityHandle Entity { get; set; }

    public override FieldVisitor AtMost(int most)
    {
        _nextMost = most;
        return this;
    }

    public override void Field(string name, ref AssetGuid id)
    {
        if (value != OddValue.ForeignAsset) Value(name, ref id);
        else if (Is(name)) Set(ref id, asset);
    }

    public override void Field(string name, ref QString64 text) => Value(name, ref text);

    public override void Field(string name, ref QString128 text) => Value(name, ref text);

    public override void Record<T>(string name, ref T record)
    {
        var outside = _path;
        _path += name + ".";
        T.Serialize(ref record, this);
        _path = outside;
    }

    public override void List<T>(string name, ref HeapList<T> list, ItemWalk<T> item)
    {
        var isWanted = Is(name);
        if (isWanted && value == OddValue.Own && _lastList != 0) Set(ref list, new HeapList<T>(_lastList));
        if (isWanted && value == OddValue.Most) Lengthen(Frame.Heap.List(list));
        _lastList = list.Handle;
        foreach (ref var one in Frame.Heap.List(list)) item(this, name + "[]", ref one);
    }

    public override void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> dictionary, ItemWalk<TKey> key, ItemWalk<TValue> item)
    {
        var pairs = Frame.Heap.Dictionary(dictionary).Pairs;
        if (Is(name) && value == OddValue.Most) Lengthen(pairs);
        foreach (ref var pair in pairs)
        {
            key(this, name + "[].Key", ref pair.Key);
            item(this, name + "[].Value", ref pair.Value);
        }
    }

    public override void Array<T>(string name, Span<T> items, ItemWalk<T> item)
    {
        foreach (ref var one in items) item(this, name + "[]", ref one);
    }

    protected override void Value<T>(string name, ref T field)
    {
        if (!Is(name)) return;
        if (typeof(T) == typeof(EntityHandle) && value == OddValue.Own) Set(ref Unsafe.As<T, EntityHandle>(ref field), Entity);
        if (value == OddValue.Most && _most is { } most) Set(ref field, NumberOf<T>(most));
        if (value > OddValue.MinusOne) return;

        // Each part of a vector gets an odd value, and so does the length in front of a text.
        T odd = default;
        var bytes = MemoryMarshal.AsBytes(new Span<T>(ref odd));
        bytes.Fill(value switch { OddValue.Lowest => 0, _ => 255 });
        var size = bytes.Length % 8 == 0 && typeof(T) != typeof(EntityHandle) ? 8 : bytes.Length % 4 == 0 ? 4 : Math.Min(bytes.Length, 2);
        for (var end = size; value != OddValue.MinusOne && end <= bytes.Length; end += size) bytes[end - 1] ^= 128;
        Set(ref field, odd);
    }

    private static T NumberOf<T>(int number) where T : unmanaged
    {
        T result = default;
        if (typeof(T) == typeof(Fixed)) Unsafe.As<T, Fixed>(ref result) = number;
        else MemoryMarshal.AsBytes(new Span<int>(ref number))[..Unsafe.SizeOf<T>()].CopyTo(MemoryMarshal.AsBytes(new Span<T>(ref result)));
        return result;
    }

    private void Lengthen<T>(FrameList<T> list) where T : unmanaged
    {
        if (!list.Exists) return;
        T first = list.Count > 0 ? list[0] : default;

        // This loop ends even if the frame is full: `Add` does nothing then.
        for (var more = (_most ?? FrameValidator.MostItems) - list.Count; more > 0; more--) list.Add(first);
        Changes++;
    }

    private bool Is(string name)
    {
        _most = _nextMost;
        _nextMost = null;
        if (target != null)
        {
            return target == All || (target.Length == _path.Length + name.Length
                && target.StartsWith(_path, StringComparison.Ordinal) && target.EndsWith(name, StringComparison.Ordinal));
        }

        Fields.Add(_path + name);
        return false;
    }

    private void Set<T>(ref T field, T odd) where T : unmanaged
    {
        field = odd;
        Changes++;
    }
}
