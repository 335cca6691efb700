namespace Draskel.Headless.Backend;

/// <summary>One server, or several that share a database, behind one address.</summary>
internal sealed class ServerGroup : IDisposable
{
    private readonly ServerProcess[] _hosts;
    private readonly LoadBalancer? _entrance;

    /// <summary><c>database</c>: null for a new file. <c>cores</c>: how many of the machine's cores each host may use, 0 for all.</summary>
    public ServerGroup(int hosts = 1, string? database = null, int cores = 0)
    {
        _hosts = [.. Enumerable.Range(0, hosts).Select(_ => new ServerProcess(database ?? Path.Combine(Folder, "players.db")))];
        Parallel.ForEach(_hosts, host => host.Start(cores));
        if (hosts == 1) return;
        // Hosts that start together may need some seconds to find each other.
        Task.WaitAll(_hosts.Select(host => host.Answer()));
        _entrance = new LoadBalancer([.. _hosts.Select(host => host.Address.Port)]);
    }

    /// <summary>A temporary folder, deleted together with the servers.</summary>
    public string Folder { get; } = Directory.CreateTempSubdirectory("draskel-").FullName;

    public ServerProcess First => _hosts[0];

    public Uri Address => _entrance?.Address ?? _hosts[0].Address;

    /// <summary>Kills a random server and starts it again at once. Before that, it waits until all others answer.</summary>
    public async Task KillOne(Random random)
    {
        var host = _hosts[random.Next(_hosts.Length)];
        foreach (var other in _hosts.Where(other => other != host)) await other.Answer();
        host.Kill();
        _ = Task.Run(() => host.Start());
    }

    public void Dispose()
    {
        _entrance?.Dispose();
        foreach (var host in _hosts) host.Dispose();
        Directory.Delete(Folder, recursive: true);
    }
}
