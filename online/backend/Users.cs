using System.Text.Json.Serialization;

namespace Draskel.Online;

/// Proves to the relays who the player is. A secret: never log or show it.
/// `Since`: higher for each time that he has logged in himself, and the same when his game takes up a lost line.
public sealed record Session(string Token, string UserId, long Since = 0)
{
    public override string ToString() => $"Session of {UserId}";
}

/// Whoever shows the code may become his friend unasked: it stands in the links that he sends, and is another one after he has
/// parted from a friend.
public sealed record Account(User User, string InviteCode = "")
{
    [JsonIgnore] public string Id => User.Id;
    [JsonIgnore] public string DisplayName => User.DisplayName;
}

/// Somebody is seen to be online only by himself, his friends and his squad.
public sealed record User(string Id, string Username, string DisplayName, bool Online);

/// `State` is 0 for friends, 1 for a request sent and 2 for one received.
public sealed record FriendEntry(User User, int State);

public sealed record Rank(string Owner, string Score);

/// The numbers travel.
public enum NotificationCode
{
    /// The sender asks for friendship.
    FriendRequest = -2,

    RequestAccepted = -3,

    /// The player's lists are others now, which is no news worth a banner.
    FriendshipsChanged = -4,

    /// To his squad. The content is JSON.
    PlayInvitation = 11,
}

public sealed record Notification(NotificationCode Code, string SenderId, string Content);
