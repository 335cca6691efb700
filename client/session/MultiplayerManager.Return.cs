using Draskel.Online;

namespace Draskel.Client;

// Back into a raid that goes on: the line broke, or the program ended.
public sealed partial class MultiplayerManager
{
    /// Enough for the others' frame and for what the player brings along.
    public const int SecondsToAppear = 5;

    public const string ServerGone = "The server has lost it.";

    const float SecondsBetweenLooks = 2, SecondsToBeHeard = 1.5f;

    readonly Farewells farewells = new();
    double lookedAt;

    /// He has left a raid and isn't home yet. None: he is elsewhere.
    double? latestReturn;

    /// His raid isn't shown before his character is there: it may have gone.
    public bool SeeksCharacter { get; private set; }

    /// The player is on his way back to a raid that he has paid for.
    public bool IsReturning { get; private set; }

    /// What the relay calls his last raid there. Rooms have the same names again and again.
    public string Raid => Client?.ReconnectInformation?.Raid ?? "";

    /// He has begun this raid before he lost his line or his game.
    public bool HasReturned { get; private set; }

    /// He has come back into its middle. Nothing of what he did before is told again.
    public bool ContinuesRaid { get; private set; }

    /// His character may still stand in a raid and wait for him.
    public bool CanReturn => OpenRaid.Current is { CanReturn: true };

    /// He has given up his place, and the relay hasn't said yet whether there still was a raid that could keep his things.
    public bool IsGivingUp => OpenRaid.Current is { IsUnanswered: true };

    /// He has said so himself, and needn't be told that his character has gone.
    public bool HasGivenUp { get; private set; }

    /// So long his character still stands there and waits. Rather a moment too many: he isn't sent home before it has gone.
    static int SecondsLeft => (int)Math.Ceiling(OpenRaid.HeardAt + ReconnectInformation.SecondsToComeBack + 2 * SecondsBetweenLooks - Clock.SinceStart);

    static bool IsLate => SecondsLeft <= 0;

    /// A machine that wakes up believes in its line for a moment, so only the last look but one is sure.
    void NoteLine()
    {
        if (!IsOnline() || OpenRaid.Current == null || Client!.Silence > 1000 * SecondsBetweenLooks || Clock.SinceStart < lookedAt + SecondsBetweenLooks) return;
        OpenRaid.HeardAt = lookedAt;
        lookedAt = Clock.SinceStart;
    }

    /// Asked at home, after a start of the program.
    public void OfferReturn()
    {
        if (CanReturn) AskToReturn(DialogScreen.DialogType.Info, "Your raid goes on", "");
    }

    /// Nobody gives up what his character wears without having been told that it waits, and what becomes of it.
    void AskToReturn(DialogScreen.DialogType type, string title, string message, bool hasTried = false)
    {
        if (IsLate)
        {
            TellThatHeIsLate(hasTried);
            return;
        }
        DialogScreen.Show(type, title, Words(), TryReconnect, GiveUpRaid, "Back to your raid", "Give it up", cancelCosts: true);
        DialogScreen.Follow(() =>
        {
            if (IsLate) TellThatHeIsLate(hasTried: false);
            return Words();
        });

        string Words() => $"{message}{Offer(SecondsLeft)}";
    }

    static string Offer(int seconds)
    {
        if (OpenRaid.Current is { HasCharacter: false }) return $"The others set out without you in {seconds} seconds at the latest.";
        var price = !RaidEndManager.Instance!.Mode.IsForLoot ? ""
            : OpenRaid.Current is { HasCompany: true } ? " Give it up, and all it carries is lost."
            : " Give it up, and all it carries is lost, unless nobody else was there.";
        var danger = OpenRaid.Current is { HasBegun: false } ? "The raid begins soon, with you or without you." : "Others see it, too, and may have struck it down.";
        return $"Your character waits for {seconds} seconds where you left it.\n{danger}{price}";
    }

    /// Only the relay knows whether his character was there, and anybody else who could take what it had. There is nothing to choose then:
    /// whoever gave it up would lose and keep the same. Only whom nobody answers may wait, or go without knowing.
    void TellThatHeIsLate(bool hasTried)
    {
        var (hasBegun, isSafe) = (OpenRaid.Current is { HasBegun: true }, OpenRaid.Current is { HasCharacter: false });
        if (hasTried)
        {
            var price = isSafe ? "You have lost nothing." : "Give it up, and your game goes on asking: what you had brought comes back if nobody else could take it.";
            DialogScreen.Show(DialogScreen.DialogType.Error, "Nobody answers", WithLoot("Only the server knows what is left of your raid.", price),
                TryReconnect, GiveUpRaid, "Ask again", "Give it up", cancelCosts: true);
            return;
        }
        var why = hasBegun ? "Your character has gone: it waits for a minute at most." : "Your place was kept for a minute at most.";
        var found = hasBegun ? "What it had found is lost. " : "";
        DialogScreen.Show(DialogScreen.DialogType.Error, "You are too late",
            WithLoot(why, isSafe ? "You have lost nothing." : $"{found}What you had brought comes back if nobody else could take it."),
            TryReconnect, null, "See what is left");

        // In an arena nobody loses anything.
        static string WithLoot(string why, string loot) => RaidEndManager.Instance!.Mode.IsForLoot ? $"{why}\n{loot}" : why;
    }

