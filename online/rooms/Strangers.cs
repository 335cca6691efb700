using System.Net;

namespace Draskel.Online;

/// Whoever has a line and is in no room yet. It may be anybody, so they take no places from players. `mayGo`: who leaves his place to the next
/// player behind the same address, the first kind first.
internal sealed class Strangers<T>(params Func<T, bool>[] mayGo) where T : notnull
{
    public const int Most = 4096;

    /// The oldest one first.
    private readonly List<(T Who, IPAddress From, TimeSpan Since)> _all = [];

    /// Somebody has to open half as many a second to keep others behind his address out.
    public int MostOfOneNetwork { get; set; } = 1024;

    public int Count => _all.Count;

    public bool Contains(T who) => _all.Exists(stranger => stranger.Who.Equals(who));

    /// Many players may live behind one address: whoever waits there for nothing goes for the next one.
    public bool HasRoomFor(IPAddress from, TimeSpan now)
    {
        var network = Network.Of(from);
        return CountFrom(network) < MostOfOneNetwork || FindIdle(network, now) >= 0;
    }

    /// Gives back who has to go for him, if anybody: somebody from where most are, or a crowd could keep everybody else out.
    public IEnumerable<T> Add(T who, IPAddress from, TimeSpan now)
    {
        var network = Network.Of(from);
        var oldest = CountFrom(network) < MostOfOneNetwork ? -1 : FindIdle(network, now);
        _all.Add((who, network, now));
        if (oldest >= 0) return Take(oldest, 1);
        if (_all.Count <= Most) return [];
        var crowd = _all.CountBy(static stranger => stranger.From).MaxBy(static network => network.Value).Key;
        var idle = FindIdle(crowd, now);
        return Take(idle >= 0 ? idle : _all.FindIndex(stranger => stranger.From.Equals(crowd)), 1);
    }

    public void Remove(T who) => _all.RemoveAll(stranger => stranger.Who.Equals(who));

    public IEnumerable<T> Take(Func<T, bool> which)
    {
        T[] taken = [.. _all.Select(static stranger => stranger.Who).Where(which)];
        foreach (var who in taken) Remove(who);
        return taken;
    }

    /// Takes out all who came before then.
    public IEnumerable<T> TakeOlder(TimeSpan than) => Take(0, _all.TakeWhile(stranger => stranger.Since < than).Count());

    private int CountFrom(IPAddress network) => _all.Count(stranger => stranger.From.Equals(network));

    private int FindIdle(IPAddress network, TimeSpan now) => mayGo
        .Select(may => _all.FindIndex(stranger => now - stranger.Since >= Network.TimeToSpeak && stranger.From.Equals(network) && may(stranger.Who)))
        .FirstOrDefault(static i => i >= 0, -1);

    private T[] Take(int first, int count)
    {
        T[] taken = [.. _all.Skip(first).Take(count).Select(static stranger => stranger.Who)];
        _all.RemoveRange(first, count);
        return taken;
    }
}
