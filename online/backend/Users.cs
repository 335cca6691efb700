using System.Text.Json.Serialization;

namespace Draskel.Online;

/// <summary>A player's login. <c>Token</c>: the client shows it to the server to get the player's events. It is secret: never log or show it. <c>Since</c>:
/// higher with each new login, and the same when the game restores a lost connection.</summary>
public sealed record Session(string Token, string UserId, long Since = 0)
{
    public override string ToString() => $"Session of {UserId}";
}

/// <summary>The player's own account. <c>InviteCode</c>: another player who sends this code usually becomes his friend at once, without a request that has to
/// be accepted. The code is in the links that the player sends, and changes when he ends a friendship.</summary>
public sealed record Account(User User, string InviteCode = "")
{
    [JsonIgnore] public string Id => User.Id;
    [JsonIgnore] public string DisplayName => User.DisplayName;
}

/// <summary><c>Online</c>: only shown to the player himself, his friends and his squad.</summary>
public sealed record User(string Id, string Username, string DisplayName, bool Online);

/// <summary><c>State</c> is 0 for friends, 1 for a request sent and 2 for one received.</summary>
public sealed record FriendEntry(User User, int State);

public sealed record Rank(string Owner, string Score);

/// <summary>The kinds of notifications. They are sent as numbers, so the numbers must not change.</summary>
public enum NotificationCode
{
    /// <summary>The sender asks for friendship.</summary>
    FriendRequest = -2,

    RequestAccepted = -3,

    /// <summary>The player's lists of friends and requests have changed, which is no news worth a banner.</summary>
    FriendshipsChanged = -4,

    /// <summary>An invitation to the sender's squad. The content is JSON.</summary>
    PlayInvitation = 11,
}

public sealed record Notification(NotificationCode Code, string SenderId, string Content);
