using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>Access to a list in a frame. References to elements become invalid when the list grows or an earlier element is removed: copy the element
/// first.</summary>
public readonly unsafe ref struct FrameList<T> where T : unmanaged
{
    private readonly Frame _frame;
    private readonly FrameHeap.Slot* _slot;

    internal FrameList(Frame frame, int handle)
    {
        _frame = frame;
        _slot = frame.Heap.Find(handle);
        if (_slot != null && _slot->ElementSize != sizeof(T)) _slot = null;
    }

    /// <summary>False: there is no such list, and what is added goes nowhere.</summary>
    public bool Exists => _slot != null;

    public int Count => _slot == null ? 0 : _slot->Count;

    public ref T this[int index]
    {
        [MethodImpl(MethodImplOptions.AggressiveInlining)]
        get
        {
            if ((uint)index >= (uint)Count) throw new ArgumentOutOfRangeException(nameof(index), $"{index} of {Count} elements");
            return ref ((T*)_frame.At(_slot->Offset))[index];
        }
    }

    public Span<T> Span => _slot == null ? [] : new(_frame.At(_slot->Offset), _slot->Count);

    public void Add(in T item)
    {
        // Copies the item first: it may be an element of this list, which may move to make room.
        var copy = item;
        if (!MakeRoom()) return;
        ((T*)_frame.At(_slot->Offset))[_slot->Count++] = copy;
    }

    public void Insert(int index, in T item)
    {
        var copy = item;
        if ((uint)index > (uint)Count) throw new ArgumentOutOfRangeException(nameof(index));
        if (!MakeRoom()) return;
        _slot->Count++;
        var all = Span;
        all[index..^1].CopyTo(all[(index + 1)..]);
        all[index] = copy;
    }

    /// <summary>Removes an element. The elements after it move forward by one.</summary>
    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)Count) throw new ArgumentOutOfRangeException(nameof(index));
        var all = Span;
        all[(index + 1)..].CopyTo(all[index..]);
        all[^1] = default;
        _slot->Count--;
    }

    public bool Remove<TItem>(TItem item) where TItem : unmanaged, IEquatable<TItem>
    {
        var index = IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }

    public int IndexOf<TItem>(TItem item) where TItem : unmanaged, IEquatable<TItem>
    {
        for (var i = 0; i < Count; i++)
        {
            if (Unsafe.As<T, TItem>(ref this[i]).Equals(item)) return i;
        }

        return -1;
    }

    public bool Contains<TItem>(TItem item) where TItem : unmanaged, IEquatable<TItem> => IndexOf(item) >= 0;

    public void Clear()
    {
        if (_slot == null) return;
        Span.Clear();
        _slot->Count = 0;
    }

    /// <summary>Reads the list again at each step, so it may change during the loop.</summary>
    public Enumerator GetEnumerator() => new(this);

    private bool MakeRoom()
    {
        if (_slot == null)
        {
            _frame.Context.Log.Error($"An element was added to a list of {typeof(T).Name} that doesn't exist.");
            return false;
        }

        var needed = (_slot->Count + 1) * sizeof(T);
        return needed <= FrameHeap.SizeOf(_slot->SizeClass) || _frame.Heap.Enlarge(_slot, needed);
    }

    public ref struct Enumerator(FrameList<T> list)
    {
        private readonly FrameList<T> _list = list;
        private int _index = -1;

        public readonly ref T Current => ref _list[_index];

        public bool MoveNext() => ++_index < _list.Count;
    }
}
