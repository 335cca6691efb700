namespace Draskel.Online;

/// <summary>Commands or player data of one slot, numbered from 1, kept for players who join late.</summary>
internal sealed class SlotHistory
{
    private readonly List<byte[]> _items = [];

    /// <summary>The number of the oldest item that is still kept.</summary>
    private int _first = 1;

    /// <summary>How many items were assigned to a tick so far.</summary>
    public int Taken { get; private set; }

    public int Newest => _first + _items.Count - 1;

    public byte[] this[int number] => _items[number - _first];

    public void Add(byte[] item) => _items.Add(item);

    public void Take() => Taken++;

    /// <summary>Drops all items up to this number. Players who join from now on don't need them: the frame that they get already contains their
    /// effects.</summary>
    public void Forget(int upTo)
    {
        if (upTo < _first) return;
        _items.RemoveRange(0, upTo - _first + 1);
        _first = upTo + 1;
    }
}
