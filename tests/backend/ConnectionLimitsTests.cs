using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;
using Microsoft.Extensions.Time.Testing;
using Orleans.Configuration;

namespace Draskel.Backend.Tests;

public class ConnectionLimitsTests
{
    private readonly FakeTimeProvider _clock = new();

    private static AcceptedConnection Player(string from) => new(IPAddress.Parse(from)) { IsKnown = true };

    [Theory]
    [InlineData("203.0.113.7", "203.0.113.7", "203.0.113.8", 200)]
    [InlineData("2001:db8::1", "2001:db8::2", "2001:db8:0:1::1", 200)]    // one customer has all of these addresses
    [InlineData("127.0.0.1", "127.0.0.1", null, 300)]    // only the limit for all connections counts
    public void Nobody_takes_all_lines(string one, string alike, string? other, int expected)
    {
        var limits = new ConnectionLimits(most: 300, _clock);
        var inside = Enumerable.Range(0, 500).Select(i => Player(i % 2 == 0 ? one : alike)).Where(limits.Enter).ToArray();
        Assert.Equal(expected, inside.Length);
        if (other != null) Assert.Equal(100, Enumerable.Range(0, 500).Count(_ => limits.Enter(Player(other))));
        limits.Leave(inside[0]);
        Assert.True(limits.Enter(Player(alike)));
        Assert.False(limits.Enter(Player(alike)));
    }

    [Fact]
    public void A_whole_school_may_play()
    {
        var limits = new ConnectionLimits(most: 4000, _clock);
        AcceptedConnection[] connections = [.. Enumerable.Range(0, 1200).Select(i => i < 300 ? new AcceptedConnection(IPAddress.Parse("203.0.113.7")) : Player("203.0.113.7"))];
        Assert.All(connections[..1000], connection => Assert.True(limits.Enter(connection)));
        Assert.False(limits.Enter(connections[1000]));    // each connection gets its time to log in
        _clock.Advance(Subnet.TimeToSpeak);
        Assert.All(connections[1000..], connection => Assert.True(limits.Enter(connection)));
        Assert.Equal(100, Enumerable.Range(0, 300).Count(_ => limits.Enter(Player("203.0.113.7"))));
    }

    [Fact]
    public void A_school_class_starts_together_and_nobody_makes_thousands_of_players()
    {
        var newPlayerLimit = new NewPlayerLimit(new(), _clock);
        int Count(string from) => Enumerable.Range(0, 1000).Count(_ => newPlayerLimit.MayCome(IPAddress.Parse(from)));

        Assert.Equal((30, 30), (Count("203.0.113.7"), Count("203.0.113.8")));
        _clock.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal(10, Count("203.0.113.7"));
        _clock.Advance(TimeSpan.FromDays(1));
        Assert.Equal((30, 1000), (Count("203.0.113.7"), Count("127.0.0.1")));
    }

    /// <summary>The refusal has to say that the server takes no new players. A player who is only asked to wait would try again forever.</summary>
    [Theory]
    [InlineData("203.0.113.7")]
    [InlineData("127.0.0.1")]
    public void A_server_that_takes_no_new_players_says_so(string from)
    {
        var refusal = Assert.Throws<Refused>(() => new NewPlayerLimit(new() { NewPlayers = 0 }, _clock).MayCome(IPAddress.Parse(from)));
        Assert.Equal((403, "This server takes no new players."), (refusal.Code, refusal.Message));
    }

    /// <summary>One person can open any number of connections and send nothing. These have to make room for new ones.</summary>
    [Theory]
    [InlineData(1, "203.0.113.0")]    // from the same network
    [InlineData(3, "198.51.100.1")]    // from anywhere, until all places are taken
    public void Whoever_says_nothing_goes_for_the_next_one(int networks, string newcomer)
    {
        var (limits, gone) = (new ConnectionLimits(most: 300, _clock), new List<int>());
        var players = Enumerable.Range(0, 50).Select(_ => Player("203.0.113.0")).ToArray();
        Assert.All(players, player => Assert.True(limits.Enter(player)));
        for (var i = 0; i < 1000; i++)
        {
            var number = i;
            _clock.Advance(Subnet.TimeToSpeak / 100);
            AcceptedConnection? silent = null;
            silent = new(IPAddress.Parse($"203.0.113.{i % networks}"), () =>
            {
                gone.Add(number);
                limits.Leave(silent!);    // as each connection does when it ends
            });
            Assert.True(limits.Enter(silent));
        }
        Assert.Equal(networks == 1 ? 850 : 750, gone.Count);
        if (networks == 1) Assert.Equal(Enumerable.Range(0, 850), gone);

        _clock.Advance(Subnet.TimeToSpeak);
        Assert.All(Enumerable.Range(0, 100), _ => Assert.True(limits.Enter(Player(newcomer))));
        foreach (var player in players) limits.Leave(player);
        Assert.All(Enumerable.Range(0, 50), _ => Assert.True(limits.Enter(Player(newcomer))));
    }

