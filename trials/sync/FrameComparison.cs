using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>Compares every verified frame of every peer with that of the peer that reached its tick first.</summary>
public sealed class FrameComparison
{
    /// <summary>How many of the last frames are kept, to name the field that differs.</summary>
    private const int KeptFrames = 180;

    private readonly Lock _lock = new();
    private readonly Dictionary<int, ulong> _checksums = [];
    private readonly (int Tick, byte[] Bytes, int Length)[] _frames = new (int, byte[], int)[KeptFrames];

    /// <summary>How many ticks at least one undamaged machine has run.</summary>
    public int Ticks => _checksums.Count;

    /// <summary>How many frames were compared with another machine's.</summary>
    public long Compared { get; private set; }

    /// <summary>The first difference between frames that weren't changed on purpose, or the first honest frame that other machines would refuse. Null: none so
    /// far.</summary>
    public string? FirstDifference { get; private set; }

    /// <summary>The longest list in any frame so far. Frames are searched for it once a second.</summary>
    public (string Name, int Count) LongestList { get; private set; }

    /// <summary>Whether the frame equals the first one of its tick. That first one counts as equal. Null: no other frame of this tick was kept, and this one is
    /// damaged. <c>isDamaged</c>: the frame was changed on purpose, so it may differ.</summary>
    public bool? Check(Frame frame, bool isDamaged)
    {
        var checksum = frame.Checksum();
        lock (_lock)
        {
            if (!_checksums.TryGetValue(frame.Number, out var first))
            {
                if (isDamaged) return null;
                _checksums.Add(frame.Number, checksum);
                Keep(frame);
                if (frame.Number % 60 == 0) Examine(frame);
                return true;
            }

            Compared++;
            if (checksum == first) return true;
            if (!isDamaged) FirstDifference ??= Describe(frame);
            return false;
        }
    }

    /// <summary>Checks that other machines would accept this honest frame, and looks for the longest list.</summary>
    private void Examine(Frame frame)
    {
        var check = FrameValidator.Of(frame);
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
            ? FrameDump.Differences(frame, kept.Bytes.AsSpan(0, kept.Length))[0]
            : $"tick {frame.Number}   too long ago to name the field";
    }
}
