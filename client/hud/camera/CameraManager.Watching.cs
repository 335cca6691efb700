namespace Draskel.Client;

// A player has one life in a raid. If he returns to it after his death, the camera follows the other players.
public sealed partial class CameraManager
{
    const float SecondsBetweenLooks = 1;

    PlayerView? watched;

    /// <summary>Watches one standing player after the other, each until he falls or leaves.</summary>
    void Watch()
    {
        if (!Q.IsPlaying) return;
        Invoke(Watch, SecondsBetweenLooks);

        // A client that catches up with the raid sees its own old character for a moment.
        if (GameManager.Instance!.LocalView.Alive() || IsStanding(watched)) return;
        watched = Array.Find(Scenes.FindAll<PlayerView>(), IsStanding);
        if (watched == null) return;
        KeepInPicture(watched);

        // A player who returns too late is soon brought home, and notified there.
        if (RaidEndManager.Instance is not { HasReturned: true })
            UIManager.Toast($"Your raid is over. You watch {GameManager.Instance.GetName(watched.Entity)}");
    }

    static bool IsStanding(PlayerView? view) => view.Alive() && Q.FP.Exists(view.Entity) && Q.FP.CanAct(view.Entity);
}
