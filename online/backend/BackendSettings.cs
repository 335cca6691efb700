namespace Draskel.Online;

/// Where the server is, and how to speak with it.
public sealed record BackendSettings
{
    public const int DefaultPort = 47810;

    /// Where builds put the server program.
    public static string ProgramBeside { get; } =
        Path.Combine(AppContext.BaseDirectory, "server", OperatingSystem.IsWindows() ? "DraskelServer.exe" : "DraskelServer");

    public Uri Address { get; init; } = new($"ws://127.0.0.1:{DefaultPort}");

    /// Ports that the server beside the game uses when another program has its own. All games look for it there, in the same order.
    public int[] OtherPorts { get; init; } = [];

    /// The file of this user's players. On this machine the game only joins a server that keeps them there, or one that was started by hand. Null: any server.
    public string? PlayersFile { get; init; }

    /// The id by which older games knew this player at all servers. Null: he has never played with one.
    public string? FormerId { get; init; }

    /// Brings answers and news to the caller's thread, one after the other. Without it they arrive on any thread.
    public Action<Action> Post { get; init; } = action => action();

    /// The server program beside the game. It is started when nobody listens at this machine; later games join it.
    public string Program { get; init; } = "";

    /// Its options, beside its port.
    public string[] ProgramOptions { get; init; } = [];

    /// See `SessionRules.Hash`. A server that was started by a game with other rules ends for this one, if nobody plays there.
    public Func<ulong>? Rules { get; init; }

    internal Uri[] Addresses => [Address, .. OtherPorts.Select(port => new UriBuilder(Address) { Port = port }.Uri)];

    internal bool StartsServer => Program != "" && Address.IsLoopback;

    /// How long the game waits for the server. Null: longer for one that it has to start,
    /// which takes time on a busy machine. Any other server runs already, or is of no use.
    public TimeSpan? Patience { get; init; }

    /// Reads "host" or "host:port". Null: it is something else. With "ws://" before it, the
    /// game trusts any server that answers there, as it always does at this machine.
    public static Uri? ParseAddress(string server)
    {
        var (scheme, host) = server.StartsWith("ws://") ? ("ws", server[5..]) : ("wss", server);
        if (!Uri.TryCreate($"server://{host}", UriKind.Absolute, out var uri)) return null;
        if (uri is not { DnsSafeHost.Length: > 0, PathAndQuery: "/" or "", UserInfo: "" }) return null;
        return new UriBuilder(uri.IsLoopback ? "ws" : scheme, uri.Host, uri.Port > 0 ? uri.Port : DefaultPort).Uri;
    }
}
