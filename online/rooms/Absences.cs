namespace Draskel.Online;

/// What has become of raids for players whose lines broke, by the raid's name and their secrets. It outlives the rooms: they may ask when those
/// are closed.
internal sealed class Absences
{
    private readonly Dictionary<(string Raid, string Secret), (DisconnectCause? Ended, TimeSpan Since)> _known = [];

    /// Others were there without him, and could take what he had left.
    public bool HasMissedOthers(string raid, string secret) => _known.TryGetValue((raid, secret), out var absence) && absence.Ended == null;

    /// Why the raid is over for him, through nobody's doing: he has lost nothing. None: it isn't.
    public DisconnectCause? EndOf(string raid, string secret) => _known.GetValueOrDefault((raid, secret)).Ended;

    public void Miss(string raid, string secret, TimeSpan now)
    {
        if (EndOf(raid, secret) == null) Note(raid, secret, null, now);
    }

    public void End(string raid, string secret, DisconnectCause why, TimeSpan now) => Note(raid, secret, why, now);

    /// He was there all the time.
    public void Forget(string raid, string secret) => _known.Remove((raid, secret));

    private void Note(string raid, string secret, DisconnectCause? ended, TimeSpan now)
    {
        foreach (var (old, (_, since)) in _known)
        {
            if (now - since > ReconnectInformation.Lifetime) _known.Remove(old);
        }

        _known[(raid, secret)] = (ended, now);
    }
}
