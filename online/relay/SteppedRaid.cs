using Draskel.Lockstep;

namespace Draskel.Online;

/// A room's raid as the relay steps it: beside the relay's own thread, so that no tick holds up its room or others. At any time one
/// side has the referee alone: `run`'s work, or whoever calls this. `see` and `give` take what comes of it.
internal sealed class SteppedRaid(Func<Referee?> begin, Func<Action, Task> run, Action<RefereeReport> see, Action<SentFrame> give)
{
    /// Ticks in one turn. A raid that is late holds up no others meanwhile, and its players go on as soon as it has made up for a few.
    private const int MostAtOnce = 2 * NetworkedSession.ChecksumInterval;

    private readonly List<RefereeReport> _sights = [];
    private readonly List<RefereeTick> _next = [], _stepping = [];
    private Referee? _referee;
    private Task _work = Task.CompletedTask;
    private SentFrame? _frame;
    private int _newest;
    private bool _isDue, _isFrameWanted;

    /// Only for who steps by hand.
    public Frame? Frame => _referee?.Frame;

    /// So many ticks aren't stepped yet.
    public int Behind => _next.Count + _stepping.Count;

    /// In place of other threads, or what happens in a trial would depend on how busy the machine is.
    public static Task AtOnce(Action work)
    {
        work();
        return Task.CompletedTask;
    }

    /// The first one makes the raid. All others wait until machines compare what is true, and are stepped at once: in between, other rooms' raids push
    /// this one out of the processor's caches.
    public void Add(in RefereeTick tick)
    {
        _next.Add(tick);
        _isDue |= ++_newest == 1 || _newest % NetworkedSession.ChecksumInterval == 0;
    }

    /// Somebody needs the newest frame.
    public void Want() => _isFrameWanted = true;

    /// Tells what has come of the last work, and begins the next. A fault in it is thrown here.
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

    /// Nobody is there any more.
    public void End() => _work.ContinueWith(_ => _referee?.Dispose(), TaskScheduler.Default);

    private void Work(bool isFrameWanted)
    {
        _referee ??= begin() ?? throw new UnknownMode();
        foreach (var tick in _stepping)
        {
            if (_referee.Step(tick) is { } sight) _sights.Add(sight);
        }

        if (isFrameWanted) _frame = _referee.Pack();
    }

    private void Tell()
    {
        if (!_work.IsCompleted) return;
        _work.GetAwaiter().GetResult();
        _stepping.Clear();
        _sights.ForEach(see);
        _sights.Clear();
        if (_frame is not { } frame) return;
        (_frame, _isFrameWanted) = (null, false);
        give(frame);
    }
}

/// What its players have asked for can't be played.
internal sealed class UnknownMode : Exception;
