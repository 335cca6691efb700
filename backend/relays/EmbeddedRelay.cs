using System.Data.Common;
using Draskel.Lockstep;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// <summary>The relay in this program. Without it, players need one that runs on its own.</summary>
internal sealed class EmbeddedRelay(
    HostSettings settings, Task<SessionRules> rules, LoginHandler loginHandler, ServerKey key, IGrainFactory grains, IHostApplicationLifetime program, FaultLog faults,
    ILogger<EmbeddedRelay> log) : BackgroundService
{
    private const string SharedAddress = "Another host has the same --address and relay port: players who want to meet come to different ones. Give each its own.";

    /// <summary>The relay ends before the rest of the server: later, it would ask grains that have gone, and the next server wants its port.</summary>
    protected override async Task ExecuteAsync(CancellationToken stopped)
    {
        if (settings.RelayPort == 0) return;
        using var end = CancellationTokenSource.CreateLinkedTokenSource(stopped, program.ApplicationStopping);
        var stopping = end.Token;
        try
        {
            using var relay = Open();
            relay.Log = message => log.LogWarning("{Message}", message);
            relay.Secret = await ReadSecret(stopping);
            await Started();
            var self = Guid.NewGuid();
            while (true)
            {
                var place = new Place(settings.Region, settings.Address, relay.Port, IsBeside: !settings.HasNeighbours);
                await Broadcast.To([grains.GetGrain<IRelays>(0)], async directory =>
                {
                    if (await directory.Announce(place, relay.Rooms, self)) relay.ThrottledLog.Write(SharedAddress);
                });
                await Task.Delay(TimeSpan.FromSeconds(1), stopping);
            }
        }
        catch (IOException error)
        {
            log.LogError("There is no relay: {Message} Choose another one with --relay.", error.Message);
        }
    }

    /// <summary>Starts the relay. If its port is taken and only this machine's players use the relay, it takes another port, which the server tells them. For
    /// players from elsewhere it needs the port that the firewall lets through.</summary>
    private Relay Open()
    {
        try
        {
            return Start(settings.RelayPort);
        }
        catch (IOException) when (settings.Address == "")
        {
            // Another program on this machine has the port, perhaps another server.
        }

        // Tries the number of the server's own port first. That number stays the same, so players in a raid look there for the next server's relay.
        try
        {
            return Start(settings.Port);
        }
        catch (IOException)
        {
            return Start(0);
        }

        Relay Start(int port) => Relay.Start(rules, port, settings.Address != "", loginHandler.MayEnter, new Region(settings.Region, settings.Address, port));
    }

    /// <summary>Reads the secret without which no player can enter the relay. Tries again while the database is away, or its disk full.</summary>
    private async Task<string> ReadSecret(CancellationToken stopping)
    {
        while (true)
        {
            try
            {
                return await key.ReadSecretOfRelays();
            }
            catch (DbException error)
            {
                faults.Tell("The relay's start", error);
            }

            await Task.Delay(TimeSpan.FromSeconds(1), stopping);
        }
    }

    private Task Started()
    {
        var started = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        program.ApplicationStarted.Register(started.SetResult);
        return started.Task;
    }
}
