namespace Draskel.Lockstep;

/// <summary>Copies of the frames whose checksums go to the relay: if one is wrong, a comparison with the relay's frame shows where.</summary>
internal sealed class FrameCopies
{
    /// <summary>Two seconds' worth: the relay's frame comes sooner, except over a connection that is about to break.</summary>
    private const int Most = 4;

    private readonly List<FrameCopy> _copies = [];
    private readonly Stack<byte[]> _free = new();

    public FrameCopy Add(Frame frame)
    {
        if (_copies.Count == Most) Drop(0);
        _free.TryPop(out var buffer);
        var copy = FrameCopy.Of(frame, buffer);
        _copies.Add(copy);
        return copy;
    }

    public FrameCopy? Find(int tick) => _copies.Find(copy => copy.Tick == tick);

    /// <summary>Drops all copies, when the session goes on with the relay's frame.</summary>
    public void Clear()
    {
        while (_copies.Count > 0) Drop(_copies.Count - 1);
    }

    private void Drop(int index)
    {
        // This waits for a thread that may still be hashing the bytes, which the next copy overwrites.
        _ = _copies[index].Checksum;
        _free.Push(_copies[index].Buffer);
        _copies.RemoveAt(index);
    }
}
