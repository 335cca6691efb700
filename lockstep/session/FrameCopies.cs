namespace Draskel.Lockstep;

/// Copies of the frames whose checksums went to the relay: whoever turns out to differ gets one of them, or compares it with his own.
internal sealed class FrameCopies
{
    /// Four seconds. Answers come sooner, except on a line that is about to break.
    private const int Most = 8;

    private readonly List<FrameCopy> _copies = [];
    private readonly Stack<byte[]> _free = new();

    public void Add(Frame frame)
    {
        if (_copies.Count == Most) Drop(0);
        _free.TryPop(out var buffer);
        _copies.Add(FrameCopy.Of(frame, buffer));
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
        _free.Push(_copies[index].Buffer);
        _copies.RemoveAt(index);
    }
}

/// A frame at rest, with what stood outside of it at its tick: what players had brought, and what systems know.
internal sealed record FrameCopy(int Tick, byte[] Buffer, int Length, PlayerData?[] Players, byte[] Shared)
{
    public ReadOnlySpan<byte> Bytes => Buffer.AsSpan(0, Length);

    /// Takes the buffer when it is large enough.
    public static FrameCopy Of(Frame frame, byte[]? buffer = null)
    {
        var bytes = frame.Bytes;
        if (buffer == null || buffer.Length < bytes.Length) buffer = new byte[bytes.Length + (bytes.Length / 4)];
        bytes.CopyTo(buffer);

        var shared = BitStream.Write();
        foreach (var system in frame.Context.Systems.OfType<ISharedState>()) system.Serialize(frame.Context, shared);
        return new FrameCopy(frame.Number, buffer, bytes.Length, [.. frame.Context.Players], shared.ToArray());
    }
}
