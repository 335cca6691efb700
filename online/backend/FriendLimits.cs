namespace Draskel.Online;

/// <summary>How long a player's lists of friends and of friend requests can get. The server refuses more, and the game asks for lists of this length.</summary>
public static class FriendLimits
{
    public const int MostFriends = 30, MostRequests = 40;

    /// <summary>A player with this many friends gets no more of them through his invitation link, which then only makes friend requests. Otherwise, a crowd
    /// with his link could fill his list.</summary>
    public const int MostByLink = MostFriends / 2;
}
