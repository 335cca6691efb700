namespace Draskel.Online;

/// Commands or data of one slot, numbered from 1, kept for those who join late.
internal sealed class SlotHistory
{
    private readonly List<byte[]> _items = [];

    /// The number of the oldest one that is still here.
    private int _first = 1;

    /// So many have found their tick.
    public int Taken { get; private set; }

    public int Newest => _first + _items.Count - 1;

    public byte[] this[int number] => _items[number - _first];

    public void Add(byte[] item) => _items.Add(item);

    public void Take() => Taken++;

    /// Nobody will start from a tick that had this one before it.
    public void Forget(int upTo)
    {
        if (upTo < _first) return;
        _items.RemoveRange(0, upTo - _first + 1);
        _first = upTo + 1;
    }
}
