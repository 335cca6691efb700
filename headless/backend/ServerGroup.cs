namespace Draskel.Headless.Backend;

/// One server, or several that share a database, behind one address.
internal sealed class ServerGroup : IDisposable
{
    private readonly ServerProcess[] _hosts;
    private readonly LoadBalancer? _entrance;

    /// Without a `database` they get a new file. With `cores`, each host is held to so many.
    public ServerGroup(int hosts = 1, string? database = null, int cores = 0)
    {
        _hosts = [.. Enumerable.Range(0, hosts).Select(_ => new ServerProcess(database ?? Path.Combine(Folder, "players.db")))];
        Parallel.ForEach(_hosts, host => host.Start(cores));
        if (hosts == 1) return;
        // Those that start together may need some seconds to find each other.
        Task.WaitAll(_hosts.Select(host => host.Answer()));
        _entrance = new LoadBalancer([.. _hosts.Select(host => host.Address.Port)]);
    }

    /// It goes with them.
    public string Folder { get; } = Directory.CreateTempSubdirectory("draskel-").FullName;

    public ServerProcess First => _hosts[0];

    public Uri Address => _entrance?.Address ?? _hosts[0].Address;

    /// One of them, and starts it again at once. The others must be well by then.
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
