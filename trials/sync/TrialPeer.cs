using Draskel.Lockstep;
using Draskel.Online;

namespace Draskel.Trials.Sync;

/// <summary>One player's machine with its connection to the relay.</summary>
public sealed class TrialPeer : TrialConnection, ITickRecorder
{
    private readonly FrameComparison _comparison;
    private readonly Random _random;
    private readonly TimeSpan _frameLength;
    private readonly TimeSpan _start;
    private TimeSpan _settled;
    private TimeSpan _lastFrame;
    private TimeSpan _nextFrame;
    private TimeSpan _standstill;

    public TrialPeer(int seat, int seed, TimeSpan start, TrialSettings settings, FrameComparison comparison)
        : base(seat, seed, start, settings.Quality)
    {
        _start = start;
        _comparison = comparison;
        _random = new Random(seed);
        _frameLength = TimeSpan.FromSeconds(1.0 / _random.Next(50, 75));
        _lastFrame = _nextFrame = start;
        Hands = new SeededInput(settings.Raid.CreatePlayer(seed + 4), seed + 3);
        Session = new NetworkedSession(
            new SessionArguments
            {
                Definition = settings.Raid.Definition,
                Assets = settings.Raid.Assets,
                Callbacks = Hands,
                Slots = RoomOptions.Places,
                Recorder = this,
                MakeConfig = (_, seed) => settings.Raid.CreateConfig(seed),
            },
            this);
    }

    public NetworkedSession Session { get; }
    public SeededInput Hands { get; }

    /// <summary>At most how many ticks this machine had predicted beyond its last verified one. After a rollback, so many ticks have to be run again.</summary>
    public int LongestRollback { get; private set; }

    /// <summary>At most how many ticks this machine's raid was behind the relay's.</summary>
    public int FurthestBehind { get; private set; }

    /// <summary>Whether this machine's frame equals the others'.</summary>
    public bool IsRight { get; private set; } = true;

    /// <summary>Whether this machine's frame was changed on purpose, so that a difference is no fault.</summary>
    public bool IsDamaged { get; set; }

    /// <summary>Whether this machine plays the same raid as the others, and isn't catching up.</summary>
    public bool IsEstablished => !Session.IsOver && IsRight && !IsDamaged && !Session.IsCatchingUp && Session.Game?.Verified.Number > 0;

    /// <summary>Warnings and errors that the simulation has logged.</summary>
    public List<(int Tick, string Text)> LoggedLines { get; } = [];

    public TimeSpan Lifetime => _lastFrame - _start;

    /// <summary>How long this machine has been drawing pictures: its lifetime without the times in which it stood still.</summary>
    public TimeSpan Awake { get; private set; }

    protected override bool IsOver => Session.IsOver;

    /// <summary>Updates the session for each picture that the machine would draw before <c>time</c>.</summary>
    public void RunUntil(TimeSpan time)
    {
        for (; _nextFrame < time && !Session.IsOver; _nextFrame += _frameLength * (0.8 + (0.4 * _random.NextDouble())))
        {
            Up.Now = _nextFrame;
            Session.Update(_nextFrame - _lastFrame);
            Awake += _nextFrame - _lastFrame - _standstill;
            _standstill = default;
            _lastFrame = _nextFrame;
            if (Session.Game is { } game) LongestRollback = Math.Max(LongestRollback, game.Predicted.Number - game.Verified.Number);
        }

        DropRead();
    }

    /// <summary>Draws no picture for this long, as a machine that loads something.</summary>
    public void StandStill(TimeSpan time)
    {
        _nextFrame += time;
        _standstill += time;
        _settled = _nextFrame + TimeSpan.FromSeconds(2);
    }

    /// <summary>Measures how far this machine is behind the relay, which has reached <c>tick</c>.</summary>
    public void Compare(int tick)
    {
        if (Up.Now > _settled && Session is { IsOver: false, Game.Verified.Number: > 0 and var known })
            FurthestBehind = Math.Max(FurthestBehind, tick - known);
    }

    public override void ReleaseConnection()
    {
        base.ReleaseConnection();
        Session.ReleaseFrames();
    }

    void ITickRecorder.Started(Frame frame)
    {
        _settled = Up.Now + TimeSpan.FromSeconds(2);
        frame.Context.Log.Written = (level, line) =>
        {
            if (level > LogLevel.Info) LoggedLines.Add((frame.Number, line));
        };
    }

    void ITickRecorder.Stepped(Frame frame, TickData data)
    {
        IsRight = _comparison.Check(frame, IsDamaged) ?? IsRight;

        // Measures how late inputs count, but not at first, while the clock adapts to the connection's delay, and not during a blackout, when no input gets
        // through.
        if (Session.IsCatchingUp) _settled = Up.Now + TimeSpan.FromSeconds(2);
        if (Up.Now > _settled && !Up.WasDead) Hands.SeeConfirmed(frame.Number, data.Inputs[Session.LocalSlots[0]]);
    }
}
