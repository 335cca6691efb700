using System.Net;
using System.Runtime.InteropServices;
using Microsoft.AspNetCore.Connections;

namespace Draskel.Backend;

/// Lets in only so many lines at once. Else somebody who says nothing could take all files that this program may open, and end the raids of its relay.
internal sealed class Entrance(int most)
{
    /// Many players share the address of a school or of a provider. This machine's own programs may open as many as they like.
    private const int MostFromOneAddress = 200;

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

    private readonly Dictionary<IPAddress, int> _counts = [];
    private int _count;

    /// Why nobody could come in here, and what to do about it. The program has raised its own limit already, as far as the system lets it.
    public static string? FindFault() => CountFiles() is var files and < FewestFiles
        ? $"The system lets this program open {files} files, and {FewestFiles} are the least: each player needs one. Raise the limit for it to 4096 " +
            "(\"ulimit -n\", \"nofile\" in /etc/security/limits.conf, or LimitNOFILE of its service), and start it again."
        : null;

    public static Entrance ForThisMachine() => new(Math.Min((CountFiles() - OwnFiles) * MostOfFiles / OutOf, Most));

    public ConnectionDelegate Guard(ConnectionDelegate next) => async line =>
    {
        var from = (line.RemoteEndPoint as IPEndPoint)?.Address ?? IPAddress.None;
        if (!Enter(from)) return;
        try { await next(line); }
        finally { Leave(from); }
    };

    public bool Enter(IPAddress from)
    {
        var network = Network.Of(from);
        lock (_counts)
        {
            if (_count >= most || (_counts.GetValueOrDefault(network) >= MostFromOneAddress && !IPAddress.IsLoopback(from))) return false;
            CollectionsMarshal.GetValueRefOrAddDefault(_counts, network, out _)++;
            _count++;
            return true;
        }
    }

    public void Leave(IPAddress from)
    {
        var network = Network.Of(from);
        lock (_counts)
        {
            if (--CollectionsMarshal.GetValueRefOrAddDefault(_counts, network, out _) == 0) _counts.Remove(network);
            _count--;
        }
    }

    private static int CountFiles()
    {
        const string limits = "/proc/self/limits", files = "Max open files";
        if (!File.Exists(limits) || Array.Find(File.ReadAllLines(limits), line => line.StartsWith(files, StringComparison.Ordinal)) is not { } line) return UsualFiles;
        return int.TryParse(line[files.Length..].Split(' ', StringSplitOptions.RemoveEmptyEntries)[0], out var count) ? count : UsualFiles;
    }
}
