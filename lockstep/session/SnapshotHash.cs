using System.Buffers.Binary;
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

    private static ulong End(IncrementalHash hash)
    {
        Span<byte> bytes = stackalloc byte[SHA256.HashSizeInBytes];
        hash.GetHashAndReset(bytes);
        return BinaryPrimitives.ReadUInt64LittleEndian(bytes);
    }
}
