using System.Net.WebSockets;
using System.Text.Json;

namespace Draskel.Headless.Backend;

/// A socket to the server without the client's good manners.
internal sealed class RawLine(Uri address) : IDisposable
{
    private readonly ClientWebSocket _socket = new();

    /// True when the server has done it: an answer without a refusal.
    public async Task<bool> Ask(string op, object arguments) => await Send(JsonSerializer.SerializeToUtf8Bytes(new { n = 1, op, a = arguments }));

    public async Task<bool> Send(ReadOnlyMemory<byte> message)
    {
        using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(20));
        try
        {
            if (_socket.State == WebSocketState.None) await _socket.ConnectAsync(address, patience.Token);
            await _socket.SendAsync(message, WebSocketMessageType.Text, true, patience.Token);
            var buffer = new byte[65536];
            var length = 0;
            while (true)
            {
                var part = await _socket.ReceiveAsync(buffer.AsMemory(length), patience.Token);
                if (part.MessageType == WebSocketMessageType.Close) return false;
                length += part.Count;
                if (!part.EndOfMessage) continue;
                using var answer = JsonDocument.Parse(buffer.AsMemory(0, length));
                // News may come in between.
                if (answer.RootElement.TryGetProperty("n", out _)) return answer.RootElement.TryGetProperty("r", out _);
                length = 0;
            }
        }
        catch (WebSocketException)
        {
            return false;
        }
    }

    public void Dispose() => _socket.Dispose();
}
