using Draskel.Online;
using QZAttribution.Attribution;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// <summary>The player's friends, friend requests from and to him, and players whom he has met.</summary>
public sealed class FriendList(SocialPlayer me)
{
    private const int MostMet = 20;

    private readonly Dictionary<string, PlayerStatusCode> _statuses = [];

    /// <summary>The ids of friends whose status the server reports.</summary>
    private readonly HashSet<string> _followed = [];

    /// <summary>The ids of players whom the player has asked for friendship, and who haven't answered yet.</summary>
    private HashSet<string> _asked = [];

    public IReadOnlyList<FriendEntry> Friends { get; private set; } = [];
    public IReadOnlyList<FriendEntry> OnlineFriends => [.. Friends.Where(static friend => friend.User.Online)];
    public IReadOnlyList<FriendEntry> PendingFriendRequests { get; private set; } = [];

    /// <summary>Squad members and mates in raids who weren't friends when the player met them, each once. Kept for the next start.</summary>
    public IReadOnlyList<User> RecentPlayers { get; private set; } = [];

    /// <summary>The saved ids of <c>RecentPlayers</c>. They are known even if the server can't say who these players are.</summary>
    private string[] Met
    {
        get => me.Game.MetAt(me.Client.Server);
        set => me.Game.KeepMet(me.Client.Server, value);
    }

    /// <summary>The status of a friend who is online.</summary>
    public PlayerStatusCode StatusOf(string userId) => _statuses.GetValueOrDefault(userId, PlayerStatusCode.Online);

    public bool IsFriend(string userId) => Find(userId) != null;

    /// <summary>This user has asked the player for friendship, and waits for an answer.</summary>
    public bool IsAskedBy(string userId) => PendingFriendRequests.Any(request => request.User.Id == userId);

    /// <summary>The player has asked this user for friendship, and waits for an answer or has just got it.</summary>
    public bool HasAsked(string userId) => _asked.Contains(userId);

    /// <summary>Records a mate from a raid, who may not have been in the player's squad.</summary>
    internal async Task Meet(string userId)
    {
        try
        {
            foreach (var user in await me.GetUsers(userId)) Meet(user);
        }
        catch (BackendUnreachableException) { }    // the mate is only missing from `RecentPlayers`
    }

    internal void Meet(User user)
    {
        if (IsFriend(user.Id) || RecentPlayers.Any(met => met.Id == user.Id)) return;
        RecentPlayers = [.. RecentPlayers.TakeLast(MostMet - 1), user];
        Met = [.. Met.Where(id => id != user.Id).TakeLast(MostMet - 1), user.Id];
    }

    public void ForgetMet(string userId)
    {
        RecentPlayers = [.. RecentPlayers.Where(met => met.Id != userId)];
        Met = [.. Met.Where(id => id != userId)];
    }

    /// <summary>Reads the current names of the players whom this player has met.</summary>
    internal async Task ReadMet()
    {
        var ids = Met;
        if (ids.Length == 0) return;
        await me.Try("reading whom he has met", async () =>
        {
            var users = await me.GetUsers(ids);
            RecentPlayers = [.. users.Where(user => !IsFriend(user.Id)).UnionBy(RecentPlayers, static user => user.Id)];
        });
    }

    /// <summary>Null: the server has refused.</summary>
    public async Task<IReadOnlyList<FriendEntry>?> GetFriendList()
    {
        var isRead = await me.Try("getting friend list", async () =>
        {
            // The list is read again after new friends were followed, since changes between the two calls aren't reported. The number of rounds is limited,
            // since a dishonest server could name new friends each time.
            var rounds = 0;
            do Friends = await me.Client.ListFriends(0, SocialManager.MaxFriends);
            while (await FollowNew() && ++rounds < SocialManager.MaxFriends);
            Tracking.SetUserProperty("SOCIAL_Friends_Total", Friends.Count);
        });
        return isRead ? Friends : null;
    }

    /// <summary>Follows friends who aren't followed yet. False: there are none.</summary>
    private async Task<bool> FollowNew()
    {
        _followed.IntersectWith(Friends.Select(static friend => friend.User.Id));
        string[] fresh = [.. Friends.Select(static friend => friend.User.Id).Except(_followed)];
        if (fresh.Length == 0) return false;
        Log.Info($"Following new friends: {fresh.Length}");
        foreach (var (userId, _, text) in await me.Socket.Follow(fresh)) Note(userId, text);
        _followed.UnionWith(fresh);
        return true;
    }

    /// <summary>Reads everything again after a lost connection: the server keeps no news for players who aren't connected.</summary>
    internal async Task CatchUp()
    {
        _followed.Clear();
        await Task.WhenAll(GetFriendList(), UpdateRequests(), UpdateAsked());
        me.Notices.OnFriendshipsChanged.Raise();
    }

