using System.Buffers.Binary;
using System.IO.Compression;

namespace Draskel.Lockstep;

/// A raid at one tick as it travels to another machine: the frame's block, what the players had brought, and what systems keep outside.
internal static class FrameSnapshot
{
    private const int MostBesideFrame = 16 << 20;

    public static byte[] Pack(SessionContext context, FrameCopy copy)
    {
        var beside = BitStream.Write();
        foreach (var player in copy.Players)
        {
            var present = player != null;
            beside.Serialize(ref present);
            player?.Serialize(beside);
        }

        foreach (var system in context.Systems.OfType<IOutsideFrame>()) system.Save(context, copy.Tick, beside);

        var besideBytes = beside.ToArray();
        var whole = new byte[4 + besideBytes.Length + copy.Length];
        BinaryPrimitives.WriteInt32LittleEndian(whole, besideBytes.Length);
        besideBytes.CopyTo(whole, 4);
        copy.Bytes.CopyTo(whole.AsSpan(4 + besideBytes.Length));

        var packed = new byte[BrotliEncoder.GetMaxCompressedLength(whole.Length)];
        BrotliEncoder.TryCompress(whole, packed, out var length, quality: 1, window: 22);
        return packed[..length];
    }

    /// The frame that a snapshot holds, or none when it isn't the one with this checksum or could do harm.
    /// What comes beside it is taken over only when `load` is called.
    public static Frame? Unpack(SessionContext context, ReadOnlySpan<byte> packed, ulong checksum, out Action load)
    {
        load = () => { };
        var whole = new byte[4 + MostBesideFrame + FrameMemory.BlockSize];
        if (!BrotliDecoder.TryDecompress(packed, whole, out var length) || length < 4) return null;

        var besideLength = BinaryPrimitives.ReadInt32LittleEndian(whole);
        if (besideLength < 0 || besideLength > length - 4) return null;

        var beside = whole.AsMemory(4, besideLength);
        var frame = new Frame(context, verified: true);
        if (!frame.TryLoad(whole.AsSpan(4 + besideLength, length - 4 - besideLength)) || frame.Checksum() != checksum)
        {
            frame.Dispose();
            return null;
        }

        load = () => LoadBeside(context, beside.Span);
        return frame;
    }

    private static void LoadBeside(SessionContext context, ReadOnlySpan<byte> bytes)
    {
        var stream = BitStream.Read(bytes);
        for (var slot = 0; slot < context.PlayerCount; slot++)
        {
            var present = false;
            stream.Serialize(ref present);
            context.Players[slot] = present ? context.Game.CreatePlayerData() : null;
            context.Players[slot]?.Serialize(stream);
        }

        foreach (var system in context.Systems.OfType<IOutsideFrame>()) system.Load(context, stream);
        if (stream.IsCorrupt) context.Log.Error("What came beside the frame of another machine was cut. This raid may differ from now on.");
    }
}
