namespace Draskel.Online;

/// <summary>Notices when the other end no longer acknowledges reliable messages, though the connection seems fine. This happens when the system clock is set
/// back: the sockets' library times its repetitions by that clock, so it repeats nothing for a while, and a raid would stand still. Changed clients may also
/// never acknowledge anything.</summary>
internal sealed class AcknowledgementWatchdog
{
    /// <summary>How long acknowledgements may be missing until the connection counts as dead. A thin connection may hold ten seconds' worth of packets, so this
    /// is longer than the silence after which a connection is lost.</summary>
    public static readonly TimeSpan TimeUntilDeaf = TimeSpan.FromMilliseconds(2 * PeerChannels.SilenceUntilLost);

    /// <summary>At most how much time counts between two calls of <c>Missing</c>: a program that stood still for longer couldn't receive anything either.</summary>
    private static readonly TimeSpan LongestStep = TimeSpan.FromMilliseconds(200);

    private int _expected;
    private TimeSpan _missing, _lookedAt;

    public void Expect() => _expected++;

    public void Take()
    {
        _expected--;
        _missing = default;
    }

    /// <summary>Returns how long acknowledgements have been missing. Must be called often, since it adds up the time between the calls. <c>isHeard</c>: other
    /// packets still arrive from the other end.</summary>
    public TimeSpan Missing(TimeSpan now, bool isHeard)
    {
        var passed = now - _lookedAt;
        _lookedAt = now;
        if (_expected == 0) _missing = default;
        else if (isHeard) _missing += passed < LongestStep ? passed : LongestStep;
        return _missing;
    }
}
