using System.Net.WebSockets;
using System.Text.Json;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>A socket to the server that can send what the game's client never would. <c>patience</c>: how many seconds it waits for each answer.</summary>
internal sealed class RawConnection(Uri address, int patience = 300) : IDisposable
{
    private readonly ClientWebSocket _socket = new();

    /// <summary>Sends a request and returns the result. 0: the server has done it. -1: the server has closed the connection. Otherwise, the code of the
    /// server's refusal.</summary>
    public async Task<long> Ask(string op, object arguments) => await Send(JsonSerializer.SerializeToUtf8Bytes(new { n = 1, op, a = arguments }));

    public async Task<long> Send(ReadOnlyMemory<byte> message)
    {
        using var end = new CancellationTokenSource(TimeSpan.FromSeconds(patience));
        try
        {
            if (_socket.State == WebSocketState.None) await _socket.ConnectAsync(address, end.Token);
            await _socket.SendAsync(message, WebSocketMessageType.Text, true, end.Token);
            var buffer = new byte[65536];
            var length = 0;
            while (true)
            {
                var part = await _socket.ReceiveAsync(buffer.AsMemory(length), end.Token);
                if (part.MessageType == WebSocketMessageType.Close) return -1;
                length += part.Count;
                if (!part.EndOfMessage) continue;
                using var answer = JsonDocument.Parse(buffer.AsMemory(0, length));
                // Notifications, which have no number, may come before the answer.
                if (answer.RootElement.TryGetProperty("n", out _))
                    return answer.RootElement.TryGetProperty("e", out var refusal) ? BackendProtocol.Read<Refusal>(refusal).Code : 0;
                length = 0;
            }
        }
        catch (WebSocketException)
        {
            return -1;
        }
    }

    /// <summary>Sends the same message again and again without waiting for answers. They are read all the same: otherwise the server would close the connection.</summary>
    public async Task Pour(ReadOnlyMemory<byte> message, CancellationToken end)
    {
        var reading = Task.Run(async () =>
        {
            var buffer = new byte[65536];
            while (_socket.State == WebSocketState.Open) await _socket.ReceiveAsync(buffer.AsMemory(), end);
        });
        try
        {
            // Returns to the caller first. While the socket's buffer has room, `SendAsync` finishes at once, so the loop below might never give the caller its
            // turn.
            await Task.Yield();
            while (true) await _socket.SendAsync(message, WebSocketMessageType.Text, true, end);
        }
        catch (Exception error) when (error is OperationCanceledException or WebSocketException) { }
        await reading.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        Dispose();
    }

    public void Dispose() => _socket.Dispose();
}
