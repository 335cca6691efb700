using System.Runtime.InteropServices;
using Microsoft.Extensions.Hosting;

namespace Draskel.Backend;

/// <summary>Ends a server that was started by a game, once no game has been connected for some time. Until then it also serves later games.</summary>
internal sealed class IdleShutdown(
    TimeSpan patience, ConnectedPlayers connectedPlayers, DuplicateServerShutdown handover, IHostApplicationLifetime program) : IHostLifetime, IDisposable
{
    private readonly List<PosixSignalRegistration> _signals = [];

    public Task WaitForStartAsync(CancellationToken cancelled)
    {
        // Ctrl+C and a closed terminal reach the game and its children alike, but this server goes on.
        foreach (var signal in (PosixSignal[])[PosixSignal.SIGINT, PosixSignal.SIGHUP])
            _signals.Add(PosixSignalRegistration.Create(signal, context => context.Cancel = true));
        _signals.Add(PosixSignalRegistration.Create(PosixSignal.SIGTERM, context =>
        {
            context.Cancel = true;
            program.StopApplication();
        }));
        program.ApplicationStarted.Register(() =>
        {
            _ = Watch();
            _ = handover.AwaitElder();
        });
        return Task.CompletedTask;
    }

    public Task StopAsync(CancellationToken cancelled) => Task.CompletedTask;

    public void Dispose() => _signals.ForEach(signal => signal.Dispose());

    private async Task Watch()
    {
        var second = TimeSpan.FromSeconds(1);
        var empty = TimeSpan.Zero;
        while (empty < patience)
        {
            await Task.Delay(second);
            empty = connectedPlayers.Count == 0 ? empty + second : TimeSpan.Zero;
        }

        program.StopApplication();
    }
}
