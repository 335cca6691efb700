using System.Buffers;
using System.Buffers.Binary;
using System.IO.Compression;
using System.Security.Cryptography;

namespace Draskel.Lockstep;

/// What machines compare of a raid at one tick: the frame with all that travels beside it. Nobody can make up another raid of the same hash.
public static class SnapshotHash
{
    /// Raids have a third of it. Whoever packs more into a few kilobytes only wants to keep the relay busy.
    internal const int MostUnpacked = 8 << 20;

    internal static ulong Of(ReadOnlySpan<byte> beside, ReadOnlySpan<byte> frame)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        Span<byte> length = stackalloc byte[4];
        BinaryPrimitives.WriteInt32LittleEndian(length, beside.Length);
        hash.AppendData(length);
        hash.AppendData(beside);
        hash.AppendData(frame);
        return End(hash);
    }

    /// The same of a snapshot as it travels, without taking it in. None for one that can't be unpacked, or is larger than any raid.
    public static ulong? OfPacked(ReadOnlySpan<byte> packed)
    {
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        using var decoder = new BrotliDecoder();
        var part = ArrayPool<byte>.Shared.Rent(1 << 16);
        try
        {
            var left = MostUnpacked;
            while (true)
            {
                var status = decoder.Decompress(packed, part, out var read, out var written);
                packed = packed[read..];
                left -= written;
                if (left < 0 || status is OperationStatus.InvalidData or OperationStatus.NeedMoreData) return null;
                hash.AppendData(part, 0, written);
                if (status == OperationStatus.Done) return packed.IsEmpty ? End(hash) : null;
            }
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(part);
        }
    }

    private static ulong End(IncrementalHash hash)
    {
        Span<byte> bytes = stackalloc byte[SHA256.HashSizeInBytes];
        hash.GetHashAndReset(bytes);
        return BinaryPrimitives.ReadUInt64LittleEndian(bytes);
    }
}
