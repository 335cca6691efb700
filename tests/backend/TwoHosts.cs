using System.Diagnostics;
using System.Net;
using Draskel.Backend.Tests;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Time.Testing;
using Orleans.Configuration;
using Orleans.TestingHost;

[assembly: AssemblyFixture(typeof(TwoHosts))]
// Runs the tests one after the other, since they share the hosts' clock. Only those in a collection of their own run beside them.
[assembly: CollectionBehavior(CollectionBehavior.CollectionPerAssembly)]

namespace Draskel.Backend.Tests;

/// <summary>A clock that tests move. <c>SetBy</c> changes only its time of day, while its running time goes on as before.</summary>
public sealed class HostClock() : FakeTimeProvider(DateTimeOffset.UtcNow)
{
    public TimeSpan SetBy { get; set; }

    /// <summary>Moves the clock, and returns once all timers that are due have been called. Each thread that reads the clock may be the one that calls them. On a
    /// busy machine it can pause before that, and a test that went on would move the clock by seconds without any timer.</summary>
    public new void Advance(TimeSpan time)
    {
        base.Advance(time);
        // Timers are called in the order of their time, so this one comes last.
        var isDone = new TaskCompletionSource();
        using var last = CreateTimer(_ => isDone.SetResult(), null, TimeSpan.Zero, Timeout.InfiniteTimeSpan);
        isDone.Task.Wait();
    }

    public override DateTimeOffset GetUtcNow() => base.GetUtcNow() + SetBy;
    public override long GetTimestamp() => base.GetUtcNow().Ticks;
}

/// <summary>Two hosts that share a players' file, each with a port of its own. Their clock all but stands still until a test moves it.</summary>
public sealed class TwoHosts : IAsyncLifetime
{
    /// <summary>How long tests wait at most. No machine needs so long for anything that happens at all.</summary>
    public static readonly TimeSpan LongEnough = TimeSpan.FromMinutes(10);

    /// <summary>A time that never passes on the clock that tests move.</summary>
    private static readonly TimeSpan Forever = TimeSpan.FromDays(1);

    private readonly string _folder = Directory.CreateTempSubdirectory("draskel-").FullName;
    private readonly List<(WebApplication Door, Uri Address)> _doors = [];
    private InProcessTestCluster _hosts = null!;
    private int _players;

    /// <summary>This clock goes on a little each time it is read. Some code waits for less than a millisecond by reading the clock again and again, and would
    /// otherwise never end.</summary>
    public HostClock Clock { get; } = new() { AutoAdvanceAmount = TimeSpan.FromMicroseconds(1) };
    public IGrainFactory Grains => _hosts.Client;
    public Store Store => _hosts.Silos[0].ServiceProvider.GetRequiredService<Store>();
    public FaultLog Faults => _hosts.Silos[0].ServiceProvider.GetRequiredService<FaultLog>();
    internal LoginHandler LoginHandler => _hosts.Silos[0].ServiceProvider.GetRequiredService<LoginHandler>();

    /// <summary>Runs once after a squad has decided whether it lets a player in, and before he gets its answer.</summary>
    public Func<Task>? BeforeHeIsIn { get; set; }

    /// <summary>Awaited before every call that a host or one of its grains makes to a grain or to a player's connection. Calls through <c>Grains</c> don't wait
    /// for it.</summary>
    public Func<IOutgoingGrainCallContext, Task>? BeforeCall { get; set; }

    public async ValueTask InitializeAsync()
    {
        var builder = new InProcessTestClusterBuilder(2);
        var settings = new HostSettings { Database = Path.Combine(_folder, "players.db"), RelayPort = 0, RelayKey = "the relays' secret" };
        builder.ConfigureClient(client => client.Configure<ClientMessagingOptions>(BePatient).Configure<ConnectionOptions>(BePatient));
        builder.ConfigureSilo((_, silo) =>
        {
            silo.Configure<SiloMessagingOptions>(BePatient).Configure<ConnectionOptions>(BePatient);
            silo.Configure<SiloMessagingOptions>(messages =>
            {
                messages.PlacementTimeout = Forever;
                messages.SystemResponseTimeout = Forever;
            });
            silo.Configure<ClusterMembershipOptions>(members => members.ProbeTimeout = Forever);
            silo.AddOutgoingGrainCallFilter(Delay);
            silo.Services.AddSingleton<TimeProvider>(Clock);
            Server.AddServices(silo.Services, settings, NoRaids.Rules);
            silo.Services.AddSingleton(new ConnectedPlayers(isEverybody: false));
        });
        _hosts = builder.Build();
        await _hosts.DeployAsync();
        foreach (var host in _hosts.Silos) _doors.Add(await OpenDoor(host.ServiceProvider));
    }

    /// <summary>Logs in a new player, or the player <c>of</c> once more. Logins go to the two hosts in turn.</summary>
    public async Task<TestPlayer> Enter(string? name = null, TestPlayer? of = null)
    {
        var number = Interlocked.Increment(ref _players);
        var player = new TestPlayer(_doors[number % _doors.Count].Address, of?.Secret ?? $"device of {number}");
        await player.Login(of?.Name ?? name ?? $"Player {number}");
        return player;
    }

    /// <summary>How many grains of this type are in memory.</summary>
    public async Task<int> Count<T>() => (await Grains.GetGrain<IManagementGrain>(0).GetDetailedGrainStatistics()).Count(grain => grain.GrainType.Contains(typeof(T).Name));

    public Uri Address(int host) => _doors[host].Address;

    /// <summary>Waits for something that raises no event. The time limit only makes sure that a failed test ends.</summary>
    public static async Task Until(Func<Task<bool>> happened)
    {
        for (var clock = Stopwatch.StartNew(); !await happened(); await Task.Delay(5))
            Assert.True(clock.Elapsed < LongEnough, "It never happened.");
    }

    public async ValueTask DisposeAsync()
    {
        foreach (var (app, _) in _doors) await app.DisposeAsync();
        var end = _hosts.DisposeAsync().AsTask();
        // Calls that still wait for the clock would hold up the hosts' end.
        while (!end.IsCompleted)
        {
            Clock.Advance(TimeSpan.FromMinutes(1));
            await Task.Delay(10);
        }
        Directory.Delete(_folder, recursive: true);
    }

    private async Task Delay(IOutgoingGrainCallContext call)
    {
        if (BeforeCall is { } wait) await wait(call);
        try { await call.Invoke(); }
        finally
        {
            if (call.MethodName == nameof(IParty.Join) && BeforeHeIsIn is { } happen)
            {
                BeforeHeIsIn = null;
                await happen();
            }
        }
    }

    /// <summary>Lets hosts wait for each other's messages as long as it takes, since a busy machine may deliver them late. A call that was given up would pause
    /// before it is repeated, and this pause wouldn't end while the tests' clock stands still.</summary>
    private static void BePatient(MessagingOptions messages)
    {
        messages.ResponseTimeout = Forever;
        messages.DropExpiredMessages = false;
    }

    private static void BePatient(ConnectionOptions connections) => connections.OpenConnectionTimeout = Forever;

    private static async Task<(WebApplication, Uri)> OpenDoor(IServiceProvider host)
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Loopback, 0));
        var app = builder.Build();
        Server.AnswerPlayers(app, host);
        await app.StartAsync();
        return (app, new UriBuilder(app.Urls.Single()) { Scheme = "ws" }.Uri);
    }
}
