namespace Draskel.Online;

/// Why a connection ended. Players read these names.
public enum DisconnectCause { ClientRequest, ConnectFailed, Timeout, ServerClosed, Kicked, CalledOff }

/// Hears from a `RoomClient`, always inside its `Service`.
public interface IRoomListener
{
    void OnConnected() { }

    /// Rooms can be joined now.
    void OnConnectedToMaster(string region) { }

    void OnRegionListReceived(RegionList regions) { }

    /// Only for whoever is the room's first member.
    void OnCreatedRoom() { }

    void OnJoinedRoom() { }

    void OnJoinRoomFailed(string? message) { }

    void OnLeftRoom() { }

    void OnDisconnected(DisconnectCause cause) { }

    // Relays with accounts, friends and open rooms would raise these. This one doesn't.

    void OnCustomAuthenticationResponse(string response) { }

    void OnCustomAuthenticationFailed(string? message) { }

    void OnFriendListUpdated(IReadOnlyList<string> friends) { }

    void OnCreateRoomFailed(string? message) { }

    void OnJoinRandomFailed(string? message) { }
}
