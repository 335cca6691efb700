namespace Draskel.Online;

/// What has become of raids for players whose lines broke, by the raid's name and their keys. It outlives the rooms: they may ask when those
/// are closed.
internal sealed class Absences
{
    private readonly Dictionary<(string Raid, Guid Key), (DisconnectCause? Ended, TimeSpan Since)> _known = [];

    /// Others were there without him, and could take what he had left.
    public bool HasMissedOthers(string raid, Guid key) => _known.TryGetValue((raid, key), out var absence) && absence.Ended == null;

    /// Why the raid is over for him, through nobody's doing: he has lost nothing. None: it isn't.
    public DisconnectCause? EndOf(string raid, Guid key) => _known.GetValueOrDefault((raid, key)).Ended;

    public void Miss(string raid, Guid key, TimeSpan now)
    {
        if (EndOf(raid, key) == null) Note(raid, key, null, now);
    }

    public void End(string raid, Guid key, DisconnectCause why, TimeSpan now) => Note(raid, key, why, now);

    /// He was there all the time.
    public void Forget(string raid, Guid key) => _known.Remove((raid, key));

    private void Note(string raid, Guid key, DisconnectCause? ended, TimeSpan now)
    {
        foreach (var (old, (_, since)) in _known)
        {
            if (now - since > ReconnectInformation.Lifetime) _known.Remove(old);
        }

        _known[(raid, key)] = (ended, now);
    }
}
