using System.Net;

namespace Draskel.Online;

/// Whoever has a line and is in no room yet. It may be anybody, so they take no places from players.
internal sealed class Strangers<T> where T : notnull
{
    public const int Most = 1024;
    public const int MostOfOneNetwork = 16;

    /// The oldest one first.
    private readonly List<(T Who, IPAddress From, TimeSpan Since)> _all = [];

    public int Count => _all.Count;

    public bool Contains(T who) => _all.Exists(stranger => stranger.Who.Equals(who));

    public bool HasRoomFor(IPAddress from)
    {
        var network = Network.Of(from);
        return _all.Count(stranger => stranger.From.Equals(network)) < MostOfOneNetwork;
    }

    /// Gives back who has to go for him, if anybody: somebody from where most are, or a crowd could keep everybody else out.
    public IEnumerable<T> Add(T who, IPAddress from, TimeSpan now)
    {
        _all.Add((who, Network.Of(from), now));
        if (_all.Count <= Most) return [];
        var crowd = _all.CountBy(static stranger => stranger.From).MaxBy(static network => network.Value).Key;
        return Take(_all.FindIndex(stranger => stranger.From.Equals(crowd)), 1);
    }

    public void Remove(T who) => _all.RemoveAll(stranger => stranger.Who.Equals(who));

    /// Takes out all who came before then.
    public IEnumerable<T> TakeOlder(TimeSpan than) => Take(0, _all.TakeWhile(stranger => stranger.Since < than).Count());

    private T[] Take(int first, int count)
    {
        T[] taken = [.. _all.Skip(first).Take(count).Select(static stranger => stranger.Who)];
        _all.RemoveRange(first, count);
        return taken;
    }
}
