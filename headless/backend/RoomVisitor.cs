using Draskel.Generation;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>A client that tries to enter a relay's room.</summary>
internal sealed class RoomVisitor : IRoomListener
{
    private static readonly ulong Rules = SharedRaid.ReadRules().Hash;

    /// <summary>How long a visitor waits for the relay's answer. The time is long because a busy machine answers late.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);

    private readonly RoomClient _client = new(hasThread: false) { Rules = Rules };
    private readonly string _room;
    private bool? _isInside;

    private RoomVisitor(string room) => _room = room;

    /// <summary>Whether the relay lets the player in.</summary>
    public static async Task<bool> Enter(int relayPort, string userId, Guid game, string secret, string room)
    {
        var visitor = Connect(relayPort, userId, game, secret, room);
        var end = DateTime.UtcNow + Patience;
        while (visitor._isInside == null && DateTime.UtcNow < end)
        {
            visitor._client.Service();
            await Task.Delay(5);
        }

        visitor._client.Disconnect();
        return visitor._isInside ?? throw new TimeoutException("The relay doesn't answer.");
    }

    /// <summary>Lets several players enter rooms, and returns how many are inside once <c>time</c> has passed and all of them have an answer.</summary>
    public static async Task<int> EnterAll(int relayPort, IEnumerable<(TrialPlayer Who, string Room)> places, TimeSpan time)
    {
        var secrets = new Dictionary<TrialPlayer, string>();
        foreach (var (who, _) in places) secrets[who] = secrets.GetValueOrDefault(who) ?? await who.AskForSecret();
        var visitors = places.Select(place => Connect(relayPort, place.Who.Id, place.Who.Game, secrets[place.Who], place.Room)).ToArray();
        var end = DateTime.UtcNow + time;
        while (DateTime.UtcNow < end || (IsAnybodyWaiting() && DateTime.UtcNow < end + Patience))
        {
            Array.ForEach(visitors, visitor => visitor._client.Service());
            await Task.Delay(5);
        }

        var inside = visitors.Count(visitor => visitor._isInside == true);
        Array.ForEach(visitors, visitor => visitor._client.Disconnect());
        return inside;

        bool IsAnybodyWaiting() => Array.Exists(visitors, visitor => visitor._isInside == null);
    }

    private static RoomVisitor Connect(int relayPort, string userId, Guid game, string secret, string room)
    {
        var visitor = new RoomVisitor(room);
        visitor._client.Key = game;
        visitor._client.Secret = secret;
        visitor._client.AddListener(visitor);
        visitor._client.Connect(new RelaySettings { Port = relayPort }, userId);
        return visitor;
    }

    /// <summary>Asks for a room with a single place.</summary>
    void IRoomListener.OnConnectedToMaster(string region) => _client.JoinOrCreate(new RoomOptions(_room, 1));
    void IRoomListener.OnJoinedRoom() => _isInside = true;
    void IRoomListener.OnJoinRoomFailed(string? message) => _isInside = false;
    void IRoomListener.OnDisconnected(DisconnectCause cause) => _isInside = false;
}
