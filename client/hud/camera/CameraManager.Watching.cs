namespace Draskel.Client;

// Nobody gets a second life in a raid. Who comes back after the first one sees it through the others' eyes.
public sealed partial class CameraManager
{
    const float SecondsBetweenLooks = 1;

    PlayerView? watched;

    /// One after the other, each until he falls or leaves.
    void Watch()
    {
        if (!Q.IsPlaying) return;
        Invoke(Watch, SecondsBetweenLooks);

        // A client that catches up with the raid sees its own old character for a moment.
        if (GameManager.Instance!.LocalView.Alive() || IsStanding(watched)) return;
        watched = Array.Find(Scenes.FindAll<PlayerView>(), IsStanding);
        if (watched == null) return;
        KeepInPicture(watched);

        // Who comes back too late is soon brought home and told there.
        if (RaidEndManager.Instance is not { HasReturned: true }) UIManager.Toast($"Your raid is over. You watch {GameManager.Instance.GetName(watched.Entity)}");
    }

    static bool IsStanding(PlayerView? view) => view.Alive() && Q.FP.Exists(view.Entity) && Q.FP.CanAct(view.Entity);
}
