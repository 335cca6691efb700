namespace Draskel.Backend;

/// <summary>The settings of one host. If its database is a file, it runs alone; with a database server, it may have neighbours: other hosts that share it.</summary>
public sealed record HostSettings
{
    public int Port { get; init; } = BackendSettings.DefaultPort;

    /// <summary>A file's name, or "Host=…" for PostgreSQL.</summary>
    public string Database { get; init; } = LocalServerOwner.File;

    /// <summary>The name by which players from elsewhere reach this host. Empty: only players of this machine do.</summary>
    public string Address { get; init; } = "";

    /// <summary>The address by which other hosts reach this one, in a private network.</summary>
    public string InnerAddress { get; init; } = "127.0.0.1";

    /// <summary>A PEM file with a certificate and its key. It proves to players from elsewhere that they have reached this host. Empty: they can't check
    /// that.</summary>
    public string Certificate { get; init; } = "";

    public string Region { get; init; } = "local";
    public int RelayPort { get; init; } = RelaySettings.DefaultPort;

    /// <summary>The key with which relays that run on their own prove themselves. Empty: there are none.</summary>
    public string RelayKey { get; init; } = "";

    /// <summary>How many new players may come from one network in a minute. Null: ten, and any number from this machine.</summary>
    public int? NewPlayers { get; init; }

    /// <summary>After how many seconds without any client the program ends. Null: never.</summary>
    public int? Quit { get; init; }

    /// <summary>Ports at which this machine's games look for a server before they try the port of this one.</summary>
    public int[] Elders { get; init; } = [];

    public bool HasNeighbours => Store.IsServer(Database);

    /// <summary>Whether a game has started this server.</summary>
    public bool IsStartedByGame => Quit != null && !HasNeighbours;
}
