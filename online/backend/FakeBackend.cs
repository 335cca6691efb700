namespace Draskel.Online;

/// <summary>A backend in memory, for tests and sample screens. It limits nothing, but it checks messages to a squad by the real backend's rules. All players
/// who connect to the same <c>FakeBackend</c> can meet, but no search finds opponents. Answers come at once, and events through <c>post</c>.</summary>
public sealed class FakeBackend(Action<Action> post)
{
    internal string Name { get; } = Guid.NewGuid().ToString();
    internal List<FakeClient> Players { get; } = [];

    /// <summary>The exception that an operation throws, by the operation's name.</summary>
    public Dictionary<string, Exception> Failures { get; } = [];

    /// <summary>While this task runs, nobody is answered.</summary>
    public Task Silence { get; set; } = Task.CompletedTask;

    /// <summary>Players who search for opponents hear that others are online. <c>FakeClient.Match</c> brings them together.</summary>
    public bool IsCrowded { get; set; }

    /// <summary>The relay on which all players' raids run.</summary>
    public Region Relay { get; set; } = new("local", "127.0.0.1", RelaySettings.DefaultPort);

    /// <summary>Behaves like a server that was killed and started again: it knows no squads, and hasn't told any player that his squad has ended.</summary>
    public void Restart() => Players.ForEach(static player => player.ForgetSquad());

    public FakeClient Connect() => new(this, post);

    /// <summary>Adds a player who is online already.</summary>
    public FakeClient Enter(string displayName)
    {
        var client = Connect();
        client.Login(displayName);
        client.ChangeNames(displayName.ToUpperInvariant(), displayName);
        client.Open(client.Session!, true, TimeSpan.Zero, "en");
        client.CreateParty(true, 2);
        return client;
    }
}
