namespace Draskel.Client;

/// A new player's very first raid. All later lessons build on it: whoever falls there or leaves it begins anew.
public static class FirstLesson
{
    /// Friends may take somebody along who hasn't had it yet: their raid is none.
    public static bool IsDue => GameManager.Instance is { ShouldPlayFTUERaid: true, PlayData.id: PlayData.Intro } && PlayerDataManager.Instance is { PlayedFTUE: false };

    public static void BeginAnew()
    {
        var sessions = MultiplayerManager.Instance!;
        sessions.Disconnect();
        sessions.ConnectToSessionGame(SocialManager.Instance!.Account.Id, 1);
        CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, .25f);
    }
}
