using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Draskel.Lockstep;

/// <summary>The memory of a frame's lists. Storage comes in sizes that are powers of two. Storage that is released in one tick can be used again from the next
/// tick on.</summary>
public readonly unsafe partial struct FrameHeap
{
    internal const int SizeClasses = 20;
    internal const int MaxChunks = 1024;
    private const int SmallestSize = 32;
    private const int SlotsInChunk = 1024;
    private const int SlotBits = 20;
    private const int Generations = 1 << (32 - SlotBits);

    private readonly Frame _frame;

    internal FrameHeap(Frame frame) => _frame = frame;

    /// <summary>Makes an empty list. Its storage grows by itself.</summary>
    public HeapList<T> Allocate<T>(int capacity = 8) where T : unmanaged => new(AllocateSlot(capacity, sizeof(T)));

    public HeapDictionary<TKey, TValue> AllocateDictionary<TKey, TValue>(int capacity = 8)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged =>
        new(AllocateSlot(capacity, sizeof(HeapPair<TKey, TValue>)));

    /// <summary>Gives access to a list. A list that was never allocated or has been freed is empty, and nothing can be added to it.</summary>
    public FrameList<T> List<T>(HeapList<T> list) where T : unmanaged => new(_frame, list.Handle);

    public FrameDictionary<TKey, TValue> Dictionary<TKey, TValue>(HeapDictionary<TKey, TValue> dictionary)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged =>
        new(new FrameList<HeapPair<TKey, TValue>>(_frame, dictionary.Handle));

    /// <summary>Frees a list and clears the handle. For other copies of the handle, the list is empty from now on.</summary>
    public void Free<T>(ref HeapList<T> list) where T : unmanaged
    {
        FreeSlot(list.Handle);
        list = default;
    }

    public void Free<TKey, TValue>(ref HeapDictionary<TKey, TValue> dictionary)
        where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged
    {
        FreeSlot(dictionary.Handle);
        dictionary = default;
    }

    /// <summary>The slot behind a handle, or null when the handle names nothing.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    internal Slot* Find(int handle)
    {
        // Slot 0 belongs to no list, so a handle with the index 0 finds nothing, whatever its other bits are.
        var index = handle & ((1 << SlotBits) - 1);
        if (index == 0 || index >= _frame.Head.HeapSlots) return null;
        var slot = SlotAt(index);
        return slot->Generation == (int)((uint)handle >> SlotBits) && slot->SizeClass >= 0 ? slot : null;
    }

    /// <summary>Moves a list into larger storage. False: the frame is full.</summary>
    internal bool Enlarge(Slot* slot, int neededBytes)
    {
        var sizeClass = ClassOf(neededBytes);
        var storage = TakeStorage(sizeClass);
        if (storage == 0) return false;

        Buffer.MemoryCopy(_frame.At(slot->Offset), _frame.At(storage), SizeOf(sizeClass), SizeOf(slot->SizeClass));
        LetGo(slot->Offset, slot->SizeClass);
        slot->Offset = storage;
        slot->SizeClass = (short)sizeClass;
        return true;
    }

    /// <summary>Clears the storage that lists released in the last tick, so that it can be used again.</summary>
    internal void ClearReleased()
    {
        ref var head = ref _frame.Head;
        var pairs = (int*)_frame.At(head.ReleasedStorage);
        for (var i = 0; i < head.ReleasedStorageCount; i++)
        {
            PutBack(pairs[i * 2], pairs[(i * 2) + 1]);
            pairs[i * 2] = pairs[(i * 2) + 1] = 0;
        }

        head.ReleasedStorageCount = 0;
    }

    internal static int SizeOf(int sizeClass) => SmallestSize << sizeClass;

    private static int ClassOf(int bytes) =>
        bytes <= SmallestSize ? 0 : BitOperations.Log2((uint)(bytes - 1)) + 1 - BitOperations.Log2(SmallestSize);

    private int AllocateSlot(int capacity, int elementSize)
    {
        ref var head = ref _frame.Head;
        var bytes = capacity * elementSize;
        var storage = TakeStorage(ClassOf(bytes));
        if (storage == 0) return 0;

        var index = head.FreeHeapSlot;
        if (index != 0)
        {
            head.FreeHeapSlot = SlotAt(index)->Offset;
        }
        else
        {
            // Slot 0 is never used: a handle of zero means no list.
            index = Math.Max(head.HeapSlots, 1);
            if (index >= MaxChunks * SlotsInChunk) return 0;
            if (head.HeapChunks[index / SlotsInChunk] == 0)
            {
                var chunk = _frame.Grow(SlotsInChunk * sizeof(Slot));
                if (chunk == 0) return 0;
                head.HeapChunks[index / SlotsInChunk] = chunk;
            }

            head.HeapSlots = index + 1;
        }

        var slot = SlotAt(index);
        slot->Offset = storage;
        slot->Count = 0;
        slot->SizeClass = (short)ClassOf(bytes);
        slot->ElementSize = elementSize;
        slot->Generation = (short)(slot->Generation + 1 < Generations ? slot->Generation + 1 : 1);
        return (slot->Generation << SlotBits) | index;
    }

    private void FreeSlot(int handle)
    {
        var slot = Find(handle);
        if (slot == null) return;

        LetGo(slot->Offset, slot->SizeClass);
        slot->Count = 0;
        slot->SizeClass = -1;
        slot->Offset = _frame.Head.FreeHeapSlot;
        _frame.Head.FreeHeapSlot = handle & ((1 << SlotBits) - 1);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private Slot* SlotAt(int index) =>
        (Slot*)_frame.At(_frame.Head.HeapChunks[index / SlotsInChunk]) + (index % SlotsInChunk);

    private int TakeStorage(int sizeClass)
    {
        if (sizeClass >= SizeClasses) return 0;
        ref var free = ref _frame.Head.FreeStorage[sizeClass];
        if (free == 0) return _frame.Grow(SizeOf(sizeClass));

        var storage = free;
        var next = (int*)_frame.At(storage);
        free = *next;
        *next = 0;
        return storage;
    }

    private void LetGo(int storage, int sizeClass)
    {
        ref var head = ref _frame.Head;
        if ((head.ReleasedStorageCount + 1) * 8 > (head.ReleasedStorage == 0 ? 0 : SizeOf(head.ReleasedStorageClass)))
        {
            var larger = head.ReleasedStorage == 0 ? 4 : head.ReleasedStorageClass + 1;
            var place = TakeStorage(larger);
            if (place == 0) return;
            if (head.ReleasedStorage != 0)
            {
                Buffer.MemoryCopy(_frame.At(head.ReleasedStorage), _frame.At(place), SizeOf(larger), SizeOf(head.ReleasedStorageClass));
                PutBack(head.ReleasedStorage, head.ReleasedStorageClass);
            }

            head.ReleasedStorage = place;
            head.ReleasedStorageClass = larger;
        }

        var pair = (int*)_frame.At(head.ReleasedStorage) + (head.ReleasedStorageCount++ * 2);
        pair[0] = storage;
        pair[1] = sizeClass;
    }

    private void PutBack(int storage, int sizeClass)
    {
        var place = _frame.At(storage);
        NativeMemory.Clear(place, (nuint)SizeOf(sizeClass));
        *(int*)place = _frame.Head.FreeStorage[sizeClass];
        _frame.Head.FreeStorage[sizeClass] = storage;
    }

    [StructLayout(LayoutKind.Sequential)]
    internal struct Slot
    {
        /// <summary>The offset of the elements. In a free slot: the next free slot.</summary>
        public int Offset;
        public int Count;
        public short SizeClass;
        public short Generation;

        /// <summary>How many bytes an element takes. A handle that is opened as a list of elements of another size finds nothing.</summary>
        public int ElementSize;
    }
}
