using System.Diagnostics;
using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>Goes back some ticks after every tick and steps them again: whatever a system keeps outside the frame shows up at once.</summary>
public sealed class RollbackCheck(int ticks) : ITickRecorder
{
    /// <summary>How many ticks run before times are measured: at first the runtime still compiles.</summary>
    public const int WarmUp = 600;

    /// <summary>The last ticks, the oldest first. Their buffers are used again.</summary>
    private readonly Queue<PastTick> _past = new();
    private readonly List<double> _times = [];
    private byte[] _now = [];
    private int _nowLength;

    public int Ticks { get; private set; }

    public bool IsMeasured => _times.Count > 0;

    /// <summary>How many milliseconds it took on average to go back and step the ticks again.</summary>
    public double Average => _times.DefaultIfEmpty().Average();

    /// <summary>At most how many milliseconds it took in 99 of 100 cases.</summary>
    public double Slowest => _times.Count == 0 ? 0 : _times.Order().ElementAt(_times.Count * 99 / 100);

    /// <summary>Describes the first difference between a tick's frame and the frame after the same tick was run again. Null: there was none so far.</summary>
    public string? FirstDifference { get; private set; }

    public void Started(Frame frame) => Keep(frame, []);

    public void Stepped(Frame frame, TickData data)
    {
        Ticks++;
        _past.Enqueue(new PastTick(_now, _nowLength, Copy(data), frame.Checksum()));
        Keep(frame, _past.Count > ticks ? _past.Dequeue().Buffer : []);

        var eventCount = frame.Context.Events.Pending.Count;
        var clock = Stopwatch.StartNew();
        frame.CopyFrom(_past.Peek().Before);
        foreach (var tick in _past) Simulator.Step(frame, tick.Data);

        if (Ticks > WarmUp) _times.Add(clock.Elapsed.TotalMilliseconds);
        if (frame.Checksum() != _past.Last().After) FirstDifference ??= FindDifference(frame);
        frame.CopyFrom(_now.AsSpan(0, _nowLength));

        // Drops the events of the repeated ticks: they were raised before.
        frame.Context.Events.Drop(eventCount);
    }

    private void Keep(Frame frame, byte[] buffer)
    {
        _nowLength = frame.UsedBytes;
        _now = buffer.Length >= _nowLength ? buffer : new byte[_nowLength * 5 / 4];
        frame.Bytes.CopyTo(_now);
    }

    private string FindDifference(Frame frame)
    {
        frame.CopyFrom(_past.Peek().Before);
        foreach (var tick in _past.SkipLast(1))
        {
            Simulator.Step(frame, tick.Data);
            if (frame.Checksum() != tick.After) return $"tick {frame.Number}   differs when it is stepped again";
        }

        Simulator.Step(frame, _past.Last().Data);
        return FrameDump.Differences(frame, _now.AsSpan(0, _nowLength))
            .FirstOrDefault($"tick {Ticks}   differs only now and then: a system remembers something");
    }

    private static TickData Copy(TickData data)
    {
        var copy = new TickData(data.Inputs.Length);
        data.Inputs.CopyTo(copy.Inputs, 0);
        data.Commands.CopyTo(copy.Commands, 0);
        data.Players.CopyTo(copy.Players, 0);
        return copy;
    }

    private sealed record PastTick(byte[] Buffer, int Length, TickData Data, ulong After)
    {
        public ReadOnlySpan<byte> Before => Buffer.AsSpan(0, Length);
    }
}
