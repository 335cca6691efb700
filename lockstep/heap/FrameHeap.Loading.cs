namespace Draskel.Lockstep;

public readonly unsafe partial struct FrameHeap
{
    /// <summary>Adds all memory ranges that the heap uses to <c>places</c>, to check a frame from another machine. False: one of them can't be right.</summary>
    internal bool TryListPlaces(List<(int Start, int End)> places)
    {
        ref var head = ref _frame.Head;
        if (head.HeapSlots is < 0 or > MaxChunks * SlotsInChunk) return false;
        for (var chunk = 0; chunk < MaxChunks; chunk++)
        {
            var isUsed = chunk * SlotsInChunk < head.HeapSlots;
            var isSound = isUsed ? TryList(places, head.HeapChunks[chunk], SlotsInChunk * sizeof(Slot)) : head.HeapChunks[chunk] == 0;
            if (!isSound) return false;
        }

        if (head.HeapSlots > 0 && new ReadOnlySpan<byte>(SlotAt(0), sizeof(Slot)).ContainsAnyExcept((byte)0)) return false;
        for (var index = 1; index < head.HeapSlots; index++)
        {
            var slot = SlotAt(index);
            if (slot->SizeClass < 0) continue;
            if (!TryListStorage(places, slot->Offset, slot->SizeClass)) return false;
            if (slot->ElementSize <= 0 || slot->Count < 0 || (long)slot->Count * slot->ElementSize > SizeOf(slot->SizeClass)) return false;
        }

        return AreFreeSlotsFree() && TryListFreeStorage(places) && TryListReleased(places);
    }

    private bool AreFreeSlotsFree()
    {
        var left = _frame.Head.HeapSlots;
        for (var index = _frame.Head.FreeHeapSlot; index != 0; index = SlotAt(index)->Offset)
        {
            if (index < 0 || index >= _frame.Head.HeapSlots) return false;
            if (SlotAt(index)->SizeClass >= 0 || left-- == 0) return false;
        }

        return true;
    }

    private bool TryListFreeStorage(List<(int Start, int End)> places)
    {
        // Limits the number of links that are followed, since a harmful frame could link free storage in a circle. No frame has room for more free storage than
        // this.
        var left = _frame.Head.Used / SmallestSize;
        for (var sizeClass = 0; sizeClass < SizeClasses; sizeClass++)
        {
            for (var storage = _frame.Head.FreeStorage[sizeClass]; storage != 0; storage = *(int*)_frame.At(storage))
            {
                if (left-- == 0 || !TryListStorage(places, storage, sizeClass)) return false;
            }
        }

        return true;
    }

    private bool TryListReleased(List<(int Start, int End)> places)
    {
        ref var head = ref _frame.Head;
        if (head.ReleasedStorage == 0) return head.ReleasedStorageCount == 0;
        if (!TryListStorage(places, head.ReleasedStorage, head.ReleasedStorageClass)) return false;
        if (head.ReleasedStorageCount < 0 || head.ReleasedStorageCount > SizeOf(head.ReleasedStorageClass) / 8) return false;

        var pairs = (int*)_frame.At(head.ReleasedStorage);
        for (var i = 0; i < head.ReleasedStorageCount; i++)
        {
            if (!TryListStorage(places, pairs[i * 2], pairs[(i * 2) + 1])) return false;
        }

        return true;
    }

    private bool TryListStorage(List<(int Start, int End)> places, int offset, int sizeClass) =>
        sizeClass is >= 0 and < SizeClasses && TryList(places, offset, SizeOf(sizeClass));

    private bool TryList(List<(int Start, int End)> places, int offset, int bytes)
    {
        if (offset <= 0 || offset > _frame.Head.Used - bytes) return false;
        places.Add((offset, offset + bytes));
        return true;
    }
}
