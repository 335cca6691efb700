namespace Draskel.Online;

/// <summary>Where a client finds its relay, and whom it can meet there.</summary>
public sealed record RelaySettings
{
    public const int DefaultPort = 5055;

    public string Address { get; init; } = "127.0.0.1";
    public int Port { get; init; } = DefaultPort;

    /// <summary>The game's version. Players of different versions never meet.</summary>
    public string AppVersion { get; init; } = "";

    /// <summary>The region in which the player wants to play. Empty: the region of the relay at <c>Address</c>.</summary>
    public string FixedRegion { get; init; } = "";

    /// <summary>Reads "host" or "host:port". Null: it is something else.</summary>
    public static RelaySettings? Parse(string address) =>
        Uri.TryCreate($"udp://{address}", UriKind.Absolute, out var uri) && uri is { DnsSafeHost.Length: > 0, PathAndQuery: "/" }
            ? new() { Address = uri.DnsSafeHost, Port = uri.Port > 0 ? uri.Port : DefaultPort }
            : null;
}
