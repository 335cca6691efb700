namespace Draskel.Lockstep;

/// <summary>A session whose players sit at several machines. All step the same confirmed ticks. Until these come, the session predicts them
/// with this machine's own inputs, so that its player doesn't feel the lag.</summary>
public sealed partial class NetworkedSession : Session
{
    /// <summary>At most this many ticks are predicted.</summary>
    public const int MostTicksAhead = 60;

    /// <summary>How many ticks lie between two of which all machines compare their frames.</summary>
    public const int ChecksumInterval = 30;

    /// <summary>The relay sends at most this many ticks to a player who comes late, and a session has room for them.</summary>
    public const int MostTicksToCatchUp = 4096;

    /// <summary>At most this many confirmed ticks run for each picture, so that pictures go on after a pause of the program, or when joining late.</summary>
    private const int MostConfirmedAtOnce = 120;

    /// <summary>At most this many ticks for each picture get an input of their own. Earlier ones that are due repeat the last input.</summary>
    private const int MostInputsAtOnce = 5;

    /// <summary>A player who joins late takes part once he is fewer ticks behind than this.</summary>
    private const int NearEnough = 10;

    private readonly PlayerInput[] _inputs = new PlayerInput[128];
    private readonly FrameCopies _copies = new();

    // These get their true values with the relay's `Start` message.
    private ConfirmedTicks _confirmed = new(0);
    private TickData _data = new(0);
    private SteeredClock _clock = new(1);

    /// <summary>The newest tick that this machine has given an input for. It predicts up to here.</summary>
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
        // The raid's time begins with the first confirmed tick.
        if (_confirmed.Newest == 0) return;

        RunConfirmed(game);
        if (IsOver) return;

        if (_confirmedAtOnce > 0) game.Predicted.CopyFrom(game.Verified);
        _isUpToDate |= _confirmed.Newest - game.Verified.Number < NearEnough;
        if (!_isUpToDate)
        {
            // An input of the present would reach the relay far too late.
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

    /// <summary>How many ticks need an input now. They stay ahead of the confirmed ones, but not too far.</summary>
    private int TicksDue(TimeSpan elapsed, int verified)
    {
        if (_ahead < verified)
        {
            _clock.Shift(verified - _ahead);
            _ahead = verified;
        }

        var due = _clock.Advance(elapsed);
        var allowed = _confirmedAtOnce == MostConfirmedAtOnce ? 0 : Math.Clamp(verified + MostTicksAhead - _ahead, 0, due);
        _clock.Shift(allowed - due);

        // Without an input nothing else says which ticks have arrived, and the relay would repeat only the newest ones.
        if (allowed == 0 && due > 0) SendInputs(0);
        return allowed;
    }

    /// <summary>Steps the predicted frame as far as there are inputs, as if all other players went on with what they did last.
    /// <c>shown</c>: the tick that the picture will show.</summary>
    private void Predict(Game game, int shown)
    {
        var own = LocalSlots[0];

        // The relay's frame may have taken this machine far back.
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
