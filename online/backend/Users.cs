using System.Text.Json.Serialization;

namespace Draskel.Online;

/// Proves to the relays who the player is. A secret: never log or show it.
/// `Since`: higher each time the player logs in himself, and the same when his game restores a lost connection.
public sealed record Session(string Token, string UserId, long Since = 0)
{
    public override string ToString() => $"Session of {UserId}";
}

/// `InviteCode`: a player who shows it becomes this one's friend without being asked. It
/// stands in the links that this player sends, and changes when he parts from a friend.
public sealed record Account(User User, string InviteCode = "")
{
    [JsonIgnore] public string Id => User.Id;
    [JsonIgnore] public string DisplayName => User.DisplayName;
}

/// `Online`: only shown to the player himself, his friends and his squad.
public sealed record User(string Id, string Username, string DisplayName, bool Online);

/// `State` is 0 for friends, 1 for a request sent and 2 for one received.
public sealed record FriendEntry(User User, int State);

public sealed record Rank(string Owner, string Score);

/// Sent as numbers, so they must not change.
public enum NotificationCode
{
    /// The sender asks for friendship.
    FriendRequest = -2,

    RequestAccepted = -3,

    /// The player's lists of friends and requests have changed, which is no news worth a banner.
    FriendshipsChanged = -4,

    /// An invitation to the sender's squad. The content is JSON.
    PlayInvitation = 11,
}

public sealed record Notification(NotificationCode Code, string SenderId, string Content);
