using Draskel.Online;

namespace Draskel.Client;

// What the relay says of the player's raid. His friends and his squad should know where he is.
public sealed partial class SocialManager : IRoomListener
{
    void IRoomListener.OnConnected() => UIManager.Instance?.HideReconnecting();

    void IRoomListener.OnConnectedToMaster(string region)
    {
        MainThread.Forget(TrySetStatus(PlayerStatusCode.InRaid), "Telling friends of a raid");
        Matchmaking.SetReadyStatus(false);
    }

    void IRoomListener.OnDisconnected(DisconnectCause cause)
    {
        Matchmaking.EndMatch();
        MainThread.Forget(TrySetStatus(PlayerStatusCode.Online), "Telling friends of a raid's end");
    }
}
