using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.AspNetCore.Server.Kestrel.Core.Features;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.DependencyInjection.Extensions;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;
using Orleans.Configuration;

namespace Draskel.Backend;

/// <summary>Starts one host of the server, which runs alone or beside others.</summary>
public static class Server
{
    private const string Name = "draskel";

    /// <summary>How many letters a safe relay key has at least. With the key, a person learns the secret that opens all raids,
    /// and can send players to a relay of his own.</summary>
    private const int ShortestRelayKey = 16;

    /// <summary>How long a connection may stay open without a request.</summary>
    private static readonly TimeSpan TimeToSpeak = TimeSpan.FromSeconds(10);

    /// <summary>At most how many bytes a TCP packet carries, in both directions. Every network takes packets of 1280 bytes, headers included. Some take no larger
    /// ones and don't say so: without this limit, their players couldn't log in, since the server's certificate would never arrive.</summary>
    private const int LargestSegment = 1220;

    /// <summary>Linux's numbers for TCP and its option <c>TCP_MAXSEG</c>.</summary>
    private const int LinuxTcp = 6, LinuxLargestSegment = 2;

    /// <summary>Why this host can't serve players. Null: it can, if its database answers.</summary>
    public static string? FindFault(HostSettings settings)
    {
        if (Math.Max(settings.Port, settings.RelayPort) > IPEndPoint.MaxPort) return $"The last port is {IPEndPoint.MaxPort}.";
        if (!IPAddress.TryParse(settings.InnerAddress, out var inner)) return $"--inner takes an IP address, and \"{settings.InnerAddress}\" is none.";
        if (!IsOwn(inner)) return $"--inner takes an address of this machine, and it doesn't have {inner}.";
        return ConnectionLimits.FindFault() ?? Encryption.FindFault(settings);
    }

    private static bool IsOwn(IPAddress address)
    {
        if (address.Equals(IPAddress.Any) || address.Equals(IPAddress.IPv6Any)) return false;
        try
        {
            using var socket = new Socket(address.AddressFamily, SocketType.Dgram, ProtocolType.Udp);
            socket.Bind(new IPEndPoint(address, 0));
            return true;
        }
        catch (SocketException)
        {
            return false;
        }
    }

    /// <summary>What the person who runs this host should change, though it can serve players. Null: nothing.</summary>
    public static string? FindDoubt(HostSettings settings)
    {
        if (settings.RelayKey.Length is > 0 and < ShortestRelayKey)
            return $"The key in DRASKEL_RELAY_KEY can be guessed. Take a random one of {ShortestRelayKey} letters or more, here and for its relays.";
        if (settings.HasNeighbours && IPAddress.IsLoopback(IPAddress.Parse(settings.InnerAddress)))
            return "Hosts on other machines can't reach this one. If there are any, give each its --inner ADDRESS.";
        return null;
    }

    /// <summary>Starts the host. <c>rules</c> may still be loading.</summary>
    public static async Task<WebApplication> Start(HostSettings settings, Task<SessionRules> rules, Action<ILoggingBuilder>? logging = null)
    {
        var any = Socket.OSSupportsIPv6 ? IPAddress.IPv6Any : IPAddress.Any;
        var address = settings.Address == "" ? IPAddress.Loopback : any;
        var listener = Listen(new IPEndPoint(address, settings.Port));

        // Connections are encrypted if the server has a certificate, or serves players from elsewhere.
        var isEncrypted = settings.Certificate != "" || settings.Address != "";
        var builder = WebApplication.CreateEmptyBuilder(new());
        logging?.Invoke(builder.Logging);
        builder.WebHost.UseKestrelCore().UseSockets(sockets => sockets.CreateBoundListenSocket = _ => listener).ConfigureKestrel(kestrel =>
        {
            kestrel.Limits.KeepAliveTimeout = TimeToSpeak;
            kestrel.Limits.RequestHeadersTimeout = TimeToSpeak;
            kestrel.Listen(address, settings.Port, listen =>
            {
                // HTTP/2 would carry a hundred sockets in one connection, which `ConnectionLimits` counts once.
                listen.Protocols = HttpProtocols.Http1;
                listen.Use(ConnectionLimits.ForThisMachine().Guard);
                if (isEncrypted) Encryption.Use(listen, settings);
            });
        });
        if (isEncrypted) builder.WebHost.UseKestrelHttpsConfiguration();
        AddServices(builder.Services, settings, rules);
        builder.UseOrleans(silo => Configure(silo, settings));

        var app = builder.Build();
        AnswerPlayers(app, app.Services);
        await app.StartAsync();
        return app;
    }

    /// <summary>Accepts web sockets at <c>app</c>, and connects each to the grains of <c>host</c>.</summary>
    public static void AnswerPlayers(WebApplication app, IServiceProvider host)
    {
        var settings = host.GetRequiredService<HostSettings>();
        app.UseWebSockets(new() { KeepAliveInterval = TimeSpan.FromSeconds(15), KeepAliveTimeout = TimeSpan.FromSeconds(25) });
        app.Run(async context =>
        {
            if (!context.WebSockets.IsWebSocketRequest)
            {
                context.Response.StatusCode = StatusCodes.Status400BadRequest;
                return;
            }

            // Browsers send an origin, and games don't. Otherwise, any page in a player's browser could use the server on his machine.
            if (context.Request.Headers.Origin.Count > 0)
            {
                context.Response.StatusCode = StatusCodes.Status403Forbidden;
                return;
            }

            var certificate = ServerProof.Describe(context.Features.Get<ISslStreamFeature>()?.SslStream.LocalCertificate);
            context.Response.Headers[ServerProof.Header] = await host.GetRequiredService<ServerKey>().Prove(certificate);
            if (settings.IsStartedByGame) context.Response.Headers[LocalServerOwner.Header] = LocalServerOwner.Describe(settings.Database);
            using var socket = await context.WebSockets.AcceptWebSocketAsync();
            var visitor = context.Features.Get<AcceptedConnection>() ?? new(context.Connection.RemoteIpAddress ?? IPAddress.None);
            await ActivatorUtilities.CreateInstance<ClientConnection>(host, socket, visitor).Run(app.Lifetime.ApplicationStopping);
        });
    }

