using System.Net;
using System.Security.Cryptography;

namespace Draskel.Online;

/// All connections that a relay knows. Limits what is sent on them, and forgets those that are no longer used.
internal sealed class RelayConnections(Func<TimeSpan> now)
{
    private readonly Dictionary<IPEndPoint, RelayConnection> _byName = [];

    /// Each packet names its connection. Otherwise, a client that opens many at one address would have every packet from there compared with all of them.
    private readonly Dictionary<(IPEndPoint Client, uint Name), RelayConnection> _byClient = [];

    private readonly Dictionary<RateLimitKey, RateLimits> _limits = [];

    /// Limits that no connection uses any more. They are kept until they are full again: a player who comes back soon gets the same ones. Otherwise, he could
    /// open connections without end.
    private readonly Queue<(RateLimits RateLimits, TimeSpan Since)> _unused = new();

    /// When to check next whether a connection is still in use.
    private readonly PriorityQueue<RelayConnection, TimeSpan> _looks = new();
    private readonly List<RelayConnection> _ended = [];

    /// Whether a player has a place in a raid, by his id and secret. He gets in even if many others wait behind his address.
    public Func<string, string, bool> HasPlace { get; init; } = static (_, _) => false;

    /// Connections that are in no room yet.
    public PendingConnections<RelayConnection> Outside { get; } =
        new(static line => !line.HasPlace && line.Member is not { IsAsking: true }, static line => line.Member is { IsEarly: true });

    /// `name`: the address by which the sockets' library knows the connection.
    public RelayConnection? Find(IPEndPoint name) => _byName.GetValueOrDefault(name);

    public RelayConnection? Find(IPEndPoint client, ReadOnlySpan<byte> packet) =>
        _byClient.TryGetValue((client, PacketSeal.NameOn(packet)), out var line) && line.Seal.Fits(packet) ? line : null;

    /// Null: too many connections wait behind that address, or `payer` has opened too many.
    public RelayConnection? Open(IPEndPoint client, Hello hello, string secret, PacketSeal seal, RateLimitKey payer)
    {
        var time = now();
        var hasPlace = HasPlace(hello.UserId, secret);
        var limits = _limits.GetValueOrDefault(payer) ?? new RateLimits(payer);
        if (_byClient.ContainsKey((client, seal.Name))) return null;
        if (!hasPlace && !Outside.HasRoomFor(client.Address, time)) return null;
        if (!limits.MayOpen(time)) return null;

        // If the client's address is taken, the library gets a made-up one that nobody has.
        var name = _byName.ContainsKey(client) ? new IPEndPoint(new IPAddress(RandomNumberGenerator.GetBytes(16)), 0) : client;
        var line = new RelayConnection(name, client, hello, secret, seal, limits) { HasPlace = hasPlace, HeardAt = time };
        _byName[line] = _byClient[(client, seal.Name)] = line;
        _limits[payer] = limits;
        limits.Lines++;
        _looks.Enqueue(line, time + Subnet.TimeToSpeak);

        // A player who comes back to his place keeps only his newest connection, however many he has tried.
        if (hasPlace) End(Outside.Take(other => other.HasPlace && other.Secret == secret));
        End(Outside.Add(line, client.Address, time));
        return line;
    }

    /// False: the client sends too much. The packet is dropped before the sockets' library works on it.
    public bool MaySay(RelayConnection line, ReadOnlySpan<byte> words)
    {
        var time = now();
        var limits = line.RateLimits!;
        line.HeardAt = time;
        line.HasSpoken |= !PacketContents.AskForConnection(words);
        var messages = PacketContents.Count(words);
        if (limits.MaySay(messages, line.Messages.TryTake(messages, time), time)) return true;
        if (limits.GoesOn(time)) _ended.Add(line);
        return false;
    }

    /// False: the player has been sent too much. The packet is dropped, as on a bad connection.
    public bool MayHear(RelayConnection line, int bytes)
    {
        var time = now();
        return line.RateLimits?.MayHear(bytes, line.Answers.TryTake(bytes, time), time) != false;
    }

    /// Forgets a connection at once. Only for one that has sent nothing but greetings: others are forgotten when it is time.
    public void Forget(RelayConnection line)
    {
        if (!Knows(line)) return;
        _byClient.Remove((line.Client, line.Seal.Name));
        _byName.Remove(line);
        Outside.Remove(line);
        if (--line.RateLimits!.Lines == 0) _unused.Enqueue((line.RateLimits, line.RateLimits.UnusedSince = now()));
    }

    /// Forgets connections that aren't used any more. Must be called all the time: a crowd could open connections and never speak again.
    public void ForgetSilent()
    {
        var time = now();
        while (_looks.TryPeek(out var line, out var at) && at <= time)
        {
            _looks.Dequeue();
            if (!Knows(line)) continue;
            var end = line.HeardAt + PatienceWith(line);
            if (end > time) _looks.Enqueue(line, end < time + RelayPacketLayer.NumbersLast ? end : time + RelayPacketLayer.NumbersLast);
            else End(line);
        }

        while (_unused.TryPeek(out var unused) && time - unused.Since >= RateLimits.TimeToFill)
        {
            _unused.Dequeue();
            var limits = unused.RateLimits;
            if (limits.Lines == 0 && limits.UnusedSince == unused.Since) _limits.Remove(limits.RateLimitKey);
        }
    }

    /// The connections that the sockets' library still has to end.
    public RelayConnection[] TakeEnded()
    {
        if (_ended.Count == 0) return [];
        RelayConnection[] ended = [.. _ended];
        _ended.Clear();
        return ended;
    }

    /// False: the connection was forgotten. The same greeting may have opened another one since then.
    private bool Knows(RelayConnection line) => ReferenceEquals(_byClient.GetValueOrDefault((line.Client, line.Seal.Name)), line);

    private void End(IEnumerable<RelayConnection> lines)
    {
        foreach (var line in lines) End(line);
    }

    /// Connections that have sent more than greetings stay known for as long as their numbers
    /// are valid. Otherwise, an attacker who has recorded one could play it again.
    private void End(RelayConnection line)
    {
        _ended.Add(line);
        if (!line.HasSpoken || line.HeardAt + PatienceWith(line) <= now()) Forget(line);
    }

    private static TimeSpan PatienceWith(RelayConnection line)
    {
        if (!line.HasSpoken) return Subnet.TimeToSpeak;
        return line.IsRemembered ? ReconnectInformation.Lifetime : RelayPacketLayer.NumbersLast;
    }
}
