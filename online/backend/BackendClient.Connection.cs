using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net.WebSockets;
using System.Text.Json;

namespace Draskel.Online;

// No step in this file runs on the caller's thread: in the game, each would have to wait there for the next drawn frame. Only answers and events are passed to
// that thread.
public sealed partial class BackendClient
{
    internal static BackendUnreachableException Broken => new("The connection to the server broke.");

    /// <summary>How long the client waits between two tries to connect, at first and at most.</summary>
    private static readonly TimeSpan FirstPause = TimeSpan.FromMilliseconds(50), LongestPause = TimeSpan.FromSeconds(1);

    private readonly Lock _gate = new();
    private readonly ConcurrentDictionary<long, Waiting> _waiting = [];

    /// <summary>Requests that were made while there was no connection.</summary>
    private readonly List<(long Number, byte[] Message)> _unsent = [];

    private ServerConnection? _connection;

    /// <summary>Why there is no connection yet.</summary>
    private Exception? _problem;
    private bool _isLost;

    private TimeSpan Patience => _settings.Patience ?? TimeSpan.FromSeconds(_settings.StartsServer ? 40 : 10);

    /// <summary>True once the player has gone offline or logged out: a connection that ends after that isn't opened again.</summary>
    private volatile bool _isLeaving;

    private long _last;

    /// <summary>Limits events from the server, since each is work for the caller's thread. An honest server stays far below: a squad mate may send 20 messages
    /// a second, and friends seldom send one.</summary>
    private readonly TokenBucket _news = new(most: 1000, perSecond: 50);

    /// <summary>True once the server has sent more events than <c>_news</c> allows. The client drops the connection: otherwise, the game would stand
    /// still.</summary>
    private bool _isFlooded;

    /// <summary><c>connection</c>: only for the client's own requests while it greets the server. Null: the request goes over the current connection, or waits for the next
    /// one.</summary>
    internal Task Do(ClientRequest request, ServerConnection? connection = null, TimeSpan? patience = null) =>
        Send<bool>(request, connection, patience ?? Timeout);

    internal Task<T> Ask<T>(ClientRequest<T> request, ServerConnection? connection = null) => Send<T>(request, connection, Timeout);

    /// <summary>Whether this client has stopped connecting, because its connection was given up, or because the player has gone offline or logged out. Only a
    /// new client can connect again.</summary>
    internal bool IsLost
    {
        get { lock (_gate) return _isLost || _isLeaving; }
    }

    /// <summary>Sends <c>Close</c> or <c>Logout</c>. After it, the client doesn't connect again.</summary>
    internal Task End(ClientRequest farewell)
    {
        lock (_gate)
        {
            _isLeaving = true;
            return _connection == null ? Task.CompletedTask : Do(farewell);
        }
    }

    /// <summary>Passes news to the game through <c>BackendSettings.Post</c>, which chooses the thread. Does nothing once this client is disposed.</summary>
    internal void Post(Action news) => _settings.Post(() =>
    {
        if (!_end.IsCancellationRequested) news();
    });

    private Task<T> Send<T>(ClientRequest request, ServerConnection? connection, TimeSpan patience)
    {
        var number = Interlocked.Increment(ref _last);
        var waiting = new Waiting<T>(connection, connection == null ? _settings.Post : static answer => answer());
        _waiting[number] = waiting;
        waiting.Timer = new Timer(
            _ => Fail(number, new BackendUnreachableException("The server doesn't answer.", _problem)),
            null, patience, System.Threading.Timeout.InfiniteTimeSpan);
        var message = BackendProtocol.Request(number, request);
        lock (_gate)
        {
            if (_end.IsCancellationRequested) Fail(number, new OperationCanceledException());
            else if (_isLost) Fail(number, new BackendUnreachableException("The connection to the server is lost."));
            else if ((waiting.Connection ??= _connection) is not { } open) _unsent.Add((number, message));
            else if (open.IsOver) Fail(number, Broken);
            else open.Send(message);
        }
        return waiting.Answer;
    }

