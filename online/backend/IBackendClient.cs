namespace Draskel.Online;

/// <summary>A player's connection to the backend: his account, his friends and his rating. His squad, and all events, come through <c>Socket</c>.
/// <para>Answers and events arrive in the caller's frame, in the order in which the server made them. If the server refuses a request, the call throws a
/// <c>BackendException</c>, whose message is written for players. If no answer comes for another reason, it throws a
/// <c>BackendUnreachableException</c>.</para></summary>
public interface IBackendClient : IDisposable
{
    IBackendSocket Socket { get; }

    /// <summary>The current session. It is a new one each time a lost connection is back. Null before the login.</summary>
    Session? Session { get; }

    /// <summary>Identifies the server, by its own key or its name: see <c>ServerProof</c>. Empty before the login, and for an older server on this machine,
    /// which can't prove which one it is.</summary>
    string Server { get; }

    /// <summary>Connects, and logs the player in. <c>secret</c>: proves who he is, and no server ever sees it.
    /// Another client of this process with the same secret is dropped, as by <c>Dispose</c>.
    /// <c>isAutomatic</c>: the game logs in by itself, and is refused if the player is already connected with another game.</summary>
    Task<Session> Login(string secret, bool isAutomatic = false);

    Task<Account> ReadAccount();

    Task ChangeNames(string username, string displayName);

    /// <summary>Returns the users in the order of <c>ids</c>. Unknown ids are left out.</summary>
    Task<IReadOnlyList<User>> ReadUsers(params IReadOnlyList<string> ids);

    /// <summary>Lists friends or requests, the oldest first, beginning after the user <c>cursor</c>. <c>state</c>: see <c>FriendEntry</c>.</summary>
    Task<IReadOnlyList<FriendEntry>> ListFriends(int state, int limit, string? cursor = null);

    /// <summary><c>usernames</c>: asks these players for friendship. <c>ids</c>: accepts the requests that these players have sent.</summary>
    Task AddFriends(IReadOnlyList<string> ids, IReadOnlyList<string> usernames);

    /// <summary>Ends friendships, and takes back or rejects requests.</summary>
    Task DeleteFriends(params IReadOnlyList<string> ids);

    /// <summary>Returns the rank of <c>owner</c> on this leaderboard. Empty: he has none.</summary>
    Task<IReadOnlyList<Rank>> ReadRank(string board, string owner);

    Task<string> Call(Procedure procedure, string json);

    /// <summary>One relay of each region, to measure how far away they are.</summary>
    Task<IReadOnlyList<Region>> ListRegions();

    /// <summary>Finds the relay for a room, and the secret with which the game that has this <c>key</c> can enter the relay. Call this before each raid, since
    /// its players only meet on that relay. A squad's leader also says which mode is played in his room, and whether he wants no opponents.</summary>
    Task<RelayAccess> FindRelay(string room, string region, Guid key, string mode = "", bool isAlone = false);

    /// <summary>Ends the session and the connection.</summary>
    Task Logout();
}
