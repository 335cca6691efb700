using System.Buffers.Binary;
using System.IO.Compression;
using Draskel.Lockstep;

namespace Draskel.Trials.Cheating;

/// Puts something else into each frame that the relay asks for, so well packed that it can be read.
public sealed class FrameForgery(int seed)
{
    private readonly Random _random = new(seed);
    private readonly List<byte> _frame = [];

    /// What is said in place of a message. None as long as the frame isn't whole.
    public byte[]? Forge(byte[] message)
    {
        var reader = new MessageReader(message);
        if (reader.Kind != MessageKind.Snapshot) return message;
        var (tick, left) = (reader.Tick(), reader.Tick());
        _frame.AddRange(reader.Rest());
        if (left > 0) return null;

        var forged = Change([.. _frame]);
        _frame.Clear();
        return new MessageWriter().Begin(MessageKind.Snapshot).Tick(tick).Tick(0).Bytes(forged).Written.ToArray();
    }

    private byte[] Change(byte[] packed)
    {
        using var content = new MemoryStream();
        using (var unpacking = new BrotliStream(new MemoryStream(packed), CompressionMode.Decompress)) unpacking.CopyTo(content);
        var whole = content.ToArray();

        // Somewhere behind the head, where values are.
        BinaryPrimitives.WriteInt32LittleEndian(whole.AsSpan(_random.Next(whole.Length / 2, whole.Length - 4)), int.MaxValue);
        using var result = new MemoryStream();
        using (var packing = new BrotliStream(result, CompressionLevel.Fastest)) packing.Write(whole);
        return result.ToArray();
    }
}
