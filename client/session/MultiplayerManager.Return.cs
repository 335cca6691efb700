using Draskel.Online;

namespace Draskel.Client;

// Back into a raid that goes on: the line broke, or the program ended.
public sealed partial class MultiplayerManager
{
    const float SecondsBetweenLooks = 2;

    readonly RaidInquiry inquiry = new();
    double lookedAt, heardAt;

    /// The raid that he has left without wanting to, and how long his character still stands there, by `Clock.SinceStart`.
    OpenRaid? left;
    double waitsUntil;

    /// The player is on his way back to a raid that he has paid for.
    public bool IsReturning { get; private set; }

    /// He has begun this raid before he lost his line or his game.
    public bool HasReturned { get; private set; }

    /// He has come back into its middle. Nothing of what he did before is told again.
    public bool ContinuesRaid { get; private set; }

    /// A machine that wakes up believes in its line for a moment, so only the last look but one is sure.
    void NoteLine()
    {
        if (!IsOnline() || Client!.Silence > 1000 * SecondsBetweenLooks || Clock.SinceStart < lookedAt + SecondsBetweenLooks) return;
        (heardAt, lookedAt) = (lookedAt, Clock.SinceStart);
    }

    void AskForRaids() =>
        inquiry.Service(mayAsk: GameManager.Instance is { currentState: GameManager.State.Lobby } && Q.IsRunning && !Q.Own.IsNone && Client is not { IsOnWay: true }
            && UIManager.Instance is { IsClear: true });

    /// Nobody gives up what his character wears without having been told that it waits, and what becomes of it.
    void AskToReturn(OpenRaid raid, double until, string title, string message)
    {
        (left, waitsUntil) = (raid, until);
        DialogScreen.Show(DialogScreen.DialogType.Info, title, Words(), TryReconnect, GiveUpRaid, "Back to your raid", "Give it up", cancelCosts: true);
        DialogScreen.Follow(Words);

        string Words()
        {
            var seconds = (int)Math.Ceiling(waitsUntil - Clock.SinceStart);
            var wait = seconds > 0 ? $"Your character waits for {seconds} seconds where you left it." : "Perhaps you are too late: your character waits for a minute at most.";
            var danger = raid.HasBegun ? "Others see it, too, and may have struck it down." : "The raid begins soon, with you or without you.";
            return $"{message}{wait}\n{danger}{(raid.Kit == null ? "" : " Give it up, and what you carry is lost.")}";
        }
    }

    void GiveUpRaid()
    {
        left!.IsGivenUp = true;
        if (GameManager.Instance is not { currentState: GameManager.State.Lobby }) DisconnectAndReturnToLobby();
    }

    public void TryReconnect()
    {
        SetOutAgain();
        Client?.Disconnect();
        Client = NewLine();
        var place = ReconnectInformation.Read(left!.Place)!;
        Log.Info($"Reconnecting and rejoining: {place}");
        Client.ReconnectAndRejoin(place);
    }

    /// Over a line that is open already, as trials have them.
    public void Reconnect(ISessionLine line)
    {
        left = RaidEndManager.Instance!.Open;
        SetOutAgain();
        Enter(line, "TRIAL");
        EndReturn();
    }

    /// The game begins anew, and the raid goes on. He is asked back as after a broken line.
    public void PrepareRestart()
    {
        if (IsOnline() && RaidEndManager.Instance is { Open: not null }) Client!.Drop();
    }

    protected override void OnResynced(Game game) => ContinuesRaid = HasReturned && game.Verified.Global.Playing;

    void SetOutAgain()
    {
        (IsReturning, HasReturned, ContinuesRaid) = (true, left is { HasBegun: true }, false);
        UIManager.Instance?.ShowLoading();
        UIManager.Instance?.ShowReconnecting();

        // Its frames stand still since the line broke. The others have newer ones.
        if (!Q.IsPlaying) return;
        PlayerDataManager.Instance!.UpdateLoadoutInfo();
        SessionRunner.ShutdownAll();
    }

    void EndReturn()
    {
        IsReturning = false;
        UIManager.Instance?.HideReconnecting();
    }
}
