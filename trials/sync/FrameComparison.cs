using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// Compares every true tick of every peer with what the first one that reached it had.
public sealed class FrameComparison
{
    /// Frames that stay at hand, to name the field that differs.
    private const int KeptFrames = 180;

    private readonly Lock _lock = new();
    private readonly List<ulong> _checksums = [0];
    private readonly (int Tick, byte[] Bytes, int Length)[] _frames = new (int, byte[], int)[KeptFrames];

    public int Ticks => _checksums.Count - 1;

    /// Frames that were laid beside another machine's.
    public long Compared { get; private set; }

    /// None as long as all are alike.
    public string? FirstDifference { get; private set; }

    /// Of all frames, looked at once a second.
    public (string Name, int Count) LongestList { get; private set; }

    /// False when the frame isn't what others had at its tick; none when nobody else has been there. `isDamaged`: no wonder.
    public bool? Check(Frame frame, bool isDamaged)
    {
        var checksum = frame.Checksum();
        lock (_lock)
        {
            if (frame.Number == _checksums.Count)
            {
                if (isDamaged) return null;
                _checksums.Add(checksum);
                Keep(frame);
                if (frame.Number % 60 == 0) Examine(frame);
                return true;
            }

            // The others are behind somebody whose last tick was damaged.
            if (frame.Number > _checksums.Count) return null;
            Compared++;
            if (_checksums[frame.Number] == checksum) return true;
            if (!isDamaged) FirstDifference ??= Describe(frame);
            return false;
        }
    }

    /// Whoever needs an honest frame has to take it.
    private void Examine(Frame frame)
    {
        var check = FrameCheck.Of(frame);
        if (!check.IsFine) FirstDifference ??= $"tick {frame.Number}   would be refused by others";
        if (check.LongestList.Count > LongestList.Count) LongestList = check.LongestList;
    }

    private void Keep(Frame frame)
    {
        ref var kept = ref _frames[frame.Number % KeptFrames];
        if (kept.Bytes == null || kept.Bytes.Length < frame.UsedBytes) kept.Bytes = new byte[frame.UsedBytes * 5 / 4];
        frame.Bytes.CopyTo(kept.Bytes);
        kept = (frame.Number, kept.Bytes, frame.UsedBytes);
    }

    private string Describe(Frame frame)
    {
        var kept = _frames[frame.Number % KeptFrames];
        return kept.Tick == frame.Number
            ? FrameText.Differences(frame, kept.Bytes.AsSpan(0, kept.Length))[0]
            : $"tick {frame.Number}   too long ago to name the field";
    }
}