    /// <summary>One network has many connections that were opened just now and can't be closed yet. So older silent connections from another network have to
    /// make room.</summary>
    [Fact]
    public void Whoever_has_said_nothing_for_long_goes_though_others_have_more_lines()
    {
        var limits = new ConnectionLimits(most: 300, _clock);
        Assert.All(Enumerable.Range(0, 110), _ => Assert.True(limits.Enter(new(IPAddress.Parse("203.0.113.1")))));
        _clock.Advance(Subnet.TimeToSpeak);
        Assert.All(Enumerable.Range(0, 190), _ => Assert.True(limits.Enter(new(IPAddress.Parse("203.0.113.2")))));
        Assert.Equal(110, Enumerable.Range(0, 150).Count(_ => limits.Enter(Player("198.51.100.1"))));
    }

    [Fact]
    public async Task Silent_lines_keep_nobody_behind_their_address_off_the_server()
    {
        var here = FindOwnAddress();
        Assert.SkipWhen(here == null, "This machine has no address by which others could reach it.");
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        var settings = new HostSettings { Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = 0, Address = "here" };
        var silent = new List<TcpClient>();
        await using (await Server.Start(settings, NoRaids.Rules))
        {
            var address = new Uri($"ws://{here}:{settings.Port}");
            await using var anna = new TestPlayer(address, "device of Anna");
            await anna.Login("Anna");
            for (var i = 0; i < 250; i++)
            {
                silent.Add(new TcpClient());
                await silent[^1].ConnectAsync(here, settings.Port);
            }
            await using var ben = new TestPlayer(address, "device of Ben");
            await ben.Login("Benn");
            Assert.Empty(await anna.HearAll());    // she is still connected
        }
        silent.ForEach(client => client.Dispose());
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>A host that has no neighbours lets no other host join. Otherwise, any user of its machine could start one and join.</summary>
    [Fact]
    public async Task A_host_without_neighbours_lets_none_join()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        var settings = new HostSettings { Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = 0 };
        await using (var server = await Server.Start(settings, NoRaids.Rules))
        {
            var inner = server.Services.GetRequiredService<ILocalSiloDetails>().SiloAddress.Endpoint;
            using var neighbour = new HostBuilder().UseOrleans(silo => silo
                .UseLocalhostClustering(ServerProgramTests.FreePort(), 0, inner, "draskel", "draskel")
                .Configure<ClusterMembershipOptions>(members => members.MaxJoinAttemptTime = TimeSpan.FromSeconds(1))).Build();
            await Assert.ThrowsAnyAsync<Exception>(() => neighbour.StartAsync());
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>An encrypted connection must not use HTTP/2, which would carry a hundred sockets that are counted as one. The server also has to send the
    /// intermediate certificates, which link its own certificate to the authority that players' machines know.</summary>
    [Fact]
    public async Task A_secret_line_carries_one_socket_and_shows_all_who_vouch_for_it()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        using var known = Certify("CN=known to all");
        using var between = Certify("CN=in between", known);
        using var own = Certify("CN=localhost", between);
        var certificate = Path.Combine(folder, "host.pem");
        await File.WriteAllLinesAsync(certificate, [own.ExportCertificatePem(), between.ExportCertificatePem(), own.GetECDsaPrivateKey()!.ExportPkcs8PrivateKeyPem()]);
        var settings = new HostSettings { Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = 0, Certificate = certificate };
        await using (await Server.Start(settings, NoRaids.Rules))
        {
            using var client = new TcpClient();
            await client.ConnectAsync(IPAddress.Loopback, settings.Port);
            await using var secret = new SslStream(client.GetStream());
            await secret.AuthenticateAsClientAsync(new SslClientAuthenticationOptions
            {
                TargetHost = "localhost",
                ApplicationProtocols = [SslApplicationProtocol.Http2, SslApplicationProtocol.Http11],
                CertificateChainPolicy = new() { TrustMode = X509ChainTrustMode.CustomRootTrust, CustomTrustStore = { known }, RevocationMode = X509RevocationMode.NoCheck },
            });
            Assert.Equal(SslApplicationProtocol.Http11, secret.NegotiatedApplicationProtocol);
        }
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>The server has to use a renewed certificate without a restart, which would end all raids. Players may connect by IPv4 or IPv6.</summary>
    [Fact]
    public async Task A_renewed_certificate_is_shown_to_whoever_comes_next()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        var file = Path.Combine(folder, "host.pem");
        using var first = Certify("CN=first");
        using var second = Certify("CN=second");
        Write(first);
        var settings = new HostSettings
        {
            Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = 0, Certificate = file, Address = "here",
        };
        await using (await Server.Start(settings, NoRaids.Rules))
        {
            Assert.Equal("CN=first", await Greet(IPAddress.Loopback));
            await File.WriteAllTextAsync(file, second.ExportCertificatePem());    // its key isn't there yet
            Assert.Equal("CN=first", await Greet(IPAddress.Loopback));
            Write(second, by: first);
            Assert.Equal("CN=first", await Greet(IPAddress.Loopback));
            Write(second);
            Assert.Equal("CN=second", await Greet(Socket.OSSupportsIPv6 ? IPAddress.IPv6Loopback : IPAddress.Loopback));
        }
        Directory.Delete(folder, recursive: true);

        // Writes a certificate and a private key into the file. `by`: the certificate to which the key belongs. Null: the same one.
        void Write(X509Certificate2 certificate, X509Certificate2? by = null) =>
            File.WriteAllLines(file, [certificate.ExportCertificatePem(), (by ?? certificate).GetECDsaPrivateKey()!.ExportPkcs8PrivateKeyPem()]);

        async Task<string> Greet(IPAddress address)
        {
            using var client = new TcpClient(address.AddressFamily);
            await client.ConnectAsync(address, settings.Port);
            await using var secret = new SslStream(client.GetStream(), false, static (_, _, _, _) => true);
            await secret.AuthenticateAsClientAsync("here");
            return secret.RemoteCertificate!.Subject;
        }
    }

    [Theory]
    [InlineData(6, 1)]
    [InlineData(30, 0)]
    public void A_host_reads_once_that_his_certificate_ends_soon(int days, int lines)
    {
        var file = Path.GetTempFileName();
        using var known = Certify("CN=localhost", days: days);
        File.WriteAllLines(file, [known.ExportCertificatePem(), known.GetECDsaPrivateKey()!.ExportPkcs8PrivateKeyPem()]);
        var told = new Told();
        var certificate = new Certificate(file, told);
        for (var player = 0; player < 3; player++) certificate.Read();
        Assert.Equal(lines, told.Count);
        File.Delete(file);
    }

    /// <summary>Many routers don't let players inside a house reach its server by the name that it has outside.</summary>
    [Fact]
    public async Task Whoever_has_reached_a_server_finds_its_relay_there()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        var settings = new HostSettings
        {
            Port = ServerProgramTests.FreePort(), Database = Path.Combine(folder, "players.db"), RelayPort = FreeRelayPort(), Address = "outside.invalid",
        };
        await using (await Server.Start(settings, NoRaids.Rules))
        {
            await using var anna = new TestPlayer(new($"ws://127.0.0.1:{settings.Port}"), "device of Anna");
            await anna.Login("Anna");
            await TwoHosts.Until(async () => (await anna.FindRelay("private_1", "")).Relay.Address == "127.0.0.1");
        }
        Directory.Delete(folder, recursive: true);
    }

