namespace Draskel.Online;

/// <summary>Notices when the other end no longer acknowledges reliable messages, though the connection seems fine. The sockets' library times its repetitions by the
/// system clock: where that is set back, it repeats nothing for as long, and a raid would stand still. And changed clients may never acknowledge anything.</summary>
internal sealed class Acknowledgements
{
    /// <summary>How long acknowledgements may be missing until the connection counts as dead.</summary>
    public static readonly TimeSpan TimeUntilDeaf = TimeSpan.FromMilliseconds(PeerChannels.SilenceUntilLost);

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

    /// <summary>How long acknowledgements have been missing. Must be called all the time. <c>isHeard</c>: other packets still arrive from the other end.</summary>
    public TimeSpan Missing(TimeSpan now, bool isHeard)
    {
        var passed = now - _lookedAt;
        _lookedAt = now;
        if (_expected == 0) _missing = default;
        else if (isHeard) _missing += passed < LongestStep ? passed : LongestStep;
        return _missing;
    }
}
