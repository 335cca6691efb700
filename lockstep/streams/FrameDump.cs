namespace Draskel.Lockstep;

/// <summary>One value of a frame as text. <c>Entity</c> is none for values that belong to no entity.</summary>
public readonly record struct FrameValue(string Record, EntityHandle Entity, string Field, string Text)
{
    /// <summary>Names the record in comparisons. It leaves out the entity's version, which may differ between the two frames.</summary>
    public string Owner => Entity.IsNone ? Record : $"{Record} #{Entity.Index}";

    public override string ToString() => Entity.IsNone ? $"{Record} {Field} {Text}" : $"{Record} {Entity} {Field} {Text}";
}

/// <summary>Reads a whole frame as text: for engineers who look for the value in which two peers differ.</summary>
public sealed class FrameDump : FieldVisitor
{
    private readonly List<FrameValue> _values = [];
    private string _record = "Frame";
    private string _path = "";
    private EntityHandle _entity;

    private FrameDump(Frame frame) : base(frame) { }

    /// <summary>Every value, in an order that is the same for equal frames.</summary>
    public static IReadOnlyList<FrameValue> Read(Frame frame)
    {
        var text = new FrameDump(frame);
        text.ReadAll();
        return text._values;
    }

    /// <summary>A line for each difference between two frames of one tick, such as <c>tick 1840 Health #212 CurrentValue 14 | 15</c>.</summary>
    public static IEnumerable<string> Differences(Frame first, Frame second)
    {
        var tick = $"tick {first.Number}";
        var (left, right) = (Read(first), Read(second));
        var (leftTexts, rightTexts) = (ByPlace(left), ByPlace(right));
        var leftOwners = left.Select(value => value.Owner).ToHashSet();
        var rightOwners = right.Select(value => value.Owner).ToHashSet();
        var reported = new HashSet<string>();
        var any = false;

        foreach (var value in left)
        {
            var other = rightTexts.GetValueOrDefault((value.Owner, value.Field), "nothing");
            if (value.Text == other || !IsNew(value, rightOwners)) continue;
            any = true;
            yield return rightOwners.Contains(value.Owner)
                ? $"{tick}   {value.Owner}   {value.Field}   {value.Text} | {other}"
                : $"{tick}   {value.Owner}   there | missing";
        }

        foreach (var value in right)
        {
            if (leftTexts.ContainsKey((value.Owner, value.Field)) || !IsNew(value, leftOwners)) continue;
            any = true;
            yield return leftOwners.Contains(value.Owner)
                ? $"{tick}   {value.Owner}   {value.Field}   nothing | {value.Text}"
                : $"{tick}   {value.Owner}   missing | there";
        }

        var same = first.Bytes.CommonPrefixLength(second.Bytes);
        if (!any && (same < first.UsedBytes || same < second.UsedBytes))
            yield return $"{tick}   Frame   the bytes behind all values, from {same} on";

        // If one of the frames doesn't have a record at all, that is reported once, and not for each of its fields.
        bool IsNew(FrameValue value, HashSet<string> others) => others.Contains(value.Owner) || reported.Add(value.Owner);
    }

    /// <summary>Compares a frame with one that was kept as bytes.</summary>
    public static IReadOnlyList<string> Differences(Frame first, ReadOnlySpan<byte> second)
    {
        var kept = new Frame(first.Context, verified: true);
        kept.CopyFrom(second);
        string[] lines = [.. Differences(first, kept)];
        kept.Dispose();
        return lines;
    }

    public override void Field(string name, ref AssetGuid value) =>
        Add(name, value.IsNone ? "none" : Frame.FindAsset<Asset>(value)?.Name ?? value.ToString());

    public override void Field(string name, ref QString64 value) => Add(name, $"\"{value}\"");

    public override void Field(string name, ref QString128 value) => Add(name, $"\"{value}\"");

    public override void Record<T>(string name, ref T value)
    {
        var outside = _path;
        _path += name + ".";
        T.Serialize(ref value, this);
        _path = outside;
    }

    public override void List<T>(string name, ref HeapList<T> value, ItemWalk<T> item)
    {
        var list = Frame.Heap.List(value);
        AddList(name, value.Handle, list.Count);
        for (var i = 0; i < list.Count; i++) item(this, $"{name}[{i}]", ref list[i]);
    }

    public override void Dictionary<TKey, TValue>(
        string name, ref HeapDictionary<TKey, TValue> value, ItemWalk<TKey> key, ItemWalk<TValue> item)
    {
        var pairs = Frame.Heap.Dictionary(value).Pairs;
        AddList(name, value.Handle, pairs.Count);
        for (var i = 0; i < pairs.Count; i++)
        {
            key(this, $"{name}[{i}].Key", ref pairs[i].Key);
            item(this, $"{name}[{i}].Value", ref pairs[i].Value);
        }
    }

    public override void Array<T>(string name, Span<T> items, ItemWalk<T> item)
    {
        for (var i = 0; i < items.Length; i++) item(this, $"{name}[{i}]", ref items[i]);
    }

    protected override void Value<T>(string name, ref T value) => Add(name, value.ToString()!);

    private static Dictionary<(string, string), string> ByPlace(IReadOnlyList<FrameValue> values)
    {
        // In a damaged frame, several values can have the same place. The first one counts.
        var texts = new Dictionary<(string, string), string>();
        foreach (var value in values) texts.TryAdd((value.Owner, value.Field), value.Text);
        return texts;
    }

    private void ReadAll()
    {
        Add("Number", Frame.Number.ToString());
        FrameworkState.Serialize(ref Frame.State, this);
        _record = "Globals";
        Frame.Context.Schema.SerializeGlobals(Frame, this);
        foreach (var entity in Frame.Each())
        {
            _record = "Entity";
            _entity = entity;
            Add("Version", entity.Version.ToString());
            foreach (var type in Frame.Context.Schema.Components)
            {
                if (type == null || !Frame.Has(entity, type)) continue;
                _record = type.Name;
                type.Serialize(Frame, entity, this);
            }
        }
    }

    private void Add(string name, string text) => _values.Add(new(_record, _entity, _path + name, text));

    // Adds a list's handle and its length. The handle is needed, since peers compare it, too.
    private void AddList(string name, int handle, int count) => Add(name, handle == 0 ? "none" : $"list {handle:x} of {count}");
}