    internal static int FreeRelayPort()
    {
        using var free = new Socket(SocketType.Dgram, ProtocolType.Udp);
        free.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)free.LocalEndPoint!).Port;
    }

    private static X509Certificate2 Certify(string name, X509Certificate2? by = null, int days = 1)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var (request, now) = (new CertificateRequest(name, key, HashAlgorithmName.SHA256), DateTimeOffset.UtcNow);
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(name != "CN=localhost", false, 0, true));
        if (by == null) return request.CreateSelfSigned(now.AddDays(-1), now.AddDays(days));
        using var signed = request.Create(by, by.NotBefore, by.NotAfter, [1]);
        return signed.CopyWithPrivateKey(key);
    }

    private sealed class Told : List<string>, ILogger
    {
        public IDisposable? BeginScope<TState>(TState state) where TState : notnull => null;
        public bool IsEnabled(LogLevel level) => true;
        public void Log<TState>(LogLevel level, EventId id, TState state, Exception? error, Func<TState, Exception?, string> format) => Add(format(state, error));
    }

    /// <summary>The address by which others reach this machine. Looking up its host name could fail, or give only 127.0.0.1.</summary>
    internal static IPAddress? FindOwnAddress()
    {
        using var way = new Socket(AddressFamily.InterNetwork, SocketType.Dgram, ProtocolType.Udp);
        try { way.Connect(IPAddress.Parse("198.51.100.1"), 9); }    // this sends nothing
        catch (SocketException) { return null; }    // this machine has no network
        return ((IPEndPoint)way.LocalEndPoint!).Address;
    }
}
