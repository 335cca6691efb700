namespace Draskel.Online;

/// A backend in memory, without limits. Who may say what to his squad it knows as well as the true one.
/// Everybody who connects to the same one can meet there, but no search finds opponents.
/// Answers come at once, events through `post`.
public sealed class FakeBackend(Action<Action> post)
{
    internal string Name { get; } = Guid.NewGuid().ToString();
    internal List<FakeClient> Players { get; } = [];

    /// What an operation fails with, by its name.
    public Dictionary<string, Exception> Failures { get; } = [];

    /// Until it's over nobody is answered.
    public Task Silence { get; set; } = Task.CompletedTask;

    /// Whoever searches is told that others do, too. `FakeClient.Match` brings them together.
    public bool IsCrowded { get; set; }

    /// Where everybody's raids are.
    public Region Relay { get; set; } = new("local", "127.0.0.1", RelaySettings.DefaultPort);

    /// A server that was killed and started again knows no squads, and has told nobody that they ended.
    public void BeginAnew() => Players.ForEach(static player => player.ForgetSquad());

    public FakeClient Connect() => new(this, post);

    /// Somebody who is online already.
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
