using System.Text.Json.Serialization;

namespace Draskel.Online;

/// Proves to the relays who the player is. A secret: never log or show it.
public sealed record Session(string Token, string UserId)
{
    public override string ToString() => $"Session of {UserId}";
}

public sealed record Account(User User)
{
    [JsonIgnore] public string Id => User.Id;
    [JsonIgnore] public string DisplayName => User.DisplayName;
}

/// Somebody is seen to be online only by himself, his friends and his squad.
public sealed record User(string Id, string Username, string DisplayName, bool Online);

/// `State` is 0 for friends, 1 for a request sent and 2 for one received.
public sealed record FriendEntry(User User, int State);

public sealed record Rank(string Owner, string Score);

/// -2: the sender asks for friendship. -3: he has accepted. 11: he invites the player; the content is JSON.
public sealed record Notification(int Code, string SenderId, string Content);
