namespace Draskel.Client;

/// <summary>Leads the player home as soon as he is connected, or into his very first raid.</summary>
public sealed class FirstSession : Component
{
    protected override void OnCreated()
    {
        SocialManager.Notices.OnConnectedEvent.Subscribe(this, Begin);
        SaveManager.OnReplaced.Subscribe(this, InitializationManager.Restart);
    }

    /// <summary>Begins to build the headquarters while the game connects, which takes a while. The save has been read already. A newcomer puts on his first
    /// things now, whether a server answers or not: at his next start he doesn't count as a newcomer any more.</summary>
    protected override void OnStarted()
    {
        if (!GoesHome) return;
        if (GameManager.Instance!.AvoidFTUE) PlayerDataManager.Instance!.DressNewcomer();
        MultiplayerManager.Instance!.PrepareLobby();
    }

    /// <summary>Whether the player begins at home, and not in his very first raid. A player who is past the first chapter always begins at home: his save may
    /// be older than that raid.</summary>
    private static bool GoesHome
    {
        get
        {
            if (GameManager.Instance is { AvoidFTUE: true } or { ShouldPlayFTUERaid: false } or { Chapter: not Chapter.Arrival }) return true;
            var player = PlayerDataManager.Instance!;
            return player.PlayedFTUE || player.Belongings.Raids.Any(static raid => raid.Place != "");
        }
    }

    private void Begin()
    {
        var game = GameManager.Instance!;
        var sessions = MultiplayerManager.Instance!;
        RaidEndManager.Instance!.EndLocal();
        if (GoesHome)
        {
            // The last raid may be locked for the player, if the leader of his squad had chosen it. Then the furthest raid that is open to him is chosen
            // instead.
            var last = game.PlayDataInfo.LastWorldSelectId;
            SocialManager.Instance!.Choice.SelectRaid(game.IsWorldLock(last) ? game.FurthestWorld : last);
            sessions.StartLobby();
            return;
        }
        Tracking.SetNewPlayer();
        Run(ReportHealth());
        Run(BeginIntro());
    }

    private static IEnumerator<Wait> BeginIntro()
    {
        yield return Wait.Frame;
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(PlayData.Intro);
        MultiplayerManager.Instance!.ConnectToSessionGame(SocialManager.Instance!.Account.Id, 1);
    }

    private static IEnumerator<Wait> ReportHealth()
    {
        yield return Wait.Until(static () => Q.IsRunning && Q.FV.Has<Health>(Q.Me));
        Tracking.SetUserProperty("PLAY_HP_max", Q.FV.Ref<Health>(Q.Me).GetMaxHealth(Q.FV, Q.Me));
    }
}
