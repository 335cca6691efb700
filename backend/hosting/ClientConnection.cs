using System.Net.WebSockets;
using System.Text.Json;
using System.Threading.Channels;

namespace Draskel.Backend;

/// <summary>The server's end of one web socket. Once a player has logged in, his grain answers all further requests.</summary>
internal sealed class ClientConnection(
    WebSocket socket, AcceptedConnection visitor, LoginHandler loginHandler, ConnectedPlayers connectedPlayers, IGrainFactory grains, TimeProvider clock) : ILine
{
    /// <summary>How many messages and bytes can wait to be sent. A client that lets more wait doesn't read, and is disconnected.</summary>
    private const int MostWaiting = 1024, MostBytesWaiting = 1024 * 1024;

    /// <summary>How many requests may have answers that aren't sent yet. Further requests stay unread: otherwise, a client that doesn't
    /// wait for answers would hold up all others.</summary>
    private const int MostUnderWay = 4;

    private static readonly TimeSpan TimeToLogIn = TimeSpan.FromSeconds(10), TimeToRead = TimeSpan.FromSeconds(10), TimeForNews = TimeSpan.FromSeconds(10);

    private static readonly TimeSpan Pulse = TimeSpan.FromSeconds(5);

    /// <summary>Messages to send, with their numbers from the player's grain. 0: the message doesn't come from the grain.</summary>
    private readonly Channel<(long Number, byte[] Message)> _out = Channel.CreateUnbounded<(long, byte[])>(new() { SingleReader = true });
    private readonly SemaphoreSlim _mayAsk = new(MostUnderWay);
    private readonly Queue<long> _underWay = new();
    private readonly SortedDictionary<long, byte[]> _early = [];
    private readonly CancellationTokenSource _end = new();
    private long _next = 1, _gone, _last = long.MaxValue;
    private int _bytesWaiting;
    private WebSocketCloseStatus _reason = WebSocketCloseStatus.NormalClosure;

    public Task Send(long number, byte[] message)
    {
        lock (_early)
        {
            _early[number] = message;
            while (_early.Remove(_next, out var next)) Send(next, _next++);
            if (_next > _last) _out.Writer.TryComplete();
            if (_early.Count > MostWaiting || _out.Reader.Count > MostWaiting || _bytesWaiting > MostBytesWaiting) _end.Cancel();
        }
        return Task.CompletedTask;
    }

    public Task Close(bool isElsewhere, long last)
    {
        if (isElsewhere) _reason = (WebSocketCloseStatus)BackendProtocol.LoggedInElsewhere;
        visitor.IsKnown = false;
        lock (_early)
        {
            _last = last;
            if (_next > _last) _out.Writer.TryComplete();
        }
        return Task.CompletedTask;
    }

    public async Task Run(CancellationToken stopping)
    {
        using var ending = stopping.Register(() =>
        {
            _reason = WebSocketCloseStatus.EndpointUnavailable;
            _out.Writer.TryComplete();
        });
        var sending = SendAll();
        try
        {
            if (await AwaitLogin() is not { } user) return;
            await Serve(user);
        }
        catch (Exception error) when (IsEnd(error)) { }
        finally
        {
            _out.Writer.TryComplete();
            await sending;
        }
    }

    /// <summary>Answers the client until a player logs in. Null: the client was refused, or has closed the connection.</summary>
    private async Task<(User User, long Number, long? Since)?> AwaitLogin()
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(_end.Token);
        patience.CancelAfter(TimeToLogIn);
        while (await Receive(patience.Token) is { } message)
        {
            var number = 0L;
            try
            {
                using var json = JsonDocument.Parse(message);
                number = BackendProtocol.ReadNumber(json.RootElement);
                var request = BackendProtocol.ReadRequest(json.RootElement);
                if (request is Login login)
                {
                    var user = await loginHandler.Admit(login, visitor.From);
                    visitor.IsKnown = true;
                    return (user, number, login.Since);
                }

                // The client is a relay that runs on its own, or a server that needs this one's port. It never logs in, and stays connected as long as it
                // likes.
                Send(await loginHandler.Answer(request, number, visitor));
                visitor.IsKnown = true;
                patience.CancelAfter(Timeout.InfiniteTimeSpan);
            }
            catch (Exception error)
            {
                Send(BackendProtocol.Answer(number, loginHandler.Refuse(error)));
                return null;
            }
        }
        return null;
    }

    private async Task Serve((User User, long Number, long? Since) login)
    {
        var player = grains.GetGrain<IPlayer>(login.User.Id);
        var self = grains.CreateObjectReference<ILine>(this);
        connectedPlayers.Enter();
        try
        {
            // Tries for some seconds to reach the player's grain: after a host has died, the other hosts need a moment to notice it.
            if (await Retry.Do(() => player.Enter(self, login.User.Username, login.Since)) is not var (token, since))
            {
                Send(BackendProtocol.Answer(login.Number, Refusal.Elsewhere));
                return;
            }
            Send(BackendProtocol.Answer<Session>(login.Number, new(token, login.User.Id, since)));
            using var pulse = new PeriodicTimer(Pulse, clock);
            if (!connectedPlayers.IsEverybody) _ = Keep(player, self, pulse);
            // Passes the client's requests to the player's grain one after the other: the next one is read only when the last one is answered.
            while (true)
            {
                await _mayAsk.WaitAsync(_end.Token);
                if (await Receive(_end.Token) is not { } message) return;
                var answer = await player.Request(self, message);
                // Another connection of the player has replaced this one, and the client is told so. Otherwise, it would connect again. The player's grain
                // closes this connection, too, but perhaps later.
                if (answer == null) await Close(isElsewhere: true, last: 0);
                if (answer is not > 0) return;
                lock (_underWay) _underWay.Enqueue(answer.Value);
                CountAnswers();
            }
        }
        finally
        {
            connectedPlayers.Leave();
            _out.Writer.TryComplete();
            // The player's grain must be notified: otherwise, his friends would still see him online.
            await Broadcast.To([player], gone => Retry.Do(() => gone.Leave(self)));
            _ = Forget(self);
        }
    }

    /// <summary>Checks regularly that the player's grain still knows this connection. The grain may have died with another host, and no news would arrive any
    /// more. In that case the connection is closed, and the game connects again by itself.</summary>
    private async Task Keep(IPlayer player, ILine self, PeriodicTimer pulse)
    {
        while (await pulse.WaitForNextTickAsync())
        {
            await Broadcast.To([player], async keeper =>
            {
                var isKept = await keeper.KeepLine(self);
                if (isKept != true) await Close(isElsewhere: isKept == null, last: 0);
            });
        }
    }

    /// <summary>Stops receiving news from the player's grain after a while. News may still be on the way here, and without a receiver each would be logged as a
    /// fault.</summary>
    private async Task Forget(ILine self)
    {
        await Task.Delay(TimeForNews);
        grains.DeleteObjectReference<ILine>(self);
    }

    private void Send(byte[] message, long number = 0)
    {
        if (_out.Writer.TryWrite((number, message))) Interlocked.Add(ref _bytesWaiting, message.Length);
    }

    private void CountAnswers(long gone = 0)
    {
        lock (_underWay)
        {
            _gone = Math.Max(_gone, gone);
            while (_underWay.TryPeek(out var answer) && answer <= _gone)
            {
                _underWay.Dequeue();
                _mayAsk.Release();
            }
        }
    }

    private async Task SendAll()
    {
        try
        {
            await foreach (var (number, message) in _out.Reader.ReadAllAsync(_end.Token))
            {
                using var patience = new CancellationTokenSource(TimeToRead);
                await socket.SendAsync(message, WebSocketMessageType.Text, true, patience.Token);
                Interlocked.Add(ref _bytesWaiting, -message.Length);
                CountAnswers(number);
            }

            using var farewell = new CancellationTokenSource(TimeSpan.FromSeconds(1));
            await socket.CloseOutputAsync(_reason, null, farewell.Token);
            // The client has a second to close the connection, too. After that it is cut off.
            _end.CancelAfter(TimeSpan.FromSeconds(1));
        }
        catch (Exception error) when (IsEnd(error))
        {
            socket.Abort();
            // No further answers will be sent, so nothing may wait for them any more.
            _end.Cancel();
        }
    }

    /// <summary>The client's next message. Null: the client has closed the connection, or sends a message that is larger than any request.</summary>
    private async Task<byte[]?> Receive(CancellationToken cancelled)
    {
        var buffer = new byte[512];
        var length = 0;
        while (true)
        {
            var part = await socket.ReceiveAsync(buffer.AsMemory(length), cancelled);
            if (part.MessageType == WebSocketMessageType.Close) return null;
            length += part.Count;
            if (part.EndOfMessage) return buffer[..length];
            if (length == BackendProtocol.LargestRequest) return null;
            if (length == buffer.Length) Array.Resize(ref buffer, Math.Min(length * 2, BackendProtocol.LargestRequest));
        }
    }

    private static bool IsEnd(Exception error) =>
        error is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException || Broadcast.IsLost(error);
}
