using System.Collections.Concurrent;
using System.Net;
using System.Net.Security;
using System.Net.WebSockets;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using System.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.DependencyInjection;

namespace Draskel.Backend.Tests;

/// <summary>How players and their server on another machine recognise each other, and what an attacker between them can do.</summary>
public sealed class ServerKeyTests : IDisposable
{
    private const string Secret = "Anna's secret", Former = "what older games said";

    private readonly string _folder = Directory.CreateTempSubdirectory("draskel-").FullName;
    private readonly IPAddress? _here = ConnectionLimitsTests.FindOwnAddress();

    [Fact]
    public async Task A_player_stays_who_he_is_while_his_server_moves_and_is_somebody_else_to_others()
    {
        SkipAlone();
        string id, relays;
        await using (var server = await Open("one", out var port))
        {
            relays = await ReadSecretOfRelays(server);
            id = await Enter($"ws://{_here}:{port}");
            Assert.Equal(id, await Enter($"ws://127.0.0.1:{port}"));    // on the same machine there is no certificate
            var error = await Assert.ThrowsAsync<BackendUnreachableException>(() => Enter($"wss://{_here}:{port}"));
            Assert.IsType<AuthenticationException>(error.GetBaseException());
        }
        await using (var server = await Open("one", out var port))
        {
            Assert.Equal(id, await Enter($"ws://{_here}:{port}"));
            Assert.Equal(relays, await ReadSecretOfRelays(server));    // so the next relay can notify players whose raid has ended with the last one
        }

        await using var one = new Store(Path.Combine(_folder, "one"));
        await using (await Open("other", out var port)) await Enter($"ws://{_here}:{port}");
        await using var other = new Store(Path.Combine(_folder, "other"));
        Assert.NotEqual(Assert.Single(await ReadIds(one)), Assert.Single(await ReadIds(other)));

        static Task<string> ReadSecretOfRelays(WebApplication server) => server.Services.GetRequiredService<ServerKey>().ReadSecretOfRelays();
    }

    [Theory]
    [InlineData(false)]    // the attacker shows the proof of the true server
    [InlineData(true)]    // the attacker has a key, as a server of his own
    public async Task Whoever_stands_in_between_gets_into_nobodys_account(bool hasKey)
    {
        SkipAlone();
        await using var server = await Open("one", out var port);
        var accounts = server.Services.GetRequiredService<Accounts>();
        var old = await accounts.Login(Former, true, IPAddress.Loopback, () => true);
        var known = await Enter($"ws://{_here}:{port}");
        var heard = new ConcurrentQueue<string>();
        await using (var between = await StandBefore(new($"ws://127.0.0.1:{port}"), hasKey, heard))
        {
            var login = Enter($"ws://{_here}:{new Uri(between.Urls.Single()).Port}", Former);
            if (hasKey) await login;
            else await Assert.ThrowsAsync<BackendUnreachableException>(() => login);
        }
        Assert.Equal(hasKey, heard.TryDequeue(out var id));
        if (hasKey) Assert.DoesNotContain(id, (string[])[known, old.Id]);
    }

    /// <summary>An attacker could try to pass for the player's server by a redirect, or by a trusted certificate for another name.</summary>
    [Fact]
    public async Task Whoever_is_on_the_way_can_not_say_who_the_server_is()
    {
        SkipAlone();
        using var certificate = new Certificate(file: "").Read().TargetCertificate;
        await using (await Open("his", out var his))
        await using (var between = await OpenDoor(certificate, context => Task.Run(() => context.Response.Redirect($"https://{_here}:{his}/"))))
            await Assert.ThrowsAsync<BackendUnreachableException>(() => Enter($"ws://{_here}:{new Uri(between.Urls.Single()).Port}"));
        await using var heard = new Store(Path.Combine(_folder, "his"));
        Assert.Empty(await ReadIds(heard));

        Assert.Throws<AuthenticationException>(() => Identify(takesAny: true));
        Assert.Equal("host", Identify(takesAny: false));

        string? Identify(bool takesAny)
        {
            var shown = new ServerCertificate(takesAny);
            Assert.True(shown.Check(this, certificate, null, SslPolicyErrors.None));
            return shown.Identify("", "host");
        }
    }

