using Draskel.Online;

namespace Draskel.Client;

// Friends, invitations and rating of the player at this machine.
public sealed partial class SocialManager
{
    public const int MAX_FRIENDS = 30;

    public IReadOnlyList<FriendEntry> Friends => player.Friends.Friends;
    public IReadOnlyList<FriendEntry> OnlineFriends => player.Friends.OnlineFriends;
    public IReadOnlyList<FriendEntry> PendingFriendRequests => player.Friends.PendingFriendRequests;
    public IReadOnlyList<User> RecentPlayers => player.Friends.RecentPlayers;
    public void ForgetMet(string userID) => player.Friends.ForgetMet(userID);

    public bool IsAskedBy(string userID) => player.Friends.IsAskedBy(userID);

    /// A new friend whom he hasn't asked has come by a link.
    public bool HasAsked(string userID) => player.Friends.HasAsked(userID);

    public PlayerStatusCode StatusOf(string friendID) => player.Friends.StatusOf(friendID);

    public int Elo => player.Rating.Elo;

    public Task<IReadOnlyList<FriendEntry>?> GetFriendList() => player.Friends.GetFriendList();
    public Task<IReadOnlyList<FriendEntry>?> GetFriendRequests() => player.Friends.GetFriendRequests();
    public Task UpdateFriendRequests() => player.Friends.UpdateRequests();
    public Task<bool> TryAddFriend(string username) => player.Friends.TryAddFriend(username);
    public Task<bool> AcceptFriendRequest(string friendUserID) => player.Friends.AcceptFriendRequest(friendUserID);
    public Task<bool> RejectFriendRequest(FriendEntry friend) => player.Friends.RejectFriendRequest(friend);
    public Task<bool> RemoveFriend(FriendEntry friend) => player.Friends.RemoveFriend(friend);

    public Task<bool> Invite(string friendID) => player.Invitations.Invite(friendID);
    public Task<bool> InviteToPlay(string friendID) => player.Invitations.InviteToPlay(friendID);
    public Task<bool> InviteToSquad(string friendID) => player.Invitations.InviteToSquad(friendID);
    public void ShareInviteLink() => player.Invitations.ShareInviteLink();

    public EloTier? CurrentEloTier => player.Rating.CurrentEloTier;
    public EloTier? NextEloTier => player.Rating.NextEloTier;
    public Task CreateLeaderboard() => player.Rating.CreateLeaderboard();
    public Task<bool> AddScoreToLeaderboard(long score, string leaderboardID) => player.Rating.AddScoreToLeaderboard(score, leaderboardID);
    public Task UpdateELO() => player.Rating.UpdateELO();
    public Task<bool> AddOrRemoveELO(long score, string raid = "") => player.Rating.AddOrRemoveELO(score, raid);
}
