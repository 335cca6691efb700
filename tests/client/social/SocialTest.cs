namespace Draskel.Client.Tests;

/// <summary>Two players who can meet, each with a connection and a game of his own. The dialogs of both appear on the same screen.</summary>
public abstract class SocialTest : MenuTest
{
    protected SocialTest() => (Ann, Bob) = (Enter("Ann_"), Enter("Bob_"));

    protected SocialPlayer Ann { get; }
    protected SocialPlayer Bob { get; }

    protected static string? Dialog => Ui.GetScreen<DialogScreen>() is { IsOpen: true } dialog
        ? string.Join('|', dialog.Node.AllInChildren<Engine.Text>().Select(text => text.Value).Where(text => text.Length > 0)) : null;

    protected SocialPlayer Enter(string name, string lastSquad = "", UnconfirmedRating? owed = null)
    {
        var player = Begin(name, lastSquad, owed);
        Assert.NotNull(player.Squad.Current);
        return player;
    }

    /// <summary>Starts the game of a player, who may still be waiting for the server afterwards.</summary>
    protected SocialPlayer Begin(string name, string lastSquad = "", UnconfirmedRating? owed = null, string[]? met = null)
    {
        var client = Backend.Connect();
        client.Login(name);
        client.ChangeNames(name.ToUpperInvariant(), name);
        var player = new SocialPlayer(client, new Game { LastSquad = lastSquad, Owed = owed, Met = met ?? [] }, new());
        Do(player.Enter);
        return player;
    }

    /// <summary>Runs a player's action as in the game: it begins in a frame, and continues in frames after each wait.</summary>
    protected void Do(Func<Task> act, int frames = 8)
    {
        MainThread.Post(() => MainThread.Forget(act(), "What the player does"));
        Frame(frames);
    }

    /// <summary>Bob joins Ann's squad.</summary>
    protected void Meet()
    {
        Do(() => Ann.Invitations.InviteToSquad(Bob.Id));
        Accept(Bob);
        Ui.HideAll();
    }

    protected void Accept(SocialPlayer guest, int frames = 8) => Do(() =>
    {
        guest.Invitations.Answer(accept: true);
        return Task.CompletedTask;
    }, frames);

    protected void Ready(SocialPlayer player, bool ready = true)
    {
        MainThread.Post(() => player.Matchmaking.SetReadyStatus(ready));
        Frame(8);
    }

    protected void Pass(int seconds) => Frame(seconds * 10, .1f);

    protected static Game GameOf(SocialPlayer player) => (Game)player.Game;

    /// <summary>Notes the raids that the player would start.</summary>
    public sealed class Game : IPlayersGame
    {
        public List<string> Started { get; } = [];
        public bool IsAtHome { get; set; } = true;
        public bool MayReturnToRaid => false;
        public PlayDataInfo Raids { get; } = new();
        public SquadMemberLoadout Loadout { get; set; } = new() { WeaponId = "pistol" };
        public bool HasSpareWeapon => true;
        public string SessionVersion => "1.0";
        public string LastSquad { get; set; } = "";
        public UnconfirmedRating? Owed { get; set; }
        public string Region { get; set; } = "eu";
        public string? TempRegion { get; set; }

        public UnconfirmedRating OwedBy(string server, string userId) => Owed?.UserId == userId ? Owed : new(userId, []);
        public void Keep(UnconfirmedRating owed) => Owed = owed;
        public string[] Met { get; set; } = [];
        public string[] MetAt(string server) => Met;
        public void KeepMet(string server, string[] ids) => Met = ids;

        public void StartRaid(string room, string region, int players, MultiplayerManager.SessionMode mode)
        {
            Started.Add($"{Raids.CurrentPlayData?.RaidId} {mode} {room} {region} {players}");
            IsAtHome = false;
        }
    }
}
