using System.Net;
using Microsoft.AspNetCore.Connections;

namespace Draskel.Backend;

/// Lets in only so many lines at once. Else somebody who says nothing could take all files that this program may open, and end the raids of its relay.
internal sealed class ConnectionLimits(int most, TimeProvider clock)
{
    /// Behind one address. This machine's own programs may open as many as they like.
    private const int FewestStrangers = 200;

    /// Somebody has to open half as many a second to keep others behind his address out.
    private readonly int _mostStrangers = Math.Max(most / 8, FewestStrangers);

    /// Many players share the address of a school or of a provider: they may have a quarter of all lines.
    private readonly int _mostNeighbours = Math.Max(most / 4, FewestStrangers);

    /// The program itself has some 220 files open before anybody comes.
    private const int OwnFiles = 300;

    /// With fewer hardly anybody could come.
    private const int FewestFiles = 400;

    /// Of the others: each line is an open file. Further ones belong to the database, the relay and the neighbours.
    private const int MostOfFiles = 3, OutOf = 4;

    /// Where the system doesn't tell.
    private const int UsualFiles = 10_000;

    /// More lines than that need more memory than a host has.
    private const int Most = 16_000;

    /// From each network, the oldest one first.
    private readonly Dictionary<IPAddress, List<AcceptedConnection>> _visitors = [];
    private int _count;

    /// Why nobody could come in here, and what to do about it. The program has raised its own limit already, as far as the system lets it.
    public static string? FindFault() => CountFiles() is var files and < FewestFiles
        ? $"The system lets this program open {files} files, and {FewestFiles} are the least: each player needs one. Raise the limit for it to 4096 " +
            "(\"ulimit -n\", \"nofile\" in /etc/security/limits.conf, or LimitNOFILE of its service), and start it again."
        : null;

    public static ConnectionLimits ForThisMachine() => new(Math.Min((CountFiles() - OwnFiles) * MostOfFiles / OutOf, Most), TimeProvider.System);

    public ConnectionDelegate Guard(ConnectionDelegate next) => async line =>
    {
        var visitor = new AcceptedConnection((line.RemoteEndPoint as IPEndPoint)?.Address ?? IPAddress.None, line.Abort);
        if (!Enter(visitor)) return;
        line.Features.Set(visitor);
        try { await next(line); }
        finally { Leave(visitor); }
    };

    /// Where it is full, the oldest line goes over which nobody has logged in in time: anybody can open as many as he likes.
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

    /// Once: whoever is sent away leaves as well.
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
        if (!File.Exists(limits) || Array.Find(File.ReadAllLines(limits), line => line.StartsWith(files, StringComparison.Ordinal)) is not { } line) return UsualFiles;
        return int.TryParse(line[files.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)[0], out var count) ? count : UsualFiles;
    }
}
