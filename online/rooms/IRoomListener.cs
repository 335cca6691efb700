namespace Draskel.Online;

/// Why a connection ended. Players read these names. `CalledOff`: the raid can't go on, which is nobody's fault. `BegunWithout`: the raid has begun without the
/// player, who never had a character there. `LeaderGone`: the squad's leader has given the raid up before this guest met him there.
public enum DisconnectCause { ClientRequest, ConnectFailed, Timeout, ServerClosed, Kicked, CalledOff, BegunWithout, LeaderGone }

/// Notified by a `RoomClient`, always inside its `Service`.
public interface IRoomListener
{
    void OnConnected() { }

    /// Rooms can be joined now.
    void OnConnectedToMaster(string region) { }

    /// Only for the room's first member.
    void OnCreatedRoom() { }

    void OnJoinedRoom() { }

    void OnJoinRoomFailed(string? message) { }

    void OnLeftRoom() { }

    void OnDisconnected(DisconnectCause cause) { }
}
