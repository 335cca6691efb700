using Draskel.Online;

namespace Draskel.Client.Tests;

/// A player whose line to the relay can be pulled out.
public abstract class CableTest : RelayedTest
{
    protected CableTest() => Cable = new(Port);

    private protected Cable Cable { get; set; }

    /// What the next start finds.
    protected static string Save => SaveManager.HasSave ? File.ReadAllText(SaveManager.SaveFilePath) : "";

    /// All that the player has, at home and with him.
    protected static string Things() => string.Join(' ', PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items)
        .Select(item => ItemConfigs.ConfigOf(item)!.ID).Order());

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

    /// As the only player there.
    protected void BeginAlone()
    {
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 1);
        UntilTheRelay(() => HasBegun);
    }

    /// His raid goes on, and he is at home.
    protected void LoseLine()
    {
        Cable.IsOut = true;
        UntilTheRelay(static () => IsAtHome);
    }

    /// The line is back, and with it the question whether he is.
    protected void Answer(string answer)
    {
        Cable.IsOut = false;
        UntilTheRelay(() => Asks(answer));
        Press(answer);
    }

    /// Both are in the room, and he has all that he wears. What that is comes back.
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

    /// Nobody hears of it, and nothing is written any more.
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
