namespace Draskel.Backend;

/// What a host needs to know. The database decides the rest: with a file it stands alone, with a server it has neighbours.
public sealed record Settings
{
    public int Port { get; init; } = BackendSettings.DefaultPort;

    /// A file's name, or "Host=…" for PostgreSQL.
    public string Database { get; init; } = OwnPlayers.File;

    /// By which players reach this host. Empty: only from this machine.
    public string Address { get; init; } = "";

    /// By which its neighbours reach it, in a private network.
    public string InnerAddress { get; init; } = "127.0.0.1";

    /// Proves to players from elsewhere who the host is. A PEM file with its key. Empty: they have to believe it.
    public string Certificate { get; init; } = "";

    public string Region { get; init; } = "local";
    public int RelayPort { get; init; } = RelaySettings.DefaultPort;

    /// Relays of their own must know it. Empty: there are none.
    public string RelayKey { get; init; } = "";

    /// So many may come from one address in a minute. None: ten, and from this machine any number.
    public int? NewPlayers { get; init; }

    /// Seconds without any client until the program ends. None: it goes on.
    public int? Quit { get; init; }

    /// This machine's games look for a server at these ports before they look here.
    public int[] Elders { get; init; } = [];

    public bool HasNeighbours => Store.IsServer(Database);

    /// A game has started it, and waits for it.
    public bool IsGuest => Quit != null && !HasNeighbours;
}