    void GiveUpRaid()
    {
        HasGivenUp = true;
        DisconnectAndReturnToLobby();
    }

    public void TryReconnect()
    {
        if (OpenRaid.Current is not { CanReturn: true, Place: { } place })
        {
            // He took his time to answer. A frame later, or the question would take this dialog with it.
            Invoke(() => GoHomeWithout(isAnswered: false), 0);
            return;
        }
        SetOutAgain();
        Client?.Disconnect();
        Client = NewLine();

        // Whose raid hadn't begun asks for his place, and hears whether there ever was a character.
        var isOver = IsLate && OpenRaid.Current is { HasBegun: true };
        Log.Info($"Reconnecting and rejoining: {place}");
        if (isOver) Client.GiveUp(place);
        else Client.ReconnectAndRejoin(place);
    }

    /// Over a line that is open already, as trials have them.
    public void Reconnect(ISessionLine line)
    {
        SetOutAgain();
        Enter(line, "TRIAL");
        EndReturn();
    }

    /// The game begins anew, and the raid goes on. He is asked back as after a broken line.
    public void PrepareRestart()
    {
        if (IsOnline() && CanReturn) Client!.Drop();
    }

    /// There is no way back. What that means for him is said at home.
    static void ForgetPlace()
    {
        if (OpenRaid.Current is { } raid) OpenRaid.Current = raid with { Place = null };
    }

    /// He stays away: his mates needn't wait beside his character. What he had is at home only when the relay has answered, however long nobody
    /// reaches it, or others could take it there as well.
    void GiveUpPlace()
    {
        if (OpenRaid.Current is not { IsGivenUp: false, Place: not null } raid) return;
        OpenRaid.Current = raid.GiveUp();
        farewells.BeginAnew();
    }

    void GoHomeWhenHeard()
    {
        if (latestReturn is not { } latest || (IsGivingUp && Clock.SinceStart < latest)) return;
        if (!IsGivingUp && OpenRaid.Current is { HasNeverBegun: true }) RaidEndManager.Instance?.GiveUp();
        GoHome();
    }

    protected override void OnResynced(Game game) => ContinuesRaid = HasReturned && game.Verified.Global.Playing;

    void SetOutAgain()
    {
        ChooseAgain(GameManager.Instance!);
        (IsReturning, HasGivenUp, HasReturned, ContinuesRaid) = (true, false, OpenRaid.Current is { HasBegun: true }, false);
        UIManager.Instance?.ShowLoading();
        UIManager.Instance?.ShowReconnecting();

        // Its frames stand still since the line broke. The others have newer ones.
        if (!Q.IsPlaying) return;
        PlayerDataManager.Instance!.UpdateLoadoutInfo();
        SessionRunner.ShutdownAll();
    }

    /// It may be a friend's, on a map that is still shut to the player himself. After a new start something else is chosen.
    void ChooseAgain(GameManager game)
    {
        if (game.PlayDataInfo.GetPlayData(RaidEndManager.Instance?.Open?.Mode) is not { } raid) return;
        game.PlayDataInfo.SetCurrentPlayData(raid);
        Describe(game, players: 1);
    }

    /// Nobody's character waits for ever, and without one the player could only watch.
    IEnumerator<Wait> GoHomeIfLate()
    {
        // There is no session before the others' frame has come, and on a slow machine that takes its time.
        yield return Wait.Until(() => !IsOnline() || Q.HasBegun);
        var late = Clock.Time + SecondsToAppear;
        yield return Wait.Until(() => !Q.HasBegun || !Q.Own.IsNone || Clock.Time > late);

        // By the frame: on a slow machine the view of it comes much later.
        SeeksCharacter = Q.HasBegun && Q.Own.IsNone;
        if (!SeeksCharacter) yield break;
        var loss = RaidEndManager.Instance!.Mode.IsForLoot ? " What it carried is lost." : "";
        RaidEndManager.Instance!.Close(RaidEnd.Left, isGone: true);
        DisconnectAndReturnToLobby();
        ShowError("You came too late", $"Your character is no longer there.{loss}");
    }

    /// There is no way back into that raid. At home he is told what that means for him. `isAnswered`: the relay has said so.
    void GoHomeWithout(bool isAnswered)
    {
        if (Client is { IsRoomLost: true })
        {
            RaidEndManager.Instance!.CallOff(ServerGone);
            return;
        }
        if (isAnswered) RaidEndManager.Instance!.LearnOfOthers(wereThere: Client!.HasMissedOthers);
        DisconnectAndReturnToLobby();
    }

    void EndReturn()
    {
        IsReturning = false;
        UIManager.Instance?.HideReconnecting();
    }
}
