using Draskel.Lockstep;

namespace Draskel.Headless.Sync;

/// Goes back some ticks after every tick and steps them again: whatever a system keeps outside the frame shows up at once.
internal sealed class RollbackCheck(int ticks) : ITickRecorder
{
    private readonly Queue<(byte[] Before, TickData Data, ulong After)> _past = new();
    private byte[] _before = [];

    public int Ticks { get; private set; }

    /// None as long as every tick gives the same frame again.
    public string? FirstDifference { get; private set; }

    public void Started(Frame frame) => _before = frame.Bytes.ToArray();

    public void Stepped(Frame frame, TickData data)
    {
        Ticks++;
        _past.Enqueue((_before, Copy(data), frame.Checksum()));
        if (_past.Count > ticks) _past.Dequeue();

        var now = frame.Bytes.ToArray();
        _before = now;
        frame.CopyFrom(_past.Peek().Before);
        foreach (var (_, again, after) in _past)
        {
            Simulator.Step(frame, again);
            if (frame.Checksum() == after) continue;
            FirstDifference ??= frame.Number == Ticks ? FrameText.Differences(frame, now)[0] : $"tick {frame.Number}   differs when it is stepped again";
        }

        frame.CopyFrom(now);
    }

    private static TickData Copy(TickData data)
    {
        var copy = new TickData(data.Inputs.Length);
        data.Inputs.CopyTo(copy.Inputs, 0);
        data.Commands.CopyTo(copy.Commands, 0);
        data.Players.CopyTo(copy.Players, 0);
        return copy;
    }
}
