namespace Draskel.Online;

/// Where the server is, and how to speak with it.
public sealed record BackendSettings
{
    public const int DefaultPort = 47810;

    /// Where builds put it.
    public static string ProgramBeside { get; } =
        Path.Combine(AppContext.BaseDirectory, "server", OperatingSystem.IsWindows() ? "DraskelServer.exe" : "DraskelServer");

    public Uri Address { get; init; } = new($"ws://127.0.0.1:{DefaultPort}");

    /// Where the server beside the game goes when another program has its port. All games look there, in the same order.
    public int[] OtherPorts { get; init; } = [];

    /// On this machine only a server is joined that keeps these players, or was started by hand. None: whichever answers.
    public string? PlayersFile { get; init; }

    /// By which older games knew this player at all servers. None: he is newer.
    public string? FormerId { get; init; }

    /// Brings answers and news to the caller's thread, one after the other. Without it they arrive on any thread.
    public Action<Action> Post { get; init; } = action => action();

    /// The server program beside the game. It is started when nobody listens at this machine; later games join it.
    public string Program { get; init; } = "";

    /// What it is told beyond its port.
    public string[] ProgramOptions { get; init; } = [];

    /// See `SessionRules.Hash`. A server that another game has started ends for one with others, if nobody plays there.
    public Func<ulong>? Rules { get; init; }

    internal Uri[] Addresses => [Address, .. OtherPorts.Select(port => new UriBuilder(Address) { Port = port }.Uri)];

    internal bool StartsServer => Program != "" && Address.IsLoopback;

    /// So long the game waits for the server. None: longer for its own, without which it is none, and which a busy machine takes its time to start. Any
    /// other runs already, or is of no use.
    public TimeSpan? Patience { get; init; }

    /// Reads "host" or "host:port". None for anything else. With "ws://" before it, it is whoever answers there, as always at this machine.
    public static Uri? ParseAddress(string server)
    {
        var (scheme, host) = server.StartsWith("ws://") ? ("ws", server[5..]) : ("wss", server);
        return Uri.TryCreate($"server://{host}", UriKind.Absolute, out var uri) && uri is { DnsSafeHost.Length: > 0, PathAndQuery: "/" or "", UserInfo: "" }
            ? new UriBuilder(uri.IsLoopback ? "ws" : scheme, uri.Host, uri.Port > 0 ? uri.Port : DefaultPort).Uri : null;
    }
}
