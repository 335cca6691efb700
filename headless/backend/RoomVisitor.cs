using Draskel.Online;

namespace Draskel.Headless.Backend;

/// Somebody at a relay's door.
internal sealed class RoomVisitor : IRoomListener
{
    private readonly RoomClient _client = new(hasThread: false);
    private readonly string _room;
    private bool? _isInside;

    private RoomVisitor(string room) => _room = room;

    /// Whether the relay lets him in.
    public static Task<bool> Enter(int relayPort, string userId, string token, string room) => Stay(relayPort, userId, token, room, DateTime.MinValue);

    /// Whether he is still in there by then.
    public static async Task<bool> Stay(int relayPort, string userId, string token, string room, DateTime until)
    {
        var visitor = new RoomVisitor(room);
        visitor._client.Token = token;
        visitor._client.AddListener(visitor);
        visitor._client.Connect(new RelaySettings { Port = relayPort }, userId);
        for (var end = DateTime.UtcNow.AddSeconds(20); visitor._isInside == null && DateTime.UtcNow < end; await Task.Delay(5)) visitor._client.Service();
        for (; DateTime.UtcNow < until; await Task.Delay(5)) visitor._client.Service();
        visitor._client.Disconnect();
        return visitor._isInside ?? throw new TimeoutException("The relay doesn't answer.");
    }

    void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(new RoomOptions(_room, 9));
    void IRoomListener.OnJoinedRoom() => _isInside = true;
    void IRoomListener.OnJoinRoomFailed(string? message) => _isInside = false;
    void IRoomListener.OnDisconnected(DisconnectCause cause) => _isInside = false;
}
