using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A player whose connection to the relay can be broken.</summary>
public abstract class CableTest : RelayedTest
{
    protected CableTest(int raids = 1) : base(raids) => Cable = new(Port);

    private protected Cable Cable { get; set; }

    /// <summary>The save file's text, which the next start loads. Empty: there is no save.</summary>
    protected static string Save => SaveManager.HasSave ? File.ReadAllText(SaveManager.SaveFilePath) : "";

    /// <summary>The ids of all the player's items, in his stash and on him.</summary>
    protected static string Things() => string.Join(' ', PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items)
        .Select(item => ItemConfigs.ConfigOf(item)!.ItemId).Order());

    protected static bool Asks(string answer) =>
        UIManager.Instance.OrNone()?.GetScreen<DialogScreen>() is { IsOpen: true } && Scenes.FindAll<Button>().Any(button => button.Caption == answer);

    protected void Pass(float seconds)
    {
        var end = Clock.SinceStart + seconds;
        UntilTheRelay(() => Clock.SinceStart > end);
    }

    protected void UntilToldAtHome(string title) =>
        UntilTheRelay(() => IsAtHome && Words().Contains(title));

    protected void BeginBesideStranger()
    {
        MeetAt(Cable.Port);
        BeginBesideStranger("desert_FTUE");
    }

    /// <summary>Begins a raid in which the player is alone.</summary>
    protected void BeginAlone()
    {
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 1);
        UntilTheRelay(() => HasBegun);
    }

    /// <summary>Breaks the connection, and returns once the player is at home. His raid goes on.</summary>
    protected void BreakConnection()
    {
        Cable.IsOut = true;
        UntilTheRelay(static () => IsAtHome);
    }

    /// <summary>Restores the connection, waits for the question whether the player wants to go back, and answers it.</summary>
    protected void Answer(string answer)
    {
        Cable.IsOut = false;
        UntilTheRelay(() => Asks(answer));
        Press(answer);
    }

    /// <summary>Enters a room with a second player, and waits until both are there, before the raid begins. Returns all items of the player.</summary>
    protected string WaitBesideStranger()
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 2);
        UntilTheRelay(() => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby);
        Stranger = new(Port);
        UntilTheRelay(() => Stranger.Raid?.Game is { } game && Q.FV.Count<PlayerLink>() > 1 && Q.FV.Exists(Q.Me) && game.Verified.Exists(Q.Me));
        return things;
    }

    /// <summary>Ends the game like a crash, and starts it again without a connection. The crashed game sends and saves nothing more. <c>save</c>: the text of
    /// the save file that the new start loads.</summary>
    protected void Kill(string save)
    {
        Cable.IsOut = true;
        InitializationManager.Instance!.ReloadGame(save: false);
        while (RaidEndManager.Instance != null) Frame();
        File.WriteAllText(SaveManager.SaveFilePath, save);
    }

    protected override void Carry() => Cable.Carry();

    public override void Dispose()
    {
        Cable.Dispose();
        base.Dispose();
    }
}
