using System.Net;

namespace Draskel.Online;

/// <summary>Connections that are in no room yet. Anybody can open one, so they are counted apart from the players in rooms. <c>mayGo</c>: which of them may be
/// ended when a new one comes from the same network. Those that meet the first condition are ended first.</summary>
internal sealed class PendingConnections<T>(params Func<T, bool>[] mayGo) where T : class
{
    public const int Most = 2048;

    /// <summary>All waiting connections, the oldest first. Each network's list has the same order.</summary>
    private readonly LinkedList<Entry> _all = new();
    private readonly Dictionary<IPAddress, LinkedList<Entry>> _networks = [];
    private readonly Dictionary<T, Entry> _byConnection = new(ReferenceEqualityComparer.Instance);

    /// <summary>At most how many connections of one network may wait. An idle one can be replaced after two seconds (<c>Subnet.TimeToSpeak</c>). So an attacker
    /// who wants to keep other players of his network out has to open half of this number each second.</summary>
    public int MostOfOneNetwork { get; set; } = 1024;

    public int Count => _all.Count;

    public bool Contains(T connection) => _byConnection.ContainsKey(connection);

    /// <summary>Whether one more connection from this address may wait. Many players may share the address, so if its network is full, the new connection may
    /// replace an idle one.</summary>
    public bool HasRoomFor(IPAddress from, TimeSpan now) =>
        !_networks.TryGetValue(Subnet.BlockOf(from), out var network) || network.Count < MostOfOneNetwork || FindIdle(network, now) != null;

    /// <summary>Adds a connection. Returns the older one that has to end for it, if any. If too many wait in all, that is one from the network with the most.
    /// Otherwise, a single network could keep all others out.</summary>
    public IEnumerable<T> Add(T connection, IPAddress from, TimeSpan now)
    {
        var block = Subnet.BlockOf(from);
        if (!_networks.TryGetValue(block, out var network)) _networks[block] = network = new();
        var goes = network.Count < MostOfOneNetwork ? null : FindIdle(network, now);
        _byConnection[connection] = new Entry(connection, block, now, _all, network);
        if (goes == null && _all.Count > Most)
        {
            var crowd = _networks.Values.MaxBy(static network => (network.Count, -network.First!.Value.Since))!;
            goes = FindIdle(crowd, now) ?? crowd.First!.Value;
        }

        if (goes == null) return [];
        Remove(goes.Connection);
        return [goes.Connection];
    }

    public void Remove(T connection)
    {
        if (!_byConnection.Remove(connection, out var entry)) return;
        entry.Leave();
        if (_networks[entry.From].Count == 0) _networks.Remove(entry.From);
    }

    public IEnumerable<T> Take(Func<T, bool> which) => Take([.. _byConnection.Keys.Where(which)]);

    /// <summary>Removes and returns all connections that came before that time.</summary>
    public IEnumerable<T> TakeOlder(TimeSpan than) =>
        _all.First?.Value.Since < than ? Take([.. _all.TakeWhile(entry => entry.Since < than).Select(static entry => entry.Connection)]) : [];

    private T[] Take(T[] connections)
    {
        Array.ForEach(connections, Remove);
        return connections;
    }

    private Entry? FindIdle(LinkedList<Entry> network, TimeSpan now) => mayGo
        .Select(may => network.TakeWhile(entry => now - entry.Since >= Subnet.TimeToSpeak).FirstOrDefault(entry => may(entry.Connection)))
        .FirstOrDefault(static idle => idle != null);

    private sealed class Entry
    {
        private readonly LinkedListNode<Entry> _inAll, _inNetwork;

        public Entry(T connection, IPAddress from, TimeSpan since, LinkedList<Entry> all, LinkedList<Entry> network)
        {
            (Connection, From, Since) = (connection, from, since);
            _inAll = all.AddLast(this);
            _inNetwork = network.AddLast(this);
        }

        public T Connection { get; }
        public IPAddress From { get; }
        public TimeSpan Since { get; }

        public void Leave()
        {
            _inAll.List!.Remove(_inAll);
            _inNetwork.List!.Remove(_inNetwork);
        }
    }
}
