using System.Buffers.Binary;
using System.IO.Compression;

namespace Draskel.Lockstep;

/// A raid at one tick as it travels to another machine: the frame's block, what the players had brought, and what systems know outside.
internal static class FrameSnapshot
{
    private const int MostBesideFrame = 16 << 20;

    /// Packing makes nothing longer.
    public const int MostBytes = MostBesideFrame + FrameMemory.BlockSize;

    public static byte[] Pack(FrameCopy copy)
    {
        var beside = BitStream.Write();
        byte[]? shared = copy.Shared;
        beside.Serialize(ref shared);
        foreach (var player in copy.Players)
        {
            var present = player != null;
            beside.Serialize(ref present);
            player?.Serialize(beside);
        }

        var besideBytes = beside.ToArray();
        var whole = new byte[4 + besideBytes.Length + copy.Length];
        BinaryPrimitives.WriteInt32LittleEndian(whole, besideBytes.Length);
        besideBytes.CopyTo(whole, 4);
        copy.Bytes.CopyTo(whole.AsSpan(4 + besideBytes.Length));

        var packed = new byte[BrotliEncoder.GetMaxCompressedLength(whole.Length)];
        BrotliEncoder.TryCompress(whole, packed, out var length, quality: 1, window: 22);
        return packed[..length];
    }

    /// The frame that a snapshot holds, after all that stands beside it was taken over. None when it can't be read, isn't the one with
    /// this checksum, or could do harm.
    public static Frame? Unpack(SessionContext context, ReadOnlySpan<byte> packed, ulong checksum)
    {
        var whole = new byte[4 + MostBesideFrame + FrameMemory.BlockSize];
        if (!BrotliDecoder.TryDecompress(packed, whole, out var length) || length < 4) return null;

        var besideLength = BinaryPrimitives.ReadInt32LittleEndian(whole);
        if (besideLength < 0 || besideLength > length - 4) return null;

        var frame = new Frame(context, verified: true);
        if (frame.TryLoad(whole.AsSpan(4 + besideLength, length - 4 - besideLength))
            && frame.Checksum() == checksum
            && TryLoadBeside(context, whole.AsSpan(4, besideLength))) return frame;

        frame.Dispose();
        return null;
    }

    private static bool TryLoadBeside(SessionContext context, ReadOnlySpan<byte> bytes)
    {
        var stream = BitStream.Read(bytes);
        byte[]? shared = null;
        stream.Serialize(ref shared);
        for (var slot = 0; slot < context.PlayerCount; slot++)
        {
            var present = false;
            stream.Serialize(ref present);
            context.Players[slot] = present ? context.Game.CreatePlayerData() : null;
            context.Players[slot]?.Serialize(stream);
        }

        var sharedStream = BitStream.Read(shared);
        foreach (var system in context.Systems.OfType<ISharedState>()) system.Serialize(context, sharedStream);
        return !stream.IsCorrupt && !sharedStream.IsCorrupt;
    }
}
