using System.IO.Hashing;

namespace Draskel.Lockstep;

/// <summary>A copy of a frame, and of the state at its tick that isn't part of the frame: what players have brought, and the state of systems that are
/// <c>IStateOutsideFrame</c>.</summary>
internal sealed class FrameToCompare
{
    private readonly int _length;
    private readonly PlayerData?[] _players;
    private readonly byte[] _shared;
    private readonly Lazy<byte[]> _beside;
    private readonly Lazy<ulong> _checksum;

    private FrameToCompare(Frame frame, byte[] buffer, byte[] shared)
    {
        Tick = frame.Number;
        Buffer = buffer;
        _length = frame.UsedBytes;
        _players = [.. frame.Context.Players];
        _shared = shared;
        _beside = new(WriteBeside);
        _checksum = new(() => ChecksumOf(Beside, Bytes));
    }

    public int Tick { get; }
    public byte[] Buffer { get; }
    public ReadOnlySpan<byte> Bytes => Buffer.AsSpan(0, _length);

    /// <summary>The state that isn't part of the frame, in the form in which it is sent with the frame.</summary>
    public byte[] Beside => _beside.Value;

    /// <summary>The checksum that machines compare. It is computed at the first use. If another thread is computing it already, this waits for the
    /// result.</summary>
    public ulong Checksum => _checksum.Value;

    /// <summary>Copies a frame, into <c>buffer</c> if that is large enough.</summary>
    public static FrameToCompare Of(Frame frame, byte[]? buffer = null)
    {
        var bytes = frame.Bytes;
        if (buffer == null || buffer.Length < bytes.Length) buffer = new byte[bytes.Length + (bytes.Length / 4)];
        bytes.CopyTo(buffer);

        var shared = BitStream.Write();
        foreach (var system in frame.Context.Systems.OfType<IStateOutsideFrame>()) system.Write(shared);
        return new FrameToCompare(frame, buffer, shared.ToArray());
    }

    /// <summary>The checksum of a frame and the state that is sent with it. It finds mistakes, but doesn't protect against forgery. It needn't: the relay only
    /// trusts its own frame.</summary>
    public static ulong ChecksumOf(ReadOnlySpan<byte> beside, ReadOnlySpan<byte> frame) =>
        XxHash3.HashToUInt64(frame, seed: (long)XxHash3.HashToUInt64(beside));

    /// <summary>Starts to compute the checksum on another thread.</summary>
    public void Hash() => Task.Run(() => Checksum);

    private byte[] WriteBeside()
    {
        var beside = BitStream.Write();
        byte[]? shared = _shared;
        beside.Serialize(ref shared);
        foreach (var player in _players)
        {
            var present = player != null;
            beside.Serialize(ref present);
            player?.Serialize(beside);
        }

        return beside.ToArray();
    }
}
