using System.Text.Json;
using Microsoft.Extensions.Hosting;

namespace Draskel.Backend;

/// A server that a game has started gives way to one that more players find, as soon as nobody is in a raid there: on two they would be offline to each
/// other. Its games look for the next one by themselves.
public sealed class ServerHandover(Settings settings, IGrainFactory grains, IHostApplicationLifetime program)
{
    private static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(5), TimeToEnd = TimeSpan.FromSeconds(10);

    public async Task GiveWay()
    {
        while (await grains.GetGrain<IRelays>(0).HasRooms()) await Task.Delay(TimeSpan.FromSeconds(1));
        program.StopApplication();
    }

    /// Whoever said nothing at the earlier ports when this one was started may only have been busy.
    internal async Task AwaitElder()
    {
        if (settings.Elders.Length == 0) return;
        while (true)
        {
            await Task.Delay(TimeSpan.FromSeconds(5));
            var elders = await Task.WhenAll(settings.Elders.Select(port => Find(port, settings.Database)));
            foreach (var line in elders) line?.Close();
            if (Array.Exists(elders, static line => line != null)) break;
        }
        await GiveWay();
    }

    /// For a server that is started by hand. Returns when its port is free, unless somebody else than a game's server has it.
    public static async Task Await(int port, Action<string> tell)
    {
        if (!ServerConnection.IsAnyTaken(port) || await Find(port) is not { } line) return;
        var isAgreed = false;
        line.Send(Wire.Request(1, new MakeWay()));
        await line.Listen(answer =>
        {
            using var json = JsonDocument.Parse(answer);
            isAgreed = json.RootElement.TryGetProperty("r", out _);
            if (isAgreed) tell($"A game's own server still has port {port}. It ends as soon as nobody is in a raid there.");
        });

        // Before the next game starts one.
        for (var end = DateTime.UtcNow + TimeToEnd; isAgreed && DateTime.UtcNow < end && ServerConnection.IsAnyTaken(port);) await Task.Delay(5);
    }

    private static async Task<ServerConnection?> Find(int port, string? players = null)
    {
        using var patience = new CancellationTokenSource(TimeToAnswer);
        try
        {
            return await ServerConnection.Open(new() { Address = new($"ws://127.0.0.1:{port}"), PlayersFile = players }, patience.Token);
        }
        catch (BackendUnreachableException)
        {
            return null;
        }
    }
}
