namespace Draskel.Lockstep;

/// <summary>A session whose players sit at several machines. All machines run the same confirmed ticks. Until these come, the session predicts them with this
/// machine's own inputs, so that its player doesn't feel the lag.</summary>
public sealed partial class NetworkedSession : Session
{
    /// <summary>At most this many ticks are predicted.</summary>
    public const int MostTicksAhead = 60;

    /// <summary>How often machines compare their frames: once in so many ticks.</summary>
    public const int ChecksumInterval = 30;

    /// <summary>How many confirmed ticks a session has room for until it runs them. The relay sends fewer to a player who joins late.</summary>
    public const int MostTicksToCatchUp = 4096;

    /// <summary>How many confirmed ticks run at once at most. Without this limit, the picture would freeze while a player who has joined late catches up, or
    /// after the program has hung.</summary>
    private const int MostConfirmedAtOnce = 120;

    /// <summary>How many ticks get an input of their own for each picture. If more ticks are due, the earliest of them repeat the last input.</summary>
    private const int MostInputsAtOnce = 5;

    /// <summary>A player who joins late can play as soon as his machine is fewer ticks behind than this.</summary>
    private const int NearEnough = 10;

    private readonly PlayerInput[] _inputs = new PlayerInput[128];
    private readonly FramesToCompare _copies = new();

    // The relay's `Start` message replaces these three: it brings the number of players and the tick rate.
    private ConfirmedTicks _confirmed = new(0);
    private TickData _data = new(0);
    private SteeredClock _clock = new(1);

    /// <summary>Ticks are predicted up to this one. The next input of this machine is for the tick after it.</summary>
    private int _ahead;
    private int _confirmedAtOnce;
    private bool _isUpToDate;

    public override Fixed TickFraction => _clock.TickFraction;

    public override bool IsCatchingUp => _confirmedAtOnce > ChecksumInterval;

    internal override int SilentTicks(int slot) => _confirmed.Silent[slot];

    protected override void Advance(TimeSpan elapsed)
    {
        var game = Game!;
        game.Transforms.ForgetErrors();
        Advance(game, elapsed);
        if (!IsOver) game.Transforms.Show(game.Predicted);
    }

    private void Advance(Game game, TimeSpan elapsed)
    {
        // Waits for the first confirmed tick, with which the raid's time begins.
        if (_confirmed.Newest == 0) return;

        RunConfirmed(game);
        if (IsOver) return;

        if (_confirmedAtOnce > 0) game.Predicted.CopyFrom(game.Verified);
        _isUpToDate |= _confirmed.Newest - game.Verified.Number < NearEnough;
        if (!_isUpToDate)
        {
            // Sends no input while this machine catches up: the input would be for a tick that the relay confirmed long ago.
            SendInputs(0);
            return;
        }

        var due = TicksDue(elapsed, game.Verified.Number);
        if (_confirmedAtOnce == MostConfirmedAtOnce) return;

        var shown = _ahead + due;
        Predict(game, shown);
        while (_ahead < shown && !IsOver)
        {
            var isPast = _ahead < shown - MostInputsAtOnce;
            _inputs[(_ahead + 1) & 127] = isPast ? _inputs[_ahead & 127] : Callbacks.PollInput(game, LocalSlots[0]);
            _ahead++;
            if (!isPast) SendInputs(_ahead);
            Predict(game, shown);
        }
    }

    private void RunConfirmed(Game game)
    {
        _confirmedAtOnce = 0;
        if (_resynced)
        {
            _resynced = false;
            Callbacks.OnResynced(game);
        }

        while (TryRunConfirmed(game)) { }
    }

    private bool TryRunConfirmed(Game game)
    {
        if (IsOver || _confirmedAtOnce == MostConfirmedAtOnce || !_confirmed.TryTake(game.Context, _data)) return false;
        _confirmedAtOnce++;
        if (game.Verified.Number + 1 >= _ahead) game.Transforms.Remember(game.Verified);
        Simulator.Step(game.Verified, _data);
        game.Transforms.Compare(game.Verified);
        _arguments.Recorder?.Stepped(game.Verified, _data);
        if (Game != null) Callbacks.OnSimulated(game);
        if (!IsOver && game.Verified.Number % ChecksumInterval == 0) HashLater(game.Verified);
        return true;
    }

    /// <summary>For how many new ticks an input is needed now. These ticks are ahead of the confirmed ones, but by no more than
    /// <c>MostTicksAhead</c>.</summary>
    private int TicksDue(TimeSpan elapsed, int verified)
    {
        var isBehind = _confirmedAtOnce == MostConfirmedAtOnce;
        var due = _clock.Advance(elapsed, isBehind ? 0 : Math.Max(0, verified + MostTicksAhead - _ahead));
        var shown = _ahead + due;
        if (verified > _ahead)
        {
            // After a long frame, some of the ticks that are due were confirmed in the meantime. They need no input any more.
            _inputs[verified & 127] = _inputs[_ahead & 127];
            _ahead = verified;
        }

        // At least one tick gets an input: the clock learns only from inputs how far ahead it should be.
        var most = isBehind ? 0 : Math.Max(0, verified + MostTicksAhead - _ahead);
        var allowed = due == 0 ? 0 : Math.Min(Math.Max(shown - _ahead, 1), most);

        // Sends a message without an input. The relay must learn which ticks have arrived. Otherwise, it would only repeat the newest ones.
        if (allowed == 0 && due > 0) SendInputs(0);
        return allowed;
    }

    /// <summary>Predicts ticks up to the newest one that has an input of the local player. All other players are predicted to repeat their last input.
    /// <c>shown</c>: the tick that the next picture shows.</summary>
    private void Predict(Game game, int shown)
    {
        var own = LocalSlots[0];

        // Limits the number of ticks: a frame from the relay may have taken this machine far back.
        var last = Math.Min(_ahead, game.Verified.Number + MostTicksAhead);
        while (game.Predicted.Number < last)
        {
            _data.Clear();
            for (var slot = 0; slot < _data.Inputs.Length; slot++) _data.Inputs[slot] = _confirmed.Inputs[slot].Repeated;
            if (!_data.Inputs[own].Absent) _data.Inputs[own] = _inputs[(game.Predicted.Number + 1) & 127];
            if (game.Predicted.Number == shown - 1) game.Transforms.Remember(game.Predicted);
            Simulator.Step(game.Predicted, _data);
            game.Transforms.Compare(game.Predicted);
        }
    }
}
