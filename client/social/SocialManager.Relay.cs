using Draskel.Online;

namespace Draskel.Client;

// Tells the player's friends and squad where he is, whenever his connection to a raid begins or ends.
public sealed partial class SocialManager : IRoomListener
{
    void IRoomListener.OnConnected() => UIManager.Instance?.HideReconnecting();

    void IRoomListener.OnConnectedToMaster(string region)
    {
        MainThread.Forget(TrySetStatus(PlayerStatusCode.InRaid), "Telling friends of a raid");
        Matchmaking.SetReadyStatus(false);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause) => LeaveRaid();

    /// <summary>The player has no connection to a raid any more, though he may still see its last pages. He isn't ready for the next one.</summary>
    public void LeaveRaid()
    {
        Matchmaking.EndMatch();
        Tell(PlayerStatusCode.Online);
    }
}
