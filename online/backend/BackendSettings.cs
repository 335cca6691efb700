namespace Draskel.Online;

/// <summary>Where the server is, and how to speak with it.</summary>
public sealed record BackendSettings
{
    public const int DefaultPort = 47810;

    /// <summary>Where builds put the server program.</summary>
    public static string ProgramBeside { get; } =
        Path.Combine(AppContext.BaseDirectory, "server", OperatingSystem.IsWindows() ? "DraskelServer.exe" : "DraskelServer");

    public Uri Address { get; init; } = new($"ws://127.0.0.1:{DefaultPort}");

    /// <summary>Ports that the server on this machine uses when another program has taken the port in <c>Address</c>. All games look for the server there, in
    /// the same order.</summary>
    public int[] OtherPorts { get; init; } = [];

    /// <summary>The player database of the user who is logged in to this machine. The game refuses a server on this machine that another user's game has
    /// started. Null: it joins any server.</summary>
    public string? PlayersFile { get; init; }

    /// <summary>The id by which older games knew this player at all servers. Null: he has never played with one.</summary>
    public string? FormerId { get; init; }

    /// <summary>Passes answers and events to the caller's thread, one after the other. By default they arrive on any thread.</summary>
    public Action<Action> Post { get; init; } = action => action();

    /// <summary>The server program beside the game. The game starts it if no server runs on this machine. Games that start later use the same server.</summary>
    public string Program { get; init; } = "";

    /// <summary>Further options with which <c>Program</c> is started.</summary>
    public string[] ProgramOptions { get; init; } = [];

    /// <summary>Computes <c>SessionRules.Hash</c>. If the server was started by a game with other rules, it ends when this game logs in, unless players are
    /// still on it.</summary>
    public Func<ulong>? Rules { get; init; }

    internal Uri[] Addresses => [Address, .. OtherPorts.Select(port => new UriBuilder(Address) { Port = port }.Uri)];

    internal bool StartsServer => Program != "" && Address.IsLoopback;

    /// <summary>How long the game waits for the server. Null: 10 seconds, or 40 if the game can start the server itself, which takes time on a busy
    /// machine.</summary>
    public TimeSpan? Patience { get; init; }

    /// <summary>Reads "host" or "host:port". Null: it is something else. With "ws://" before it, the
    /// game trusts any server that answers there, as it always does at this machine.</summary>
    public static Uri? ParseAddress(string server)
    {
        var (scheme, host) = server.StartsWith("ws://") ? ("ws", server[5..]) : ("wss", server);
        if (!Uri.TryCreate($"server://{host}", UriKind.Absolute, out var uri)) return null;
        if (uri is not { DnsSafeHost.Length: > 0, PathAndQuery: "/" or "", UserInfo: "" }) return null;
        return new UriBuilder(uri.IsLoopback ? "ws" : scheme, uri.Host, uri.Port > 0 ? uri.Port : DefaultPort).Uri;
    }
}