    /// <summary>A game closes the connection if it can't read the server's message. Otherwise, it would wait for an answer that never comes.</summary>
    [Theory]
    [InlineData("""{"n":1,"r":{}}""")]
    [InlineData("""{"n":1.5,"r":{}}""")]
    [InlineData("""{"ev":"Party"}""")]
    public async Task A_server_that_nobody_can_read_ends_its_line(string words)
    {
        await using var server = await OpenDoor(null, async context =>
        {
            using var player = await context.WebSockets.AcceptWebSocketAsync();
            await player.ReceiveAsync(new byte[4096], CancellationToken.None);
            await player.SendAsync(Encoding.UTF8.GetBytes(words), WebSocketMessageType.Text, true, CancellationToken.None);
            await player.ReceiveAsync(new byte[4096], CancellationToken.None);
        });
        var error = await Assert.ThrowsAsync<BackendUnreachableException>(() => Enter($"ws://127.0.0.1:{new Uri(server.Urls.Single()).Port}").WaitAsync(TwoHosts.LongEnough));
        Assert.Contains("broke", error.Message);
    }

    /// <summary>A key of an unknown kind must not cause an error. Otherwise, the game would never come back to its server.</summary>
    [Fact]
    public void A_proof_with_a_key_of_a_kind_that_this_machine_lacks_is_none()
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var name = key.ExportSubjectPublicKeyInfo();
        name[22] = 0x7f;    // the curve
        Assert.Null(ServerProof.Read($"{Convert.ToBase64String(name)} AAAA", ServerProof.NoCertificate));
    }

    /// <summary>An old server on this machine may have been left behind by an older game, and ends soon. Old servers elsewhere don't end by
    /// themselves.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_player_reads_that_the_server_is_older_than_his_game(bool isHere)
    {
        if (!isHere) SkipAlone();
        const string why = "The server is older than your game.";
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var certificate = isHere ? null : new Certificate(file: "").Read().TargetCertificate;
        await using var server = await OpenDoor(certificate, async context =>
        {
            context.Response.Headers[ServerProof.Header] = ServerProof.Write(key, ServerProof.Describe(certificate));
            using var player = await context.WebSockets.AcceptWebSocketAsync();
            await player.ReceiveAsync(new byte[4096], CancellationToken.None);
            await player.SendAsync(BackendProtocol.Answer(1, new Refusal(401, why, BackendProtocol.Protocol - 1)), WebSocketMessageType.Text, true, CancellationToken.None);
        });

        // A busy machine may need longer until the answer arrives.
        Exception? error = null;
        for (var patience = TimeSpan.FromSeconds(1); error is not BackendException && patience < TwoHosts.LongEnough; patience *= 5)
        {
            using var game = new BackendClient(new()
            {
                Address = new($"ws://{(isHere ? "127.0.0.1" : _here)}:{new Uri(server.Urls.Single()).Port}"), Program = "the server beside the game",
                Patience = isHere ? patience : TwoHosts.LongEnough,
            });
            error = await Record.ExceptionAsync(() => game.Login(Secret).WaitAsync(TwoHosts.LongEnough));
        }

        Assert.Equal(why, error!.Message);
    }

    [Fact]
    public async Task An_account_from_older_games_goes_over_once_to_who_had_it()
    {
        await using var store = new Store(Path.Combine(_folder, "players"));
        var accounts = new Accounts(store);
        Task<User> LogIn(string id) => accounts.Login(id, true, IPAddress.Loopback, () => true);
        var anna = await LogIn(Former);
        var hash = Assert.Single(await ReadIds(store));

        // A thief of the players' file doesn't get Anna's account. Neither does another server to which she has shown her former id.
        foreach (var stolen in new[] { new FormerId(hash[..8], ""), FormerId.Hide(hash, "here", "the thief's id"), FormerId.Hide(Former, "elsewhere", "the thief's id") })
            await accounts.TakeOver(stolen with { Beginning = hash[..8] }, "the thief's id", ["here"]);
        Assert.NotEqual(anna.Id, (await LogIn("the thief's id")).Id);

        await accounts.TakeOver(FormerId.Hide(Former, "here", "her new id"), "her new id", ["its key", "here"]);
        Assert.Equal(anna, await LogIn("her new id"));
        Assert.NotEqual(anna.Id, (await LogIn(Former)).Id);

        // `Beginning` holds the first characters of the former id's hash, by which the server finds the account. If they are too few or malformed, the server
        // refuses them: otherwise, it would search through all its accounts.
        Assert.True(FormerId.Hide(Former, "here", "her new id").IsSound);
        Assert.All((FormerId[])[new("", ""), new("        ", ""), new(hash[..8], new('A', 10_000))], former => Assert.False(former.IsSound));

        // The former id is worth nothing any more, even to a person who knows it.
        await accounts.TakeOver(FormerId.Hide(Former, "here", "the thief's other id"), "the thief's other id", ["here"]);
        Assert.NotEqual(anna.Id, (await LogIn("the thief's other id")).Id);
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private void SkipAlone() => Assert.SkipWhen(_here == null, "This machine has no address by which others could reach it.");

    private Task<WebApplication> Open(string database, out int port)
    {
        port = ServerProgramTests.FreePort();
        return Server.Start(new() { Port = port, Database = Path.Combine(_folder, database), RelayPort = 0, Address = "here" }, NoRaids.Rules);
    }

    private static async Task<string> Enter(string address, string? former = null)
    {
        using var player = new BackendClient(new() { Address = new(address), Patience = TwoHosts.LongEnough, FormerId = former });
        return (await player.Login(Secret)).UserId;
    }

    private static Task<List<string>> ReadIds(Store store) => store.Read("SELECT device FROM account", row => row.GetString(0));

    /// <summary>An attacker's server, which stands between the player and the true server and passes on his login. <c>hasKey</c>: it proves itself with a key
    /// of its own. False: it shows the true server's proof. <c>heard</c> gets the id of the account that the true server opens for this login.</summary>
    private static async Task<WebApplication> StandBefore(Uri server, bool hasKey, ConcurrentQueue<string> heard)
    {
        using var key = ECDsa.Create(ECCurve.NamedCurves.nistP256);
        var certificate = new Certificate(file: "").Read().TargetCertificate;
        var proof = ServerProof.Write(key, ServerProof.Describe(certificate));
        return await OpenDoor(certificate, async context =>
        {
            using var way = new ClientWebSocket();
            way.Options.CollectHttpResponseDetails = true;
            await way.ConnectAsync(server, CancellationToken.None);
            context.Response.Headers[ServerProof.Header] = hasKey ? proof : way.HttpResponseHeaders![ServerProof.Header].Single();
            using var player = await context.WebSockets.AcceptWebSocketAsync();
            var words = new byte[4096];
            var said = await player.ReceiveAsync(words, CancellationToken.None);
            if (said.MessageType == WebSocketMessageType.Close) return;
            await way.SendAsync(words.AsMemory(0, said.Count), WebSocketMessageType.Text, true, CancellationToken.None);
            var answer = words.AsMemory(0, (await way.ReceiveAsync(words, CancellationToken.None)).Count);
            heard.Enqueue(JsonDocument.Parse(answer).RootElement.GetProperty("r").GetProperty("UserId").GetString()!);
            await player.SendAsync(answer, WebSocketMessageType.Text, true, CancellationToken.None);
        });
    }

    private static async Task<WebApplication> OpenDoor(X509Certificate2? certificate, RequestDelegate answer)
    {
        var builder = WebApplication.CreateEmptyBuilder(new());
        builder.WebHost.UseKestrelCore().UseKestrelHttpsConfiguration().ConfigureKestrel(kestrel => kestrel.Listen(IPAddress.Any, 0, listen =>
        {
            if (certificate != null) listen.UseHttps(certificate);
        }));
        var app = builder.Build();
        app.UseWebSockets();
        app.Run(answer);
        await app.StartAsync();
        return app;
    }
}
