namespace Draskel.Online;

/// Whether what is certain still arrives at the other end. The sockets' library repeats what got lost by the day's clock: where that is set back, a
/// raid would stand still for as long on a line that seems fine. And changed clients never say that anything has come.
internal sealed class Acknowledgements
{
    /// After that a line is as good as dead.
    public static readonly TimeSpan TimeUntilDeaf = TimeSpan.FromMilliseconds(PeerChannels.SilenceUntilLost);

    /// Between two looks. Who stood still longer has heard nothing himself.
    private static readonly TimeSpan LongestStep = TimeSpan.FromMilliseconds(200);

    private int _expected;
    private TimeSpan _missing, _lookedAt;

    public void Expect() => _expected++;

    public void Take()
    {
        _expected--;
        _missing = default;
    }

    /// For how long none has come. To be asked all the time. `isHeard`: the other end speaks.
    public TimeSpan Missing(TimeSpan now, bool isHeard)
    {
        var passed = now - _lookedAt;
        _lookedAt = now;
        if (_expected == 0) _missing = default;
        else if (isHeard) _missing += passed < LongestStep ? passed : LongestStep;
        return _missing;
    }
}
