using Draskel.Lockstep;
using Draskel.Online;

namespace Draskel.Trials.Sync;

/// One player's machine with its line to the relay.
public sealed class TrialPeer : TrialConnection, ITickRecorder
{
    private readonly FrameComparison _comparison;
    private readonly Random _random;
    private readonly TimeSpan _frameLength;
    private readonly TimeSpan _start;
    private TimeSpan _settled;
    private TimeSpan _lastFrame;
    private TimeSpan _nextFrame;

    public TrialPeer(int seat, int seed, TimeSpan start, TrialSettings settings, FrameComparison comparison)
        : base(seat, seed, start, settings.Line)
    {
        _start = start;
        _comparison = comparison;
        _random = new Random(seed);
        _frameLength = TimeSpan.FromSeconds(1.0 / _random.Next(50, 75));
        _lastFrame = _nextFrame = start;
        Hands = new ScriptedInput(settings.Raid.CreatePlayer(seed + 4), seed + 3);
        Session = new NetworkedSession(
            new SessionArguments
            {
                Game = settings.Raid.Game,
                Assets = settings.Raid.Assets,
                Callbacks = Hands,
                Slots = RoomOptions.Places,
                Recorder = this,
                Draw = (_, seed) => settings.Raid.CreateConfig(seed),
            },
            this);
    }

    public NetworkedSession Session { get; }
    public ScriptedInput Hands { get; }

    /// The most ticks that were guessed, and so stepped again.
    public int LongestRollback { get; private set; }

    /// So many ticks the raid was ahead of what this machine knew of it.
    public int FurthestBehind { get; private set; }

    /// Its frame is what the others have.
    public bool IsRight { get; private set; } = true;

    /// Its frame was changed on purpose: a difference is no fault.
    public bool IsDamaged { get; set; }

    /// It runs along with the others.
    public bool IsEstablished => !Session.IsOver && IsRight && !IsDamaged && !Session.IsCatchingUp && Session.Game?.Verified.Number > 0;

    /// What its simulation had to say.
    public List<(int Tick, string Text)> Lines { get; } = [];

    public TimeSpan Lifetime => _lastFrame - _start;

    protected override bool IsOver => Session.IsOver;

    /// Draws all pictures whose time has come.
    public void RunUntil(TimeSpan time)
    {
        for (; _nextFrame < time && !Session.IsOver; _nextFrame += _frameLength * (0.8 + (0.4 * _random.NextDouble())))
        {
            Up.Now = _nextFrame;
            Session.Update(_nextFrame - _lastFrame);
            _lastFrame = _nextFrame;
            if (Session.Game is { } game) LongestRollback = Math.Max(LongestRollback, game.Predicted.Number - game.Verified.Number);
        }

        DropRead();
    }

    /// No picture is drawn for so long.
    public void StandStill(TimeSpan time)
    {
        _nextFrame += time;
        _settled = _nextFrame + TimeSpan.FromSeconds(2);
    }

    /// Looks how far the relay has come meanwhile.
    public void Compare(int tick)
    {
        if (Up.Now > _settled && Session is { IsOver: false, Game.Verified.Number: > 0 and var known })
            FurthestBehind = Math.Max(FurthestBehind, tick - known);
    }

    public override void ReleaseLine()
    {
        base.ReleaseLine();
        Session.ReleaseFrames();
    }

    void ITickRecorder.Started(Frame frame)
    {
        _settled = Up.Now + TimeSpan.FromSeconds(2);
        frame.Context.Log.Written = (level, line) =>
        {
            if (level > LogLevel.Info) Lines.Add((frame.Number, line));
        };
    }

    void ITickRecorder.Stepped(Frame frame, TickData data)
    {
        IsRight = _comparison.Check(frame, IsDamaged) ?? IsRight;

        // At first the clock has to find the line's speed, and no input gets through a dead line.
        if (Session.IsCatchingUp) _settled = Up.Now + TimeSpan.FromSeconds(2);
        if (Up.Now > _settled && !Up.WasDead) Hands.SeeConfirmed(frame.Number, data.Inputs[Session.LocalSlots[0]]);
    }
}
