namespace Draskel.Backend;

/// The settings of one host. If its database is a file, it runs alone; with a database server, it may have neighbours: other hosts that share it.
public sealed record Settings
{
    public int Port { get; init; } = BackendSettings.DefaultPort;

    /// A file's name, or "Host=…" for PostgreSQL.
    public string Database { get; init; } = OwnPlayers.File;

    /// The name by which players from elsewhere reach this host. Empty: only players of this machine do.
    public string Address { get; init; } = "";

    /// The address by which other hosts reach this one, in a private network.
    public string InnerAddress { get; init; } = "127.0.0.1";

    /// A PEM file with a certificate and its key, which proves to players from elsewhere who the host is. Empty: they have to believe it.
    public string Certificate { get; init; } = "";

    public string Region { get; init; } = "local";
    public int RelayPort { get; init; } = RelaySettings.DefaultPort;

    /// The key with which relays that run on their own prove themselves. Empty: there are none.
    public string RelayKey { get; init; } = "";

    /// How many new players may come from one network in a minute. Null: ten, and any number from this machine.
    public int? NewPlayers { get; init; }

    /// After how many seconds without any client the program ends. Null: never.
    public int? Quit { get; init; }

    /// This machine's games look for a server at these ports before they look here.
    public int[] Elders { get; init; } = [];

    public bool HasNeighbours => Store.IsServer(Database);

    /// Whether a game has started this server, and waits for it.
    public bool IsStartedByGame => Quit != null && !HasNeighbours;
}
