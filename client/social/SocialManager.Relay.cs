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

    /// <summary>Ends the player's match, and shows him as online to his friends and squad. Called when he has no connection to a raid any more, though he may
    /// still see its last pages.</summary>
    public void LeaveRaid()
    {
        Matchmaking.EndMatch();
        Tell(PlayerStatusCode.Online);
    }
}
