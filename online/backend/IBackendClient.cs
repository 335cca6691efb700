namespace Draskel.Online;

/// A player's line to the backend: who he is, his friends and his rating. His squad, and all that happens by itself, comes through `Socket`.
///
/// Answers and events arrive in the caller's frame, in the order in which the server made them. A refusal is a `BackendException`, whose message
/// is written for players; whatever else keeps an answer from coming is a `BackendUnreachableException`.
public interface IBackendClient : IDisposable
{
    IBackendSocket Socket { get; }

    /// The one that counts now: a line that was taken up again has a new one. None before the login.
    Session? Session { get; }

    /// Which server it is, as it has proven. Empty before the login, and for an older one at this machine, which can't say.
    string Server { get; }

    /// Opens the line. Whoever has the secret is this player; no server ever sees it.
    /// Another client of this process with the same one is dropped, as by `Dispose`.
    /// `isLeftOn`: nobody asked this game to log in. It is refused while the player is connected from another one, and gives way when a game comes back
    /// that had only lost its connection.
    Task<Session> Login(string secret, bool isLeftOn = false);

    Task<Account> ReadAccount();

    Task ChangeNames(string username, string displayName);

    /// In the order asked. Unknown ids are left out.
    Task<IReadOnlyList<User>> ReadUsers(params IReadOnlyList<string> ids);

    /// The oldest first, and only those after the user `cursor`. For the states see `FriendEntry`.
    Task<IReadOnlyList<FriendEntry>> ListFriends(int state, int limit, string? cursor = null);

    /// By username: asks for friendship. By id: accepts what the other has asked.
    Task AddFriends(IReadOnlyList<string> ids, IReadOnlyList<string> usernames);

    /// Ends friendships, and takes back or rejects requests.
    Task DeleteFriends(params IReadOnlyList<string> ids);

    /// The owner's own record, or nothing.
    Task<IReadOnlyList<Rank>> ReadRank(string board, string owner);

    Task<string> Call(Procedure procedure, string json);

    /// One relay of each region, to measure how far away they are.
    Task<IReadOnlyList<Region>> ListRegions();

    /// The way into a room, for a game with this key. Asked before each raid, for only there do its players meet. Who leads his squad there says what
    /// it plays, and whether it wants no opponents.
    Task<RelayAccess> FindRelay(string room, string region, Guid key, string mode = "", bool isAlone = false);

    /// Ends the session and the line.
    Task Logout();
}