    /// <summary>Connects without a login, for a relay.</summary>
    internal Task Connect()
    {
        _socket.IsPatient = true;
        return Reconnect();
    }

    private async Task<ServerConnection> Enter()
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
        patience.CancelAfter(Patience);
        var isEnding = false;
        BackendException? refusal = null;
        while (true)
        {
            ServerConnection? connection = null;
            try
            {
                connection = await ServerConnection.Open(_settings, patience.Token).ConfigureAwait(false);
                _ = Listen(connection);
                if (_secret != "") Session = await Send<Session>(Greet(connection.Server), connection, Patience).ConfigureAwait(false);
                _since = Session?.Since;
                Server = connection.Server ?? "";
                return connection;
            }
            catch (BackendException error) when (_settings.StartsServer && IsFromOtherGamesServer(error) && !patience.IsCancellationRequested)
            {
                // The server was started by an older game, or by one with other data. After this refusal it ends if nobody else plays on it, so the client
                // tries again until then.
                isEnding = true;
                refusal = error;
                connection?.Close();
                await Task.Delay(FirstPause).ConfigureAwait(false);
            }
            catch (BackendUnreachableException) when (_settings.StartsServer && (isEnding || connection != null) && !patience.IsCancellationRequested)
            {
                // The server may also be ending because nobody has played on it for a while. Until its port is free, it breaks all connections, so the client
                // tries again.
                isEnding = true;
                connection?.Close();
                await Task.Delay(FirstPause).ConfigureAwait(false);
            }
            catch
            {
                connection?.Close();
                if (refusal != null && patience.IsCancellationRequested) throw refusal;
                throw;
            }
        }
    }

    /// <summary>Whether the server was started by an older game, or by one with other data.</summary>
    private static bool IsFromOtherGamesServer(BackendException refusal) =>
        refusal.Protocol < BackendProtocol.Protocol || refusal.StatusCode == Refusal.GivesWay.Code;

    private Login Greet(string? server)
    {
        // This server is so old that it can't say which one it is. It only has to learn that the game is newer, so it gets a random id: if another program
        // answers in its place, that program learns nothing about the player.
        if (server == null) return new(Guid.NewGuid().ToString(), false, BackendProtocol.Game, BackendProtocol.Protocol);
        var id = PlayerId.At(server, _secret);
        var formerId = _settings.FormerId == null ? null : FormerId.Hide(_settings.FormerId, server, id);
        var rules = ServerProgram.IsRunning ? null : _settings.Rules?.Invoke();
        return new(id, true, BackendProtocol.Game, BackendProtocol.Protocol, formerId, _since, rules);
    }

    /// <summary>Uses this connection for all requests from now on. False: it has broken again already.</summary>
    private bool Use(ServerConnection connection)
    {
        lock (_gate)
        {
            if (connection.IsOver) return false;
            _connection = connection;
            _problem = null;
            foreach (var (number, message) in _unsent)
            {
                if (!_waiting.TryGetValue(number, out var waiting)) continue;
                waiting.Connection = connection;
                connection.Send(message);
            }
            _unsent.Clear();
            if (_end.IsCancellationRequested) connection.Close();
            return true;
        }
    }

    private async Task Listen(ServerConnection connection)
    {
        await connection.Listen(Hear).ConfigureAwait(false);
        bool wasInUse;
        lock (_gate)
        {
            wasInUse = _connection == connection;
            if (wasInUse) _connection = null;
        }

        // `CanSpeak` changes before the requests fail: their callers read it to know whether they should wait for the connection to come back.
        if (wasInUse) _socket.CanSpeak = false;
        FailAll(waiting => waiting.Connection == connection, Broken);
        if (!wasInUse || _isLeaving || _end.IsCancellationRequested) return;
        if (connection.Reason == (WebSocketCloseStatus)BackendProtocol.LoggedInElsewhere)
            GiveUp(new BackendException(Refusal.Elsewhere.Code, Refusal.Elsewhere.Message));
        else if (_isFlooded)
            GiveUp(new BackendException(429, "This server sends more than a game can take in.\nTry again, or play on another one."));
        else
            await Reconnect().ConfigureAwait(false);
    }

    private async Task Reconnect()
    {
        var clock = Stopwatch.StartNew();
        var pause = FirstPause;
        _socket.Lose();
        while (!_isLeaving && !_end.IsCancellationRequested)
        {
            try
            {
                var connection = await Enter().ConfigureAwait(false);
                await _socket.Resume(Session!, connection).ConfigureAwait(false);
                if (Use(connection)) return;
                _socket.Lose();
            }
            catch (BackendException error) when (error.StatusCode == 401)
            {
                GiveUp(error);
                return;
            }
            catch (Exception error) when (error is BackendException or BackendUnreachableException or OperationCanceledException)
            {
                _problem = error;
                if (!_socket.IsPatient && clock.Elapsed > Patience)
                {
                    GiveUp(null);
                    return;
                }
            }

            await Task.Delay(pause).ConfigureAwait(false);
            pause = pause * 2 < LongestPause ? pause * 2 : LongestPause;
        }
    }

    private void GiveUp(Exception? reason)
    {
        lock (_gate) _isLost = true;
        FailAll(_ => true, new BackendUnreachableException("The connection to the server is lost."));
        _socket.End(reason);
    }

    private void Hear(ReadOnlyMemory<byte> message)
    {
        using var json = JsonDocument.Parse(message);
        if (!json.RootElement.TryGetProperty("n", out var n))
        {
            _isFlooded |= !_news.TryTake(1, Stopwatch.GetElapsedTime(0));
            if (_isFlooded) throw new InvalidOperationException("The connection ends with this.");
            _socket.Hear(json.RootElement);
        }
        else if (json.RootElement.TryGetProperty("e", out var refusal))
        {
            var (code, text, protocol) = BackendProtocol.Read<Refusal>(refusal);
            Fail(n.GetInt64(), new BackendException(code, text) { Protocol = protocol });
        }
        else if (_waiting.TryGetValue(n.GetInt64(), out var waiting))
        {
            // The request is removed only after its answer was read. If the answer can't be read, the connection ends, and the request fails with it.
            waiting.Succeed(json.RootElement.GetProperty("r"));
            _waiting.TryRemove(n.GetInt64(), out _);
        }
    }

    private void Fail(long number, Exception error)
    {
        if (_waiting.TryRemove(number, out var waiting)) waiting.Fail(error);
    }

    private void FailAll(Func<Waiting, bool> which, Exception error)
    {
        foreach (var (number, waiting) in _waiting)
        {
            if (which(waiting)) Fail(number, error);
        }
    }

    private abstract class Waiting
    {
        /// <summary>Null: the request isn't sent yet.</summary>
        public ServerConnection? Connection { get; set; }
        public Timer? Timer { get; set; }
        public abstract void Succeed(JsonElement result);
        public abstract void Fail(Exception error);
    }

    private sealed class Waiting<T> : Waiting
    {
        private readonly TaskCompletionSource<T> _answer = new();
        private readonly Action<Action> _post;

        public Waiting(ServerConnection? connection, Action<Action> post) => (Connection, _post) = (connection, post);

        public Task<T> Answer => _answer.Task;

        public override void Succeed(JsonElement result)
        {
            var answer = BackendProtocol.Read<T>(result);
            End(() => _answer.TrySetResult(answer));
        }

        public override void Fail(Exception error) =>
            End(() => _ = error is OperationCanceledException ? _answer.TrySetCanceled() : _answer.TrySetException(error));

        private void End(Action end)
        {
            Timer?.Dispose();
            _post(end);
        }
    }
}
