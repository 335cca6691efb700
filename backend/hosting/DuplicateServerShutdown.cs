using System.Net;
using System.Net.Sockets;
using System.Text.Json;
using Microsoft.Extensions.Hosting;

namespace Draskel.Backend;

/// <summary>Ends a server that was started by a game, as soon as there is another server that more players find. With two servers, players would look offline
/// to each other. The server only ends when nobody is in a raid. The games then look for the other server by themselves.</summary>
public sealed class DuplicateServerShutdown(HostSettings settings, IGrainFactory grains, IHostApplicationLifetime program)
{
    private static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(5);

    public async Task GiveWay()
    {
        while (await grains.GetGrain<IRelays>(0).HasRooms()) await Task.Delay(TimeSpan.FromSeconds(1));
        program.StopApplication();
    }

    /// <summary>Waits until a server answers at one of the ports in <c>Elders</c>, then ends this server in its favour. The other server may be the older one,
    /// which was only too busy to answer when this one was started.</summary>
    internal async Task AwaitElder()
    {
        if (settings.Elders.Length == 0) return;
        while (true)
        {
            await Task.Delay(TimeSpan.FromSeconds(5));
            var elders = await Task.WhenAll(settings.Elders.Select(port => Find(port, settings.Database)));
            foreach (var connection in elders) connection?.Close();
            if (Array.Exists(elders, static connection => connection != null)) break;
        }
        await GiveWay();
    }

    /// <summary>Makes a game's own server give up <c>port</c> for a server that is started by hand. Waits for the port to become free, but not if another
    /// program has it.</summary>
    public static async Task Await(int port, Action<string> tell)
    {
        if (!ServerConnection.IsAnyTaken(port) || await Find(port) is not { } connection) return;
        var isAgreed = false;
        connection.Send(BackendProtocol.Request(1, new MakeWay()));
        await connection.Listen(answer =>
        {
            using var json = JsonDocument.Parse(answer);
            isAgreed = json.RootElement.TryGetProperty("r", out _);
            if (isAgreed) tell($"A game's own server still has port {port}. This one takes over as soon as nobody is in a raid there.");
        });

        // Checks the port every few milliseconds, so that this server takes it before the next game starts a server of its own there.
        while (isAgreed && !IsFree(port)) await Task.Delay(5);
    }

    /// <summary>Tries to take the port: to list all ports, as <c>ServerConnection</c> does, would use most of a core while a raid runs there.</summary>
    private static bool IsFree(int port)
    {
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            socket.Bind(new IPEndPoint(IPAddress.Loopback, port));
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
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
