using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>Runs a room's raid for the relay, on another thread than the relay's own, so that a slow tick delays no room. The referee is used either by the
/// work that <c>run</c> does or by the caller of this class, never by both at once. <c>see</c> takes the referee's reports, and <c>give</c> its
/// frames.</summary>
internal sealed class SteppedRaid(Func<Referee?> begin, Func<Action, Task> run, Action<RefereeReport> see, Action<SentFrame> give)
{
    /// <summary>At most how many ticks are stepped at a time. So a raid that is late doesn't delay other raids for long, and its own players go on before it
    /// has caught up completely.</summary>
    private const int MostAtOnce = 2 * NetworkedSession.ChecksumInterval;

    private readonly List<RefereeReport> _reports = [];
    private readonly List<RefereeTick> _next = [], _stepping = [];
    private Referee? _referee;
    private Task _work = Task.CompletedTask;
    private SentFrame? _frame;
    private int _newest;
    private bool _isDue, _isFrameWanted;

    /// <summary>The frame of the relay's own raid. Only for trials and tests that run the relay on their own thread. Otherwise, another thread could be
    /// changing the frame.</summary>
    public Frame? Frame => _referee?.Frame;

    /// <summary>How many ticks aren't stepped yet.</summary>
    public int Behind => _next.Count + _stepping.Count;

    /// <summary>Runs the work at once, without other threads. Otherwise, what happens in a trial would depend on how busy the machine is.</summary>
    public static Task AtOnce(Action work)
    {
        work();
        return Task.CompletedTask;
    }

    /// <summary>Adds a tick. The raid is made with the first one. Later ticks wait until the next checksum is due or a frame is wanted, and are then stepped
    /// together: after each single tick, other rooms' raids would push this one out of the processor's caches.</summary>
    public void Add(in RefereeTick tick)
    {
        _next.Add(tick);
        _isDue |= ++_newest == 1 || _newest % NetworkedSession.ChecksumInterval == 0;
    }

    /// <summary>Asks for the newest frame, which <c>give</c> will get.</summary>
    public void RequestFrame() => _isFrameWanted = true;

    /// <summary>Passes on the results of the last work, and begins the next. A fault in that work is thrown here.</summary>
    public void Advance()
    {
        Tell();
        if (!_work.IsCompleted || !(_isDue || _isFrameWanted)) return;
        _stepping.AddRange(_next.Take(MostAtOnce));
        _next.RemoveRange(0, _stepping.Count);
        _isDue = _next.Count > 0;
        var isFrameWanted = _isFrameWanted;
        _work = run(() => Work(isFrameWanted));
        Tell();
    }

    /// <summary>The room has closed: frees the raid's memory once the last work is done.</summary>
    public void End() => _work.ContinueWith(_ => _referee?.Dispose(), TaskScheduler.Default);

    private void Work(bool isFrameWanted)
    {
        _referee ??= begin() ?? throw new UnknownMode();
        foreach (var tick in _stepping)
        {
            if (_referee.Step(tick) is { } report) _reports.Add(report);
        }

        if (isFrameWanted) _frame = _referee.Pack();
    }

    private void Tell()
    {
        if (!_work.IsCompleted) return;
        _work.GetAwaiter().GetResult();
        _stepping.Clear();
        _reports.ForEach(see);
        _reports.Clear();
        if (_frame is not { } frame) return;
        _frame = null;
        _isFrameWanted = false;
        give(frame);
    }
}

/// <summary>The players have asked for a mode that doesn't exist.</summary>
internal sealed class UnknownMode : Exception;
