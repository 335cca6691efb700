namespace Draskel.Lockstep;

public sealed unsafe partial class Frame
{
    /// <summary>Copies a frame from another machine into this one, after checking it. False: the bytes could do harm, and this frame may be empty now. Wrong
    /// offsets would read and write outside of the frame's memory, and some values would hold up every tick.</summary>
    internal bool TryLoad(ReadOnlySpan<byte> bytes)
    {
        if (bytes.Length < _size || bytes.Length > FrameMemory.BlockSize) return false;
        CopyFrom(bytes);
        var isWhole = _head->Used == bytes.Length && Align(_head->Used) == _head->Used;
        if (isWhole && IsSound() && FrameValidator.Of(this).IsFine) return true;

        _head->Used = bytes.Length;
        CopyFrom(new byte[_size]);
        _head->Used = _size;
        return false;
    }

    /// <summary>Whether all memory ranges that the frame refers to lie inside of it, and no two of them overlap.</summary>
    private bool IsSound()
    {
        var places = new List<(int Start, int End)> { (0, _size) };
        var types = Context.Schema.Components;
        for (var place = 0; place < types.Length * Words; place++)
        {
            var page = _pages[place];
            var type = types[place / Words];
            if (page == 0 && (_owners[place] | _released[place]) == 0) continue;
            if (type == null || page <= 0 || page > _head->Used - (64 * type.Size)) return false;
            places.Add((page, page + (64 * type.Size)));
        }

        if (!Heap.TryListPlaces(places)) return false;
        places.Sort();
        for (var i = 1; i < places.Count; i++)
        {
            if (places[i].Start < places[i - 1].End) return false;
        }

        return true;
    }
}
