using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Draskel.Backend;

/// <summary>Limits how many connections are open at once. Otherwise, one person whose connections say nothing could take all files that this program
/// may open, and end the raids of its relay.</summary>
internal sealed class ConnectionLimits(int most, TimeProvider clock)
{
    /// <summary>The limits for one network are never lower than this. They don't count for this machine's own programs.</summary>
    private const int FewestStrangers = 200;

    /// <summary>How many connections from one network may be open without a login. When there are that many, a new one replaces one of them that is older than
    /// two seconds (<c>Subnet.TimeToSpeak</c>). So an attacker who wants to keep out other players with the same address has to open half this number of new
    /// connections every second.</summary>
    private readonly int _mostStrangers = Math.Max(most / 8, FewestStrangers);

    /// <summary>How many connections from one network may be open. Many players share the address of a school or of a provider, so it is a quarter of all.</summary>
    private readonly int _mostNeighbours = Math.Max(most / 4, FewestStrangers);

    /// <summary>How many files are set aside for the program itself. It has some 220 open before any player comes.</summary>
    private const int OwnFiles = 300;

    /// <summary>The program doesn't start if it may open fewer files than this, since hardly any player could connect.</summary>
    private const int FewestFiles = 400;

    /// <summary>Connections may take three quarters of the files that the program has left, since each connection is an open file. The rest is for the
    /// database, the relay and other hosts.</summary>
    private const int MostOfFiles = 3, OutOf = 4;

    /// <summary>How many files are assumed where the system doesn't say it.</summary>
    private const int UsualFiles = 10_000;

    /// <summary>How many connections may be open at most. More need more memory than a host has.</summary>
    private const int Most = 16_000;

    /// <summary>The open connections from each network, the oldest one first.</summary>
    private readonly Dictionary<IPAddress, List<AcceptedConnection>> _visitors = [];
    private int _count;

    /// <summary>Why no player could connect, and what to do about it. Null: players can. The program has already raised its own limit as far as the system lets it.</summary>
    public static string? FindFault() => CountFiles() is var files and < FewestFiles
        ? $"The system lets this program open {files} files, and {FewestFiles} are the least: each player needs one. Raise the limit for it to 4096 " +
            "(\"ulimit -n\", \"nofile\" in /etc/security/limits.conf, or LimitNOFILE of its service), and start it again."
        : null;

    public static ConnectionLimits ForThisMachine() => new(Math.Min((CountFiles() - OwnFiles) * MostOfFiles / OutOf, Most), TimeProvider.System);

    public ConnectionDelegate Guard(ConnectionDelegate next) => async connection =>
    {
        var visitor = new AcceptedConnection((connection.RemoteEndPoint as IPEndPoint)?.Address ?? IPAddress.None, connection.Abort);
        if (!Enter(visitor)) return;
        connection.Features.Set(visitor);
        try { await next(connection); }
        finally { Leave(visitor); }
    };

    /// <summary>Lets a connection in. False: there is no place for it. If all places are taken, a connection that has had enough time to log in, and hasn't, is
    /// closed for it. Otherwise, one person could take all places.</summary>
    public bool Enter(AcceptedConnection visitor)
    {
        AcceptedConnection? stranger = null;
        visitor.Since = clock.GetTimestamp();
        lock (_visitors)
        {
            var neighbours = _visitors.GetValueOrDefault(visitor.Network) ?? [];
            var isCrowded = !IPAddress.IsLoopback(visitor.From) && (neighbours.Count >= _mostNeighbours || neighbours.Count(IsStranger) >= _mostStrangers);
            if (isCrowded || _count >= most)
            {
                var crowd = isCrowded ? neighbours : _visitors.Values.Where(all => all.Exists(MayGo)).MaxBy(static all => all.Count(IsStranger));
                stranger = crowd?.Find(MayGo);
                if (stranger == null) return false;
                Remove(stranger);
            }

            neighbours.Add(visitor);
            _visitors[visitor.Network] = neighbours;
            _count++;
        }
        stranger?.SendAway();
        return true;
    }

    public void Leave(AcceptedConnection visitor)
    {
        lock (_visitors) Remove(visitor);
    }

    /// <summary>Removes a connection from the count. A second call does nothing: a connection that was sent away is removed at once, and again when it has
    /// closed.</summary>
    private void Remove(AcceptedConnection visitor)
    {
        if (!_visitors.TryGetValue(visitor.Network, out var neighbours) || !neighbours.Remove(visitor)) return;
        if (neighbours.Count == 0) _visitors.Remove(visitor.Network);
        _count--;
    }

    private bool MayGo(AcceptedConnection visitor) => IsStranger(visitor) && clock.GetElapsedTime(visitor.Since) >= Subnet.TimeToSpeak;

    private static bool IsStranger(AcceptedConnection visitor) => !visitor.IsKnown;

    private static int CountFiles()
    {
        const string limits = "/proc/self/limits", files = "Max open files";
        if (!File.Exists(limits)) return UsualFiles;
        if (Array.Find(File.ReadAllLines(limits), line => line.StartsWith(files, StringComparison.Ordinal)) is not { } line) return UsualFiles;
        return int.TryParse(line[files.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)[0], out var count) ? count : UsualFiles;
    }
}
