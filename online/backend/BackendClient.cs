using System.Collections.Concurrent;

namespace Draskel.Online;

/// <summary>A client of a real server. Several can live in one process, each with a player of its own.</summary>
public sealed partial class BackendClient : IBackendClient
{
    /// <summary>All open clients, by server and secret. When the game reloads, its old client is still open. The new one silences it: otherwise, the old client
    /// would raise events for closed screens, or make the game reload once more.</summary>
    private static readonly ConcurrentDictionary<(Uri, string), BackendClient> Open = [];

    private readonly BackendSettings _settings;
    private readonly BackendSocket _socket;
    private readonly CancellationTokenSource _end = new();
    private string _secret = "";

    /// <summary>Which earlier session this login resumes, or 0 for a login that the game begins by itself (see <c>Login</c>). Null: the player logs in
    /// himself, and all other games in which he is logged in are disconnected.</summary>
    private long? _since;
    private Task<Session>? _login;

    public BackendClient(BackendSettings settings)
    {
        _settings = settings;
        _socket = new BackendSocket(this);
    }

    public IBackendSocket Socket => _socket;
    public Session? Session { get; private set; }
    public string Server { get; private set; } = "";
    public TimeSpan Timeout { get; set; } = TimeSpan.FromSeconds(10);

    /// <summary>A second call returns the first one's task, unless the server was too busy for that login.</summary>
    public Task<Session> Login(string secret, bool isAutomatic = false) => _login ??= BeginLogin(secret, isAutomatic);

    private Task<Session> BeginLogin(string secret, bool isAutomatic)
    {
        _secret = secret;
        if (!Open.TryRemove((_settings.Address, secret), out var old) || old == this) old = null;
        // A reloaded game continues the session of its old client. If that client had stopped connecting, or there is none, the player logs in again (null). 0:
        // an automatic login, which is refused while he is connected elsewhere.
        _since = isAutomatic ? 0 : old is { IsLost: false } ? old.Session?.Since : null;
        old?.FallSilent();
        Open[(_settings.Address, secret)] = this;
        var answer = new TaskCompletionSource<Session>();

        // Runs on another thread: connecting takes long, and the caller has a window to open.
        _ = Task.Run(Begin);
        return answer.Task;

        async Task Begin()
        {
            try
            {
                var connection = await Enter().ConfigureAwait(false);
                Post(() => answer.TrySetResult(Session!));
                if (!Use(connection)) await Reconnect().ConfigureAwait(false);
            }
            catch (Exception error)
            {
                Post(() =>
                {
                    // The server was only busy: the player may try again.
                    if (error is BackendException { StatusCode: 429 }) _login = null;
                    answer.TrySetException(error);
                });
            }
            finally
            {
                // The old client is closed only after the new one has logged in: so other players see the player online all the time.
                old?.Dispose();
            }
        }
    }

    public Task<Account> ReadAccount() => Ask(new ReadAccount());
    public Task ChangeNames(string username, string displayName) => Do(new ChangeNames(username, displayName));
    public async Task<IReadOnlyList<User>> ReadUsers(params IReadOnlyList<string> ids) =>
        ids.Count == 0 ? [] : await Ask(new ReadUsers([.. ids]));
    public async Task<IReadOnlyList<FriendEntry>> ListFriends(int state, int limit, string? cursor = null) =>
        await Ask(new ListFriends(state, limit, cursor));
    public Task AddFriends(IReadOnlyList<string> ids, IReadOnlyList<string> usernames) => Do(new AddFriends([.. ids], [.. usernames]));
    public Task DeleteFriends(params IReadOnlyList<string> ids) => Do(new DeleteFriends([.. ids]));
    public async Task<IReadOnlyList<Rank>> ReadRank(string board, string owner) => await Ask(new ReadRank(board, owner, Limit: 1));
    public Task<string> Call(Procedure procedure, string json) => Ask(new Call(procedure, json));
    public async Task<IReadOnlyList<Region>> ListRegions() => await Task.WhenAll((await Ask(new ListRegions())).Select(Reachable));

    public async Task<RelayAccess> FindRelay(string room, string region, Guid key, string mode = "", bool isAlone = false)
    {
        var access = await Ask(new FindRelay(room, region, key, mode, isAlone));
        return access with { Relay = await Reachable(access.Relay) };
    }

    public async Task Logout()
    {
        try
        {
            await End(new Logout());
        }
        finally
        {
            Dispose();
        }
    }

    public void Dispose()
    {
        FallSilent();
        lock (_gate) _connection?.Close();
    }

    private void FallSilent()
    {
        if (_end.IsCancellationRequested) return;
        _end.Cancel();
        Open.TryRemove(new((_settings.Address, _secret), this));
        FailAll(_ => true, new OperationCanceledException());
    }

    /// <summary>Gives a relay the address at which this game can reach it. A relay beside the server is best reached at the server's own address: in the same
    /// house, most routers don't lead back to it by its public name. But if the server's address is a proxy's, the relay can't be reached there. So it is
    /// pinged there first.</summary>
    private async Task<Region> Reachable(Region relay)
    {
        var server = _settings.Address.DnsSafeHost;
        if (relay.Address == "") return relay with { Address = server };
        if (!relay.IsBeside || relay.Address == server) return relay;
        var answer = await RelayPing.Ping(server, relay.Port, RelayPing.TimeToAnswer);
        return answer == null ? relay : relay with { Address = server };
    }
}
