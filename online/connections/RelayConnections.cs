using System.Net;
using System.Security.Cryptography;

namespace Draskel.Online;

/// <summary>All connections that a relay knows. Limits what is sent on them, and forgets those that are no longer used.</summary>
internal sealed class RelayConnections(Func<TimeSpan> now)
{
    private readonly Dictionary<IPEndPoint, RelayConnection> _byName = [];

    /// <summary>All connections, by the client's address and the name on its packets. Without that name, each packet would have to be compared with all
    /// connections from its address.</summary>
    private readonly Dictionary<(IPEndPoint Client, uint Name), RelayConnection> _byClient = [];

    private readonly Dictionary<RateLimitKey, RateLimits> _limits = [];

    /// <summary>Limits that no connection uses any more. They are kept until they are full again, so that a player who comes back soon gets the same ones.
    /// Otherwise, he could reset them by closing his connections.</summary>
    private readonly Queue<(RateLimits RateLimits, TimeSpan Since)> _unused = new();

    /// <summary>Connections by the time at which to check next whether they are still in use.</summary>
    private readonly PriorityQueue<RelayConnection, TimeSpan> _looks = new();
    private readonly List<RelayConnection> _ended = [];

    /// <summary>Whether a player has a place in a raid, by his id and secret. A player who has one gets in even if many others wait behind his
    /// address.</summary>
    public Func<string, string, bool> HasPlace { get; init; } = static (_, _) => false;

    /// <summary>Connections that are in no room yet.</summary>
    public PendingConnections<RelayConnection> Outside { get; } =
        new(static connection => !connection.HasPlace && connection.Member is not { IsAsking: true }, static connection => connection.Member is { IsEarly: true });

    /// <summary><c>name</c>: the address by which the sockets' library knows the connection.</summary>
    public RelayConnection? Find(IPEndPoint name) => _byName.GetValueOrDefault(name);

    public RelayConnection? Find(IPEndPoint client, ReadOnlySpan<byte> packet) =>
        _byClient.TryGetValue((client, PacketSeal.NameOn(packet)), out var connection) && connection.Seal.Fits(packet) ? connection : null;

    /// <summary>Opens a connection. Null: it is open already, too many connections wait in the client's network, or <c>limitKey</c> has opened too
    /// many.</summary>
    public RelayConnection? Open(IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimitKey limitKey)
    {
        var time = now();
        var hasPlace = HasPlace(hello.UserId, secret);
        var limits = _limits.GetValueOrDefault(limitKey) ?? new RateLimits(limitKey);
        if (_byClient.ContainsKey((client, seal.Name))) return null;
        if (!hasPlace && !Outside.HasRoomFor(client.Address, time)) return null;
        if (!limits.MayOpen(time)) return null;

        // If the client's address is taken, the library gets a made-up one that nobody has.
        var name = _byName.ContainsKey(client) ? new IPEndPoint(new IPAddress(RandomNumberGenerator.GetBytes(16)), 0) : client;
        var connection = new RelayConnection(name, client, hello, secret, seal, limits) { HasPlace = hasPlace, HeardAt = time };
        _byName[connection] = _byClient[(client, seal.Name)] = connection;
        _limits[limitKey] = limits;
        limits.Connections++;
        _looks.Enqueue(connection, time + Subnet.TimeToSpeak);

        // A player may try several times to come back to his place. Ends his earlier tries that are in no room yet, so that only the newest one waits.
        if (hasPlace) End(Outside.Take(other => other.HasPlace && other.Secret == secret));
        End(Outside.Add(connection, client.Address, time));
        return connection;
    }

    /// <summary>False: the client sends too much. The packet is dropped before the sockets' library works on it.</summary>
    public bool MayClientSend(RelayConnection connection, ReadOnlySpan<byte> words)
    {
        var time = now();
        var limits = connection.RateLimits!;
        connection.HeardAt = time;
        connection.HasSpoken |= !PacketContents.AskForConnection(words);
        var messages = PacketContents.Count(words);
        if (limits.MayClientSend(messages, connection.Messages.TryTake(messages, time), time)) return true;
        if (limits.IsExceededTooLong(time)) _ended.Add(connection);
        return false;
    }

    /// <summary>False: the player has been sent too much. The packet is dropped, as on a bad connection.</summary>
    public bool MaySendToClient(RelayConnection connection, int bytes)
    {
        var time = now();
        return connection.RateLimits?.MaySendToClient(bytes, connection.Answers.TryTake(bytes, time), time) != false;
    }

    /// <summary>Forgets a connection at once. If more than greetings came on a connection, it has to stay known for a while before this is called: see
    /// <c>End</c>.</summary>
    public void Forget(RelayConnection connection)
    {
        if (!Knows(connection)) return;
        _byClient.Remove((connection.Client, connection.Seal.Name));
        _byName.Remove(connection);
        Outside.Remove(connection);
        if (--connection.RateLimits!.Connections == 0) _unused.Enqueue((connection.RateLimits, connection.RateLimits.UnusedSince = now()));
    }

    /// <summary>Forgets connections that aren't used any more. Must be called all the time: a crowd could open connections and never speak again.</summary>
    public void ForgetSilent()
    {
        var time = now();
        while (_looks.TryPeek(out var connection, out var at) && at <= time)
        {
            _looks.Dequeue();
            if (!Knows(connection)) continue;
            var end = connection.HeardAt + PatienceWith(connection);
            if (end > time) _looks.Enqueue(connection, end < time + RelayPacketLayer.NumbersLast ? end : time + RelayPacketLayer.NumbersLast);
            else End(connection);
        }

        while (_unused.TryPeek(out var unused) && time - unused.Since >= RateLimits.TimeToFill)
        {
            _unused.Dequeue();
            var limits = unused.RateLimits;
            if (limits.Connections == 0 && limits.UnusedSince == unused.Since) _limits.Remove(limits.RateLimitKey);
        }
    }

    /// <summary>The connections that the sockets' library still has to end.</summary>
    public RelayConnection[] TakeEnded()
    {
        if (_ended.Count == 0) return [];
        RelayConnection[] ended = [.. _ended];
        _ended.Clear();
        return ended;
    }

    /// <summary>Whether the relay still knows this connection. A newer one may have the same address and name, if the client's greeting was received
    /// again.</summary>
    private bool Knows(RelayConnection connection) => ReferenceEquals(_byClient.GetValueOrDefault((connection.Client, connection.Seal.Name)), connection);

    private void End(IEnumerable<RelayConnection> connections)
    {
        foreach (var connection in connections) End(connection);
    }

    /// <summary>Ends a connection. If more than greetings came on it, it stays known for at least as long as its client's number is valid. Otherwise, an
    /// attacker who has recorded its packets could send them again to open it once more.</summary>
    private void End(RelayConnection connection)
    {
        _ended.Add(connection);
        if (!connection.HasSpoken || connection.HeardAt + PatienceWith(connection) <= now()) Forget(connection);
    }

    private static TimeSpan PatienceWith(RelayConnection connection)
    {
        if (!connection.HasSpoken) return Subnet.TimeToSpeak;
        return connection.IsRemembered ? ReconnectInformation.Lifetime : RelayPacketLayer.NumbersLast;
    }
}
