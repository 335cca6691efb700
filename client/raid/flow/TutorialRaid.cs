namespace Draskel.Client;

/// <summary>A new player's very first raid. All later lessons build on it: a player who falls there or leaves it has to repeat it.</summary>
public static class TutorialRaid
{
    /// <summary>The player is in this lesson. A friend may take him into another raid before he has finished it, which isn't a lesson.</summary>
    public static bool IsDue =>
        GameManager.Instance is { ShouldPlayFTUERaid: true, PlayData.RaidId: PlayData.Intro } && PlayerDataManager.Instance is { PlayedFTUE: false };

    public static void Restart()
    {
        var sessions = MultiplayerManager.Instance!;
        sessions.Disconnect();
        sessions.ConnectToSessionGame(SocialManager.Instance!.Account.Id, 1);
        CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, .25f);
    }
}
