namespace Draskel.Online;

/// <summary>A backend in memory, without limits. It has the real one's rules for messages to a squad.
/// All clients that connect to the same one can meet there, but no search finds opponents.
/// Answers come at once, events through <c>post</c>.</summary>
public sealed class FakeBackend(Action<Action> post)
{
    internal string Name { get; } = Guid.NewGuid().ToString();
    internal List<FakeClient> Players { get; } = [];

    /// <summary>What an operation fails with, by its name.</summary>
    public Dictionary<string, Exception> Failures { get; } = [];

    /// <summary>While this task runs, nobody is answered.</summary>
    public Task Silence { get; set; } = Task.CompletedTask;

    /// <summary>Players who search for opponents hear that others are online. <c>FakeClient.Match</c> brings them together.</summary>
    public bool IsCrowded { get; set; }

    /// <summary>Where everybody's raids are.</summary>
    public Region Relay { get; set; } = new("local", "127.0.0.1", RelaySettings.DefaultPort);

    /// <summary>Does as a server that was killed and started again: it knows no squads, and has notified nobody that they ended.</summary>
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
