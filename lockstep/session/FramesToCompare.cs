namespace Draskel.Lockstep;

/// <summary>Keeps copies of the frames whose checksums were sent to the relay. If a checksum was wrong, the copy is compared with the relay's frame, to find
/// the fields that differ.</summary>
internal sealed class FramesToCompare
{
    /// <summary>How many copies are kept. They last for two seconds. By then the relay's frame has arrived, unless the connection is about to break.</summary>
    private const int Most = 4;

    private readonly List<FrameToCompare> _copies = [];
    private readonly Stack<byte[]> _free = new();

    public FrameToCompare Add(Frame frame)
    {
        if (_copies.Count == Most) Drop(0);
        _free.TryPop(out var buffer);
        var copy = FrameToCompare.Of(frame, buffer);
        _copies.Add(copy);
        return copy;
    }

    public FrameToCompare? Find(int tick) => _copies.Find(copy => copy.Tick == tick);

    /// <summary>Drops all copies, when the session goes on with the relay's frame.</summary>
    public void Clear()
    {
        while (_copies.Count > 0) Drop(_copies.Count - 1);
    }

    private void Drop(int index)
    {
        // Waits until the checksum is known. Another thread may still be reading the copy's bytes, and the next copy will overwrite them.
        _ = _copies[index].Checksum;
        _free.Push(_copies[index].Buffer);
        _copies.RemoveAt(index);
    }
}
