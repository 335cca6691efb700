using Draskel.Online;

namespace Draskel.Client;

// The way back into a raid that goes on after the player's connection or program has ended. He is asked at home, as soon as the raid's relay answers.
public sealed partial class MultiplayerManager
{
    private readonly RaidInquiry _inquiry = new();

    /// <summary>A raid that goes on, but whose relay has refused the player, since its rules are other ones than his game's.</summary>
    private UnfinishedRaid? _closedRaid;

    private void AskForRaids() => _inquiry.Service(MayAskForRaids());

    private bool MayAskForRaids()
    {
        if (!GameManager.IsAtHome || !Q.IsRunning || Q.Own.IsNone) return false;
        if (Client is { IsEntering: true }) return false;
        return UIManager.Instance is { IsLoading: false } screens && screens.GetScreen<DialogScreen>() is { IsOpen: false };
    }

    /// <summary>Asks the player whether he wants to return. He reads that his character waits, and what he loses if he gives it up.</summary>
    public void AskToReturn(UnfinishedRaid raid, LeftRaidStatus answer)
    {
        if (raid == _closedRaid) return;
        var until = Clock.SinceStart + answer.SecondsLeft;
        var fate = new PlayerFate();
        var costs = fate.TryRead(answer.Fate) && fate.End == RaidEnd.Left;
        var isDown = costs && fate.Health <= 0;
        DialogScreen.Show(
            DialogScreen.DialogType.Info, "Your raid goes on", Words(), () => TryReconnect(raid), () => raid.IsGivenUp = true,
            "Back to your raid", "Give it up", cancelCosts: true, follows: Words);

        string Words()
        {
            var left = (int)Math.Ceiling(until - Clock.SinceStart);

            // A character that is down bleeds to death long before the relay gives up its player.
            var wait = left <= 0 ? "Perhaps you are too late: your character waits for a minute at most."
                : isDown ? "Your character lies where you left it, and bleeds."
                : $"Your character waits for {left} seconds where you left it.";
            return $"{wait}\n{Danger()}";
        }

        string Danger()
        {
            if (!raid.HasBegun) return "The raid begins soon, with you or without you.";
            if (!costs) return "You lose nothing if you give it up.";
            var harm = isDown ? "It has been struck down, and only a mate can save it." : "Others see it, too, and may have struck it down.";
            return $"{harm} Give it up, and what you carry is lost.";
        }
    }

    private void TryReconnect(UnfinishedRaid raid)
    {
        RaidEndManager.Instance!.Open = raid;
        UIManager.Instance?.ShowLoading();
        UIManager.Instance?.ShowReconnecting();
        Client?.Disconnect();
        Client = CreateClient();
        var place = ReconnectInformation.Read(raid.Place)!;
        Log.Info($"Reconnecting and rejoining: {place}");
        Client.ReconnectAndRejoin(place);
    }

    /// <summary>Returns to a raid over a connection that is open already, as trials have them.</summary>
    public void Reconnect(ISessionConnection connection)
    {
        if (Q.IsPlaying) SessionRunner.ShutdownAll();
        Enter(connection, "TRIAL");
    }

    /// <summary>Called before the game restarts. A running raid's connection ends as if it had broken, so the player is asked later whether he wants to
    /// return.</summary>
    public void PrepareRestart()
    {
        if (IsOnline() && RaidEndManager.Instance is { Open: not null }) Client!.Drop();
    }

    /// <summary>Takes the player home while the raid goes on. There, he is asked whether he wants back, or is shown what the raid has left him.</summary>
    private void WaitAtHome()
    {
        GoHome();
        UIManager.Notify(null, "Your line to the raid broke", "You are asked whether you want back as soon as its server answers", null,
            isTrue: static () => RaidEndManager.Instance is { Open: null } && PlayerDataManager.Instance is { Belongings.Raids.Count: > 0 });
    }

    /// <summary>Takes the player home because the relay doesn't let him back into his raid. <c>why</c>: the relay's words.</summary>
    private void StayAway(UnfinishedRaid raid, string why)
    {
        GoHome();
        if (why != Relay.OtherRules)
        {
            UIManager.Notify(null, "You didn't get back into your raid", why, null, static () => GameManager.IsAtHome);
            return;
        }

        // The game was updated while the raid went on, so he isn't asked again. He still reads what the raid has left him, once that is certain.
        _closedRaid = raid;
        ShowError("Your raid goes on without you", why);
    }

    private void GoHome()
    {
        RaidEndManager.Instance!.Open = null;
        UIManager.Instance?.HideReconnecting();
        if (GameManager.IsAtHome) UIManager.Instance?.HideLoading();
        else DisconnectAndReturnToLobby();
    }
}
