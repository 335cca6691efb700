namespace Draskel.Lockstep;

/// <summary>Runs a little faster or slower than real time, so that this machine's inputs reach the relay just in time over any connection.</summary>
internal sealed class SteeredClock(long tickLength)
{
    /// <summary>How early inputs should reach the relay, in half ticks. Inputs that take longer than usual should still be as early as this.</summary>
    private const int WantedHalfTicks = 3;

    /// <summary>If the clock is late by more ticks than this, it jumps: running faster would take too long. If it is early by more, it runs much
    /// slower.</summary>
    private const int MostTicksOff = 4;

    private readonly long[] _gainedAt = new long[128];

    /// <summary>How far the clock is ahead of real time, because it has run faster or slower.</summary>
    private long _gained;
    private long _waiting;

    /// <summary><c>_early</c>: how early inputs would reach the relay on average if the clock always showed real time. <c>_spread</c>: how much single inputs
    /// differ from that average.</summary>
    private long _early;
    private long _spread;
    private bool _heard;

    /// <summary>How much of the next tick has already passed, from 0 to 1.</summary>
    public Fixed TickFraction => Fixed.FromRaw(Math.Clamp(_waiting, 0, tickLength) * 65536 / tickLength);

    /// <summary>Advances the clock by the time that has passed, and returns how many ticks are due. <c>most</c>: how many of them the session can run
    /// now.</summary>
    public int Advance(TimeSpan elapsed, int most)
    {
        var passed = elapsed.Ticks;
        var wanted = Wanted();
        if (wanted > MostTicksOff * tickLength)
        {
            // Jumps no further than the session can follow. Otherwise, its inputs would stay as late as before, and each jump would cause a longer one.
            var jump = Math.Clamp((most * tickLength) - passed - _waiting, 0, wanted);
            _gained += jump;
            _waiting += jump;
        }
        else
        {
            // Changes the clock's speed by a twentieth if it is off by one tick or more, and by proportionally less if it is off by less. After a slow connection
            // it may be a second early, and all that the player does would count late for long: then it runs a fifth slower.
            var change = Math.Clamp(passed * wanted / tickLength, -passed, passed) / (wanted < -MostTicksOff * tickLength ? 5 : 20);
            _gained += change;
            _waiting += change;
        }

        _waiting += passed;
        var due = _waiting / tickLength;
        _waiting -= due * tickLength;
        return (int)due;
    }

    /// <summary>Called when the input for a tick is sent.</summary>
    public void Sent(int tick) => _gainedAt[tick & 127] = _gained;

    /// <summary>Takes how early the input for a tick has reached the relay, in 64ths of a tick. Below zero: too late.</summary>
    public void Heard(int tick, int early)
    {
        var unsteered = (early * tickLength / 64) - _gainedAt[tick & 127];
        if (!_heard)
        {
            _heard = true;
            _early = unsteered;
            _spread = tickLength / 2;
            return;
        }

        _spread += (Math.Abs(unsteered - _early) - _spread) / 32;
        _early += (unsteered - _early) / 16;
    }

    /// <summary>How much further ahead of real time the clock should be, so that even inputs that take longer than usual reach the relay early enough. Below
    /// zero: the clock is too far ahead.</summary>
    private long Wanted() => _heard ? (WantedHalfTicks * tickLength / 2) - (_early - (2 * _spread)) - _gained : 0;
}
