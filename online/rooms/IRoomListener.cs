namespace Draskel.Online;

/// Why a connection ended. Players read these names. Called off: their raid can't go on, through nobody's doing. Begun without: they never had a
/// character there. Leader gone: he has given the raid up before his guest met him there.
public enum DisconnectCause { ClientRequest, ConnectFailed, Timeout, ServerClosed, Kicked, CalledOff, BegunWithout, LeaderGone }

/// Hears from a `RoomClient`, always inside its `Service`.
public interface IRoomListener
{
    void OnConnected() { }

    /// Rooms can be joined now.
    void OnConnectedToMaster(string region) { }

    /// Only for whoever is the room's first member.
    void OnCreatedRoom() { }

    void OnJoinedRoom() { }

    void OnJoinRoomFailed(string? message) { }

    void OnLeftRoom() { }

    void OnDisconnected(DisconnectCause cause) { }
}
