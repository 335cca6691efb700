namespace Draskel.Online;

/// <summary>Why a connection ended. The relay sends it as a number. <c>CalledOff</c>: the raid can't go on, which is nobody's fault. <c>BegunWithout</c>: the
/// raid has begun without the player, who never had a character there. <c>LeaderGone</c>: the squad's leader has given the raid up before this guest met him
/// there.</summary>
public enum DisconnectCause { ClientRequest, ConnectFailed, Timeout, ServerClosed, Kicked, CalledOff, BegunWithout, LeaderGone }

/// <summary>Notified by a <c>RoomClient</c>, always inside its <c>Service</c>.</summary>
public interface IRoomListener
{
    void OnConnected() { }

    /// <summary>Rooms can be joined now.</summary>
    void OnConnectedToMaster(string region) { }

    /// <summary>Raised before <c>OnJoinedRoom</c> if the room is new, so only for its first member.</summary>
    void OnCreatedRoom() { }

    void OnJoinedRoom() { }

    void OnJoinRoomFailed(string? message) { }

    void OnLeftRoom() { }

    void OnDisconnected(DisconnectCause cause) { }
}
