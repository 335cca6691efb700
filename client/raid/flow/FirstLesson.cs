namespace Draskel.Client;

/// A new player's very first raid. All later lessons build on it: whoever falls there or leaves it begins anew.
public static class FirstLesson
{
    /// The lessons' raids aren't counted.
    public static bool IsDue => GameManager.Instance is { ShouldPlayFTUERaid: true } && PlayerDataManager.Instance is { PlayedFTUE: false }
        && PlayerStatisticsManager.Instance is { LocalPlayersGameStatistics.RaidStarted: 0 };

    public static void BeginAnew()
    {
        var sessions = MultiplayerManager.Instance!;
        sessions.Disconnect();
        sessions.ConnectToSessionGame(SocialManager.Instance!.Account.Id, 1);
        CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, .25f);
    }
}
