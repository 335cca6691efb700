namespace Draskel.Lockstep;

/// <summary>Runs a little faster or slower than real time, so that this machine's inputs reach the relay just in time over any connection.</summary>
internal sealed class SteeredClock(long tickLength)
{
    /// <summary>How early the latest inputs should reach the relay, in half ticks.</summary>
    private const int WantedHalfTicks = 3;

    /// <summary>With more ticks than this to gain, steering would take too long: the clock jumps.</summary>
    private const int MostTicksLate = 4;

    private readonly long[] _gainedAt = new long[128];

    /// <summary>What steering has added to real time since the start.</summary>
    private long _gained;
    private long _waiting;

    /// <summary>How early inputs would come without any steering: on average, and how far they stray from it.</summary>
    private long _early;
    private long _spread;
    private bool _heard;

    /// <summary>The part of a tick that has passed since the last one.</summary>
    public Fixed TickFraction => Fixed.FromRaw(Math.Clamp(_waiting, 0, tickLength) * 65536 / tickLength);

    /// <summary>Lets time pass. Returns how many ticks are due.</summary>
    public int Advance(TimeSpan elapsed)
    {
        var passed = elapsed.Ticks;
        var wanted = Wanted();
        if (wanted > MostTicksLate * tickLength)
        {
            _gained += wanted;
            _waiting += wanted;
        }
        else
        {
            // One tick off changes the speed by a twentieth, half a tick by half of that.
            var change = Math.Clamp(passed * wanted / tickLength, -passed, passed) / 20;
            _gained += change;
            _waiting += change;
        }

        _waiting += passed;
        var due = _waiting / tickLength;
        _waiting -= due * tickLength;
        return (int)due;
    }

    /// <summary>The session has gone on by this many ticks more than the clock said. Below zero: by fewer.</summary>
    public void Shift(int ticks) => _gained += ticks * tickLength;

    /// <summary>The input for a tick goes out now.</summary>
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

    /// <summary>The time to gain. Even an input that strays twice as far as usual should come early.</summary>
    private long Wanted() => _heard ? (WantedHalfTicks * tickLength / 2) - (_early - (2 * _spread)) - _gained : 0;
}
