namespace Draskel.Online;

/// A player's connection to the backend: his account, his friends and his rating. His squad, and all that happens by itself, comes through `Socket`.
///
/// Answers and events arrive in the caller's frame, in the order in which the server made them. A refusal is a `BackendException`, whose message is written for
/// players; whatever else keeps an answer from coming is a `BackendUnreachableException`.
public interface IBackendClient : IDisposable
{
    IBackendSocket Socket { get; }

    /// The current session. It is a new one each time a lost connection is back. Null before the login.
    Session? Session { get; }

    /// The server's own key or name, as it has proven: see `ServerProof`. Empty before the
    /// login, and for an older server at this machine, which can't prove any.
    string Server { get; }

    /// Connects, and logs the player in. `secret`: proves who he is, and no server ever sees it.
    /// Another client of this process with the same secret is dropped, as by `Dispose`.
    /// `isAutomatic`: the game logs in by itself, and is refused while the player is connected from another one.
    Task<Session> Login(string secret, bool isAutomatic = false);

    Task<Account> ReadAccount();

    Task ChangeNames(string username, string displayName);

    /// In the order asked. Unknown ids are left out.
    Task<IReadOnlyList<User>> ReadUsers(params IReadOnlyList<string> ids);

    /// The oldest first, and only those after the user `cursor`. For the states see `FriendEntry`.
    Task<IReadOnlyList<FriendEntry>> ListFriends(int state, int limit, string? cursor = null);

    /// By username: asks for friendship. By id: accepts the other player's request.
    Task AddFriends(IReadOnlyList<string> ids, IReadOnlyList<string> usernames);

    /// Ends friendships, and takes back or rejects requests.
    Task DeleteFriends(params IReadOnlyList<string> ids);

    /// The owner's own record. Empty: he has none.
    Task<IReadOnlyList<Rank>> ReadRank(string board, string owner);

    Task<string> Call(Procedure procedure, string json);

    /// One relay of each region, to measure how far away they are.
    Task<IReadOnlyList<Region>> ListRegions();

    /// Finds the relay for a room, and the secret that opens it to a game with this key. To be called before each raid, since its players only meet on that
    /// relay. A squad's leader also says what is played in his room, and whether he wants no opponents.
    Task<RelayAccess> FindRelay(string room, string region, Guid key, string mode = "", bool isAlone = false);

    /// Ends the session and the connection.
    Task Logout();
}
