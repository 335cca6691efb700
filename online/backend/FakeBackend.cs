namespace Draskel.Online;

/// A backend in memory, without limits. It has the real one's rules for messages to a squad.
/// All clients that connect to the same one can meet there, but no search finds opponents.
/// Answers come at once, events through `post`.
public sealed class FakeBackend(Action<Action> post)
{
    internal string Name { get; } = Guid.NewGuid().ToString();
    internal List<FakeClient> Players { get; } = [];

    /// What an operation fails with, by its name.
    public Dictionary<string, Exception> Failures { get; } = [];

    /// While this task runs, nobody is answered.
    public Task Silence { get; set; } = Task.CompletedTask;

    /// Players who search for opponents hear that others are online. `FakeClient.Match` brings them together.
    public bool IsCrowded { get; set; }

    /// Where everybody's raids are.
    public Region Relay { get; set; } = new("local", "127.0.0.1", RelaySettings.DefaultPort);

    /// Does as a server that was killed and started again: it knows no squads, and has notified nobody that they ended.
    public void Restart() => Players.ForEach(static player => player.ForgetSquad());

    public FakeClient Connect() => new(this, post);

    /// Adds a player who is online already.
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
