namespace Draskel.Client;

/// How a raid ended for the player at this machine.
public enum RaidEnd
{
    /// The helicopter has left with him.
    Won,
    Fallen,

    /// He went while it was running.
    Left,

    /// Through nobody's doing: his kit comes back, and nothing else counts.
    CalledOff,
}

/// Says that the raid is over for this player, once for each raid.
public sealed class RaidEndManager : Manager<RaidEndManager>
{
    public static Notice<RaidEnd> OnOver { get; } = new();

    /// The raid can't go on, through nobody's doing. The player reads `why` at home.
    public void CallOff(string why)
    {
        PlayerDataManager.Instance!.Belongings.TakeBack();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        DialogScreen.Show(DialogScreen.DialogType.Error, "Your raid is over", $"{why} What you had brought along is back in your stash.", static () => { }, null);
    }
}
