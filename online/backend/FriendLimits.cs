namespace Draskel.Online;

/// <summary>How long a player's lists of friends and of friend requests can get. The server refuses more, and the game asks for lists of this length.</summary>
public static class FriendLimits
{
    public const int MostFriends = 30, MostRequests = 40;
}