    /// <summary>Null: the server has refused.</summary>
    public async Task<IReadOnlyList<FriendEntry>?> GetFriendRequests()
    {
        IReadOnlyList<FriendEntry>? requests = null;
        await me.Try("getting friend requests", async () => requests = await me.Client.ListFriends(2, FriendLimits.MostRequests));
        return requests;
    }

    public async Task UpdateRequests() => PendingFriendRequests = await GetFriendRequests() ?? PendingFriendRequests;

    internal Task UpdateAsked() => me.Try("getting own friend requests", async () =>
        _asked = [.. (await me.Client.ListFriends(1, FriendLimits.MostRequests)).Select(static request => request.User.Id)]);

    internal void ForgetAsked(string userId) => _asked.Remove(userId);

    /// <summary>Asks another player for friendship. <c>who</c>: his name, or the link that he has sent.</summary>
    public async Task<bool> TryAddFriend(string who)
    {
        try
        {
            if (Invitations.InviterIn(AttributionService.Read(who)) is { } inviter) await me.Invitations.Follow(inviter);
            else
            {
                var name = who.Trim().ToUpperInvariant();
                await me.Client.AddFriends([], [name]);

                // If the other player had already asked this one for friendship, both are friends now.
                var asker = PendingFriendRequests.FirstOrDefault(request => request.User.Username == name);
                if (asker != null) await Welcome(asker.User.Id);
            }
        }
        catch (BackendException error)
        {
            // Two computers side by side have a server each, unless their players choose one.
            var remedy = error.StatusCode == 404 ? " Check the name, and that both games use the same --server." : "";
            UIManager.Notify(null, "Error adding friend", error.Message + remedy, null);
            SocialPlayer.Report("adding friend", error);
            return false;
        }
        catch (BackendUnreachableException error)
        {
            UIManager.Toast(error.Message);
            return false;
        }
        MainThread.Forget(UpdateAsked(), "Reading the player's own friend requests");
        Tracking.TrackEvent("Player_invit_friend");
        return true;
    }

    public Task<bool> AcceptFriendRequest(string friendUserId) => me.TryForPlayer("accepting friend request", async () =>
    {
        await me.Client.AddFriends([friendUserId], []);
        await Welcome(friendUserId);
        Tracking.TrackEvent("Add_Friend", new() { ["from"] = "in_game_invite", ["friend_id"] = friendUserId });
    });

    public Task<bool> RejectFriendRequest(FriendEntry friend) => me.TryForPlayer("rejecting friend request", async () =>
    {
        await me.Client.DeleteFriends(friend.User.Id);
        await UpdateRequests();
    });

    public Task<bool> RemoveFriend(FriendEntry friend) => me.TryForPlayer("removing friend", async () =>
    {
        await me.Client.DeleteFriends(friend.User.Id);
        Friends = [.. Friends.Where(other => other.User.Id != friend.User.Id)];
        // The end of a friendship changes the player's invitation link, so it is read again.
        await me.ReadAccount();
    });

    /// <summary>Called when another player's request has led to a friendship. Removes the request, and reads the list of friends again, with the new friend in
    /// it.</summary>
    internal async Task Welcome(string friendUserId)
    {
        PendingFriendRequests = [.. PendingFriendRequests.Where(request => request.User.Id != friendUserId)];
        await GetFriendList();
        me.Notices.OnFriendRequestAccepted.Raise(friendUserId);
    }

    /// <summary>Handles a followed user who comes online, changes his status or name, or goes offline. A friend who has ended the friendship seems to go offline, too.</summary>
    internal async Task Follow(PresenceChange change)
    {
        foreach (var (userId, _, text) in change.Joins ?? [])
        {
            var status = SocialManager.GetStatusCode(text);
            Note(userId, text);
            if (Find(userId) is { } friend)
            {
                await GetFriendList();
                if (string.IsNullOrEmpty(text)) me.Notices.OnFriendOnline.Raise(friend);
            }
            if (IsFriend(userId) || me.Squad.GetSquadMember(userId) != null) me.Notices.OnUserStatusChanged.Raise(userId, status);
            me.Squad.SetStatus(userId, status);
            await me.Squad.ReadName(userId);
        }

        foreach (var presence in change.Leaves ?? [])
        {
            if (Find(presence.UserId) is not { } friend) continue;
            await GetFriendList();
            me.Notices.OnFriendOffline.Raise(friend);
            MainThread.Forget(me.Invitations.ForgetIfGone(presence.UserId), "Dropping the invitation of a friend who has gone");
            if (!IsFriend(presence.UserId)) me.Notices.OnFriendshipsChanged.Raise();
        }
    }

    /// <summary>Records a user's status. Null or empty: he has just come online.</summary>
    private void Note(string userId, string? status)
    {
        if (string.IsNullOrEmpty(status)) _statuses.Remove(userId);
        else _statuses[userId] = SocialManager.GetStatusCode(status);
    }

    private FriendEntry? Find(string userId) => Friends.FirstOrDefault(friend => friend.User.Id == userId);
}
