namespace Draskel.Client;

// Lets a player who returns to a raid after his death watch the other players: he has only one life in it.
public sealed partial class CameraManager
{
    private const float SecondsBetweenLooks = 1;

    private PlayerView? _watched;

    /// <summary>Follows another player until he falls or leaves, and then the next one.</summary>
    private void Watch()
    {
        if (!Q.IsPlaying) return;
        Invoke(Watch, SecondsBetweenLooks);

        // While a client catches up with the raid, the player's old character is there for a moment: it isn't time to watch others yet.
        if (GameManager.Instance!.LocalView.Alive() || IsStanding(_watched)) return;
        _watched = Array.Find(Scenes.FindAll<PlayerView>(), IsStanding);
        if (_watched == null) return;
        KeepInPicture(_watched);

        // A player who returns too late is soon brought home, and notified there.
        if (RaidEndManager.Instance is not { HasReturned: true })
            UIManager.Toast($"Your raid is over. You watch {GameManager.Instance.GetName(_watched.Entity)}");
    }

    private static bool IsStanding(PlayerView? view) => view.Alive() && Q.FP.Exists(view.Entity) && Q.FP.CanAct(view.Entity);
}