    /// <summary>Adds all services that the grains need. Tests call it without <c>Start</c>, to run two hosts in one program.</summary>
    public static void AddServices(IServiceCollection services, HostSettings settings, Task<SessionRules> rules)
    {
        services.AddSingleton(settings).AddSingleton(rules);
        // A function creates the store, so that the program disposes the store when it ends. It wouldn't do so for an object that is passed to it ready-made.
        services.AddSingleton(_ => settings.IsStartedByGame ? LocalDatabase.Open(settings.Database) : new Store(settings.Database));
        services.AddSingleton(_ => new ConnectedPlayers(isEverybody: !settings.HasNeighbours));
        services.AddSingleton<Accounts>().AddSingleton<Friendships>().AddSingleton<LastSquads>().AddSingleton<Scores>();
        services.AddSingleton<NewPlayerLimit>().AddSingleton<KeyGuessLimit>().AddSingleton<DuplicateServerShutdown>().AddSingleton<ServerKey>();
        services.AddSingleton<LoginHandler>().AddSingleton<FaultLog>();
        services.TryAddSingleton(TimeProvider.System);
        services.AddHostedService<EmbeddedRelay>();
        if (settings.Quit is { } seconds)
            services.AddSingleton<IHostLifetime>(all => ActivatorUtilities.CreateInstance<IdleShutdown>(all, TimeSpan.FromSeconds(seconds)));
    }

    /// <summary>Opens the port before anything else starts: a second server notices at once that it is taken, and clients wait in the
    /// queue instead of connecting again and again.</summary>
    private static Socket Listen(IPEndPoint address)
    {
        // Windows and macOS would give the port to two servers at once, one for this machine and one for all. Games here would then not find the players of the other.
        if (!OperatingSystem.IsLinux() && ServerConnection.IsAnyTaken(address.Port)) throw new SocketException((int)SocketError.AddressAlreadyInUse);
        var listener = new Socket(SocketType.Stream, ProtocolType.Tcp);
        if (OperatingSystem.IsLinux()) listener.SetRawSocketOption(LinuxTcp, LinuxLargestSegment, BitConverter.GetBytes(LargestSegment));
        listener.Bind(address);
        listener.Listen(512);
        return listener;
    }

    private static void Configure(ISiloBuilder silo, HostSettings settings)
    {
        var port = FreePort();
        if (!settings.HasNeighbours)
        {
            silo.UseLocalhostClustering(port, 0, serviceId: Name, clusterId: Name);
            silo.Configure<SiloConnectionOptions>(inner => inner.ConfigureSiloInboundConnection(lines => lines.Use(_ => Refuse)));
            // Keeps the cache of grains' addresses small: a larger one costs 18 MB.
            silo.Configure<GrainDirectoryOptions>(directory => directory.CacheSize = 1000);
            return;
        }

        silo.Services.AddSingleton<IMembershipTable, ClusterMembership>();
        silo.Configure<ClusterOptions>(cluster =>
        {
            cluster.ClusterId = Name;
            cluster.ServiceId = Name;
        });
        silo.ConfigureEndpoints(IPAddress.Parse(settings.InnerAddress), port, 0);
#pragma warning disable ORLEANSEXP003 // The usual directory forgets living players when another host dies.
        silo.AddDistributedGrainDirectory();
#pragma warning restore ORLEANSEXP003
        silo.Configure<GrainDirectoryOptions>(directory =>
        {
            directory.CacheSize = 100_000;
            directory.RangeLeaseDuration = TimeSpan.FromSeconds(1);
        });
        // Dead hosts are noticed within a second or two.
        silo.Configure<ClusterMembershipOptions>(members =>
        {
            members.ProbeTimeout = TimeSpan.FromSeconds(1);
            members.NumMissedProbesLimit = 2;
            members.NumVotesForDeathDeclaration = 1;
            members.TableRefreshTimeout = TimeSpan.FromSeconds(5);
            members.IAmAliveTablePublishTimeout = TimeSpan.FromSeconds(5);
            // Turns off two checks that compare the hosts' own clocks. With them, a host whose clock is behind would look as if it had gone long ago, or had
            // been starting forever.
            members.SiloGenerationRetirementAge = null;
            members.EvictWhenMaxJoinAttemptTimeExceeded = false;
        });
    }

    /// <summary>Refuses other hosts: otherwise, any program on this machine could join as one, and do everything in every player's name.</summary>
    private static Task Refuse(ConnectionContext stranger)
    {
        stranger.Abort();
        return Task.CompletedTask;
    }

    private static int FreePort()
    {
        using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)socket.LocalEndPoint!).Port;
    }
}
