using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Checks the values in a frame from another machine. It refuses texts that are too long or contain formatting tags, and numbers and lists so large
/// that they would hold up every tick. No rule writes such values. <c>Frame.TryLoad</c> has checked the frame's offsets before.</summary>
public sealed class FrameValidator : FieldVisitor
{
    /// <summary>How many items a list may have. The longest lists of raids are far shorter.</summary>
    public const int MostItems = 4096;

    /// <summary>How many items all lists together may have.</summary>
    public const int MostItemsInAll = 10_000;

    private readonly HashSet<int> _lists = [];
    private string _record = "Frame";
    private int? _most;

    private FrameValidator(Frame frame) : base(frame) { }

    /// <summary>Whether a raid may go on from this frame.</summary>
    public bool IsFine { get; private set; } = true;

    public (string Name, int Count) LongestList { get; private set; } = ("", 0);

    public int ItemCount { get; private set; }

    public static FrameValidator Of(Frame frame)
    {
        var check = new FrameValidator(frame);
        FrameworkState.Serialize(ref frame.State, check);
        check._record = "Globals";
        frame.Context.Schema.SerializeGlobals(frame, check);
        foreach (var entity in frame.Each())
        {
            foreach (var type in frame.Context.Schema.Components)
            {
                if (type == null || !frame.Has(entity, type)) continue;
                check._record = type.Name;
                type.Serialize(frame, entity, check);
            }
        }

        check.Demand(frame.Context.Definition.IsSound(frame));
        return check;
    }

    public override FieldVisitor AtMost(int most)
    {
        _most = most;
        return this;
    }

    public override void Field(string name, ref AssetGuid value) { }

    public override void Field(string name, ref QString64 value) =>
        Demand(value.ByteCount <= QString64.Capacity * 2 && UntrustedText.IsPlain(value.Text));

    public override void Field(string name, ref QString128 value) =>
        Demand(value.ByteCount <= QString128.Capacity * 2 && UntrustedText.IsPlain(value.Text));

    public override void Record<T>(string name, ref T value) => T.Serialize(ref value, this);

    public override void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item)
    {
        var list = Frame.Heap.List(value);
        if (!DemandList(name, value.Handle, list.Exists, list.Count)) return;
        foreach (ref var one in list) item(this, name, ref one);
    }

    public override void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item)
    {
        var pairs = Frame.Heap.Dictionary(value).Pairs;
        if (!DemandList(name, value.Handle, pairs.Exists, pairs.Count)) return;
        foreach (ref var pair in pairs)
        {
            key(this, name, ref pair.Key);
            item(this, name, ref pair.Value);
        }
    }

    public override void Array<T>(string name, Span<T> items, ItemWalk<T> item)
    {
        var most = _most;
        foreach (ref var one in items)
        {
            _most = most;
            item(this, name, ref one);
        }
    }

    protected override void Value<T>(string name, ref T value)
    {
        if (_most == null) return;
        var most = TakeMost(0);
        Demand(Math.Abs(NumberOf(ref value)) <= most);
    }

    private static long NumberOf<T>(ref T value) where T : unmanaged
    {
        if (typeof(T) == typeof(int)) return Unsafe.As<T, int>(ref value);
        if (typeof(T) == typeof(short)) return Unsafe.As<T, short>(ref value);
        if (typeof(T) == typeof(ushort)) return Unsafe.As<T, ushort>(ref value);
        if (typeof(T) == typeof(Fixed)) return Math.Max(Unsafe.As<T, Fixed>(ref value).Raw, -long.MaxValue) / 65536;
        throw new NotSupportedException($"[Most] can't stand at a field of type {typeof(T).Name}.");
    }

    /// <summary>Checks a list's length, and that no other field refers to the same list: a rule that moves items from one of the two to the other would never
    /// end.</summary>
    private bool DemandList(string name, int handle, bool exists, int count)
    {
        if (count > LongestList.Count) LongestList = ($"{_record}.{name}", count);
        ItemCount += count;
        var isShort = count <= TakeMost(MostItems) && ItemCount <= MostItemsInAll;
        return Demand(isShort && (!exists || _lists.Add(handle)));
    }

    private int TakeMost(int usual)
    {
        var most = _most ?? usual;
        _most = null;
        return most;
    }

    private bool Demand(bool isFine)
    {
        IsFine &= isFine;
        return isFine;
    }
}
