namespace Draskel.Online;

/// <summary>Connects a relay that runs in a program of its own to the server: reports its rooms, and asks which players may enter.</summary>
public sealed class RelayRegistration : IDisposable
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);

    private readonly BackendClient _client;
    private readonly string _key;
    private readonly CancellationTokenSource _end = new();

    /// <summary>The key is a secret between the server and its relays.</summary>
    public RelayRegistration(Uri server, string key)
    {
        _client = new BackendClient(new() { Address = server });
        _key = key;
        _ = _client.Connect();
    }

    public Task<Pass?> MayEnter(string userId, Guid game, string room) => _client.Ask(new MayEnter(_key, userId, game, room));

    /// <summary>Reports the relay to the server again and again, so that players find it under this region and address.</summary>
    public async Task Announce(Relay relay, Region region)
    {
        var isKnown = true;
        while (!_end.IsCancellationRequested)
        {
            try
            {
                relay.Secret = await _client.Ask(new AnnounceRelay(_key, region, relay.Rooms)).ConfigureAwait(false);
                if (!isKnown) relay.ThrottledLog.Write("The server knows this relay now.");
                isKnown = true;
            }
            catch (Exception error) when (error is BackendException or BackendUnreachableException)
            {
                isKnown = false;
                relay.ThrottledLog.Write($"The server doesn't know this relay: {error.GetBaseException().Message}");
            }
            catch (OperationCanceledException) { }

            await Task.Delay(Pause).ConfigureAwait(false);
        }
    }

    public void Dispose()
    {
        _end.Cancel();
        _client.Dispose();
    }
}
