using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;

namespace Draskel.Online;

/// What has become of raids for players whose lines broke, by the raid's name and their secrets. It outlives the rooms by days: whoever had no line
/// asks when he has one again.
internal sealed class Absences(int most = Absences.Most)
{
    /// Half a million take 50 MB. No relay has so many in a week, unless somebody makes them up: then the oldest are forgotten.
    private const int Most = 500_000;

    /// Since he was away first. He may have come back then, and have lost his line again at the raid's end.
    private static readonly TimeSpan Lifetime = ReconnectInformation.Memory + RoomSession.LongestRaid;

    private readonly Dictionary<UInt128, Absence> _known = [];

    /// Each once, the oldest first.
    private readonly Queue<(UInt128 Who, TimeSpan Since)> _order = [];

    /// Others were there without him, and could take what he had left.
    public bool HasMissedOthers(string raid, string secret) => _known.GetValueOrDefault(Key(raid, secret)).HasMissedOthers;

    /// Why the raid is over for him, through nobody's doing: he has lost nothing. None: it isn't.
    public DisconnectCause? EndOf(string raid, string secret) => _known.GetValueOrDefault(Key(raid, secret)).Ended;

    /// What the raid has left him, in the game's own words. None: it isn't over for him, or he had nothing there.
    public byte[]? FateOf(string raid, string secret) => _known.GetValueOrDefault(Key(raid, secret)).Fate;

    public void Keep(string raid, string secret, byte[] fate, TimeSpan now) =>
        Note(Key(raid, secret), _known.GetValueOrDefault(Key(raid, secret)) with { Fate = fate }, now);

    public void Miss(string raid, string secret, TimeSpan now)
    {
        if (EndOf(raid, secret) == null) Note(Key(raid, secret), _known.GetValueOrDefault(Key(raid, secret)) with { HasMissedOthers = true }, now);
    }

    public void End(string raid, string secret, DisconnectCause why, TimeSpan now) => Note(Key(raid, secret), new(Ended: why), now);

    /// He was there all the time.
    public void Forget(string raid, string secret)
    {
        // His place in the order stays, or whoever comes and goes would fill it.
        if (Key(raid, secret) is var who && _known.TryGetValue(who, out var known)) _known[who] = new(Fate: known.Fate);
    }

    private void Note(UInt128 who, Absence absence, TimeSpan now)
    {
        if (!_known.ContainsKey(who)) _order.Enqueue((who, now));
        _known[who] = absence;
        while (_order.Count > most || now - _order.Peek().Since > Lifetime) _known.Remove(_order.Dequeue().Who);
    }

    /// A quarter of what the texts would take.
    private static UInt128 Key(string raid, string secret) =>
        BinaryPrimitives.ReadUInt128LittleEndian(SHA256.HashData(Encoding.UTF8.GetBytes($"{raid} {secret}")));

    private readonly record struct Absence(bool HasMissedOthers = false, DisconnectCause? Ended = null, byte[]? Fate = null);
}
