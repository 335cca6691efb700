using System.Buffers.Binary;
using System.IO.Compression;

namespace Draskel.Lockstep;

/// <summary>The state of a raid at one tick, as it is sent to another machine: the frame, what players have brought, and the state of systems that are
/// <c>IStateOutsideFrame</c>.</summary>
internal sealed class FrameSnapshot
{
    private const int MostBesideFrame = 16 << 20;

    /// <summary>The most that a snapshot takes, unpacked. Packed, it is far shorter.</summary>
    public const int MostBytes = 4 + MostBesideFrame + FrameMemory.BlockSize;

    /// <summary>The greatest size of a snapshot from a relay after decompression: three times as much as raids need. Without a limit, a harmful relay could
    /// send a few bytes that fill the memory.</summary>
    private const int MostFromRelay = 8 << 20;

    private readonly PlayerData?[] _players;
    private readonly Action[] _shared;

    private FrameSnapshot(Frame frame, PlayerData?[] players, Action[] shared) => (Frame, _players, _shared) = (frame, players, shared);

    /// <summary>The frame of the snapshot. The code that called <c>Unpack</c> has to dispose it.</summary>
    public Frame Frame { get; }

    public static byte[] Pack(FrameToCompare copy)
    {
        var whole = new byte[4 + copy.Beside.Length + copy.Bytes.Length];
        BinaryPrimitives.WriteInt32LittleEndian(whole, copy.Beside.Length);
        copy.Beside.CopyTo(whole, 4);
        copy.Bytes.CopyTo(whole.AsSpan(4 + copy.Beside.Length));

        var packed = new byte[BrotliEncoder.GetMaxCompressedLength(whole.Length)];
        BrotliEncoder.TryCompress(whole, packed, out var length, quality: 1, window: 22);
        return packed[..length];
    }

    /// <summary>Reads a snapshot. Null: it can't be read, could do harm, or isn't the frame that <c>asked</c> describes. The session doesn't change before
    /// <c>TakeOver</c>.</summary>
    public static FrameSnapshot? Unpack(SessionContext context, ReadOnlySpan<byte> packed, Baseline? asked = null)
    {
        var whole = new byte[asked != null ? MostFromRelay : MostBytes];
        if (!BrotliDecoder.TryDecompress(packed, whole, out var length) || length < 4) return null;

        var besideLength = BinaryPrimitives.ReadInt32LittleEndian(whole);
        if (besideLength < 0 || besideLength > length - 4) return null;
        var beside = whole.AsSpan(4, besideLength);
        var bytes = whole.AsSpan(4 + besideLength, length - 4 - besideLength);
        if (asked != null && FrameToCompare.ChecksumOf(beside, bytes) != asked.Checksum) return null;

        var frame = new Frame(context, verified: true);
        if (frame.TryLoad(bytes) && (asked == null || frame.Number == asked.Tick)
            && ReadBeside(context, beside) is var (players, shared)) return new FrameSnapshot(frame, players, shared);

        frame.Dispose();
        return null;
    }

    /// <summary>Continues the session from this snapshot.</summary>
    public void TakeOver(params ReadOnlySpan<Frame> frames)
    {
        foreach (var frame in frames) frame.CopyFrom(Frame);
        _players.CopyTo(Frame.Context.Players, 0);
        foreach (var takeOver in _shared) takeOver();
    }

    private static (PlayerData?[] Players, Action[] Shared)? ReadBeside(SessionContext context, ReadOnlySpan<byte> bytes)
    {
        var stream = BitStream.Read(bytes);
        byte[]? shared = null;
        stream.Serialize(ref shared);
        var players = new PlayerData?[context.PlayerCount];
        for (var slot = 0; slot < players.Length; slot++)
        {
            var present = false;
            stream.Serialize(ref present);
            if (!present) continue;
            var before = stream.BytesLeft;
            players[slot] = context.Definition.CreatePlayerData();
            players[slot]!.Serialize(stream);
            if (before - stream.BytesLeft > PackedData.MaxBytes) return null;
        }

        var sharedStream = BitStream.Read(shared);
        var steps = new List<Action>();
        foreach (var system in context.Systems.OfType<IStateOutsideFrame>())
        {
            if (system.Read(context, sharedStream) is not { } takeOver) return null;
            steps.Add(takeOver);
        }

        return stream.IsCorrupt || sharedStream.IsCorrupt ? null : (players, [.. steps]);
    }
}
