namespace Draskel.Client.Tests;

/// Two players who can meet, each with a line, a game and screens of his own. Dialogs of both come up on the one screen that there is.
public abstract class SocialTest : MenuTest
{
    protected SocialTest() => (Ann, Bob) = (Enter("Ann_"), Enter("Bob_"));

    protected SocialPlayer Ann { get; }
    protected SocialPlayer Bob { get; }

    protected static string? Dialog => Ui.GetScreen<DialogScreen>() is { IsOpen: true } dialog
        ? string.Join('|', dialog.Node.AllInChildren<Engine.Text>().Select(text => text.Value).Where(text => text.Length > 0)) : null;

    protected SocialPlayer Enter(string name)
    {
        var client = Backend.Connect();
        client.Login(name);
        client.ChangeNames(name.ToUpperInvariant(), name);
        var player = new SocialPlayer(client, new Game(), new());
        Assert.True(player.Enter().IsCompletedSuccessfully);
        Frame();
        return player;
    }

    /// Notes the raids that he would start.
    protected sealed class Game : IPlayersGame
    {
        public List<string> Started { get; } = [];
        public bool IsAtHome { get; set; } = true;
        public PlayDataInfo Raids { get; } = new();
        public string Region { get; set; } = "eu";
        public string? TempRegion { get; set; }

        public void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode) =>
            Started.Add($"{mode} {room} {region} {players}");
    }
}
