using Draskel.Online;

namespace Draskel.Client.Tests;

/// A player whose line to the relay can be pulled out.
public abstract class CableTest : RelayedTest
{
    protected CableTest() => Cable = new(Port);

    private protected Cable Cable { get; }

    /// No raid lasts so long.
    protected static void LosePlace() => OpenRaid.HeardAt = Clock.SinceStart - ReconnectInformation.Lifetime.TotalSeconds;

    /// All that the player has, at home and with him.
    protected static string Things() => string.Join(' ', PlayerDataManager.Instance!.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items)
        .Select(item => ItemConfigs.ConfigOf(item)!.ID).Order());

    protected static bool Asks(string answer) =>
        UIManager.Instance.OrNone()?.GetScreen<DialogScreen>() is { IsOpen: true } && Scenes.FindAll<Button>().Any(button => button.Caption == answer);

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
        SocialManager.Instance!.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Join(players: 1);
        UntilTheRelay(() => HasBegun);
    }

    protected void LoseLineInRaid()
    {
        BeginAlone();
        UIManager.Instance!.ShowPopup<SettingsScreen>();
        Cable.IsOut = true;
        UntilTheRelay(() => Asks("Back to your raid"));
    }

    protected override void Carry() => Cable.Carry();

    public override void Dispose()
    {
        Cable.Dispose();
        base.Dispose();
    }
}
