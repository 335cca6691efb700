namespace Draskel.Lockstep;

/// Copies of the frames whose checksums go to the relay: whoever turns out to differ gets one of them, or compares it with his own.
internal sealed class FrameCopies
{
    /// Answers come sooner, except on a line that is about to break, or where somebody takes his time on purpose.
    private const int Most = NetworkedSession.CopyLifetime / NetworkedSession.ChecksumInterval;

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

    /// The relay knows the tick's true checksum: no older copy will be asked for.
    public void Agree(int tick)
    {
        while (_copies.Count > 0 && _copies[0].Tick < tick) Drop(0);
    }

    /// They belong to a raid that went another way.
    public void Clear()
    {
        while (_copies.Count > 0) Drop(_copies.Count - 1);
    }

    private void Drop(int index)
    {
        // Somebody may still be hashing the bytes that the next copy overwrites.
        _ = _copies[index].Checksum;
        _free.Push(_copies[index].Buffer);
        _copies.RemoveAt(index);
    }
}
