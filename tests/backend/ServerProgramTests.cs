using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Security.Cryptography;
using System.Text;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;
using Microsoft.Data.Sqlite;

namespace Draskel.Backend.Tests;

/// <summary>The real server program, as games start it beside themselves. It uses the machine's clock, and not the one that other tests move. So these tests
/// can run at the same time as the others.</summary>
[Collection("programs")]
public sealed class ServerProgramTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("draskel-").FullName;
    private readonly BackendSettings _settings;

    public ServerProgramTests()
    {
        _settings = new()
        {
            Address = new($"ws://127.0.0.1:{FreePort()}"),
            Program = BackendSettings.ProgramBeside,
            Patience = TwoHosts.LongEnough,
            // The server stays while nobody plays. Otherwise, a slow client wouldn't find it any more.
            ProgramOptions = ["--database", Path.Combine(_folder, "players.db"), "--relay", "0", "--quit", "3600"],
        };
    }

    [Fact]
    public async Task The_first_game_starts_it_and_all_find_it_again_when_it_dies()
    {
        var settings = _settings with { ProgramOptions = [.. _settings.ProgramOptions[..^1], "5"] };
        using var anna = new BackendClient(settings);
        using var ben = new BackendClient(settings);
        var sessions = await Task.WhenAll(anna.Login("device of Anna"), ben.Login("device of Ben"));
        foreach (var (client, session) in new[] { anna, ben }.Zip(sessions)) await client.Socket.Open(session, true, TwoHosts.LongEnough, "en");
        var squad = await anna.Socket.CreateParty(true, 2);
        await ben.AddFriends([], [(await anna.ReadAccount()).User.Username]);
        await anna.AddFriends([sessions[1].UserId], []);
        await anna.Call(Procedure.RpcInvitePlayerToParty, $$"""{"playerId":"{{sessions[1].UserId}}","partyId":"{{squad.Id}}","version":""}""");
        await ben.Socket.JoinParty(squad.Id);
        var ticket = await anna.Socket.Search(squad.Id, "", 2, 9, new Dictionary<string, string>());
        Assert.False(ticket.AnybodyElse);    // nobody but the two of them: no use in waiting

        var together = new TaskCompletionSource();
        anna.Socket.PartyPresence += change => Tell(anna.Socket.IsConnected ? change.Joins : null);
        anna.Socket.Party += party => Tell(party.Presences);
        using (var server = Servers().Single())
        {
            if (!OperatingSystem.IsWindows())
            {
                // Ctrl+C in a terminal reaches a game and the server that it has started. The server goes on, since other players use it.
                using var interrupt = Process.Start("kill", ["-INT", $"{server.Id}"]);
                await interrupt.WaitForExitAsync();
                await anna.ReadAccount();
            }
            server.Kill();
        }

        await together.Task.WaitAsync(TwoHosts.LongEnough);
        Assert.Equal(sessions[0].UserId, (await anna.ReadAccount()).User.Id);
        Assert.NotEqual(sessions[0].Token, anna.Session!.Token);

        using var last = Servers().Single();
        anna.Dispose();
        ben.Dispose();
        Assert.True(last.WaitForExit(TwoHosts.LongEnough), "The server stays although nobody plays.");

        void Tell(IReadOnlyList<Presence>? members)
        {
            if (members?.Any(member => member.UserId == sessions[1].UserId) == true) together.TrySetResult();
        }
    }

    [Fact]
    public async Task Whoever_has_just_asked_for_a_squad_gets_one_although_it_dies()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Nothing holds a program there.");
        using var anna = new BackendClient(_settings);
        await anna.Socket.Open(await anna.Login("device of Anna"), true, TwoHosts.LongEnough, "en");
        Task<Party> asked;
        using (var server = Servers().Single())
        {
            using var hold = Process.Start("kill", ["-STOP", $"{server.Id}"]);
            await hold.WaitForExitAsync();
            asked = anna.Socket.CreateParty(true, 2);
            server.Kill();
        }
        var squad = await asked.WaitAsync(TwoHosts.LongEnough);
        await anna.Socket.SendPartyData(squad.Id, OpcodeRequestLoadout, "");
    }

    [Theory]
    [InlineData(0)]      // the whole file
    [InlineData(100)]     // all but its header
    public async Task A_damaged_file_costs_accounts_but_nobody_his_game(int from)
    {
        var file = Path.Combine(_folder, "players.db");
        using (var anna = new BackendClient(_settings)) await anna.Login("device of Anna");
        using (var server = Servers().Single())
        {
            server.Kill();
            await server.WaitForExitAsync();
        }
        File.Delete($"{file}-wal");
        var bytes = File.ReadAllBytes(file);
        new Random(1).NextBytes(bytes.AsSpan(from));
        File.WriteAllBytes(file, bytes);

        using var again = new BackendClient(_settings);
        await again.Login("device of Anna");
        Assert.Equal(bytes, File.ReadAllBytes($"{file}.damaged"));

        // A person who starts a server by hand may have a copy of the damaged file. The server's message tells him to start with that copy.
        using var host = Process.Start(new ProcessStartInfo(BackendSettings.ProgramBeside, ["--database", $"{file}.damaged"]) { RedirectStandardError = true })!;
        Assert.Contains("Else start with a copy.", await host.StandardError.ReadToEndAsync().WaitAsync(TwoHosts.LongEnough));
    }

    /// <summary>On a disk that is nearly full, there is room for the file but not for its tables. Here, a table that is there already prevents the others.</summary>
    [Fact]
    public async Task Where_the_players_file_cant_get_its_tables_the_server_works_without_it()
    {
        var file = Path.Combine(_folder, "players.db");
        using (var connection = new SqliteConnection($"Data Source={file};Pooling=False"))
        {
            connection.Open();
            Sql.Run(connection, "CREATE TABLE account (id text)");
        }
        await using var store = LocalDatabase.Open(file);
        Assert.NotEqual("", await new ServerKey(store).ReadName());
    }

    /// <summary>Other users of the machine must not read the players' file: it holds the codes that make anybody a player's friend.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]    // created with another mode, so that others can read it
    public async Task Nobody_else_at_the_machine_can_read_the_players_file(bool isThereAlready)
    {
        if (OperatingSystem.IsWindows()) return;
        if (isThereAlready)
        {
            var old = Path.Combine(_folder, "players.db");
            File.WriteAllText(old, "");
            File.SetUnixFileMode(old, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.OtherRead);
        }
        using var anna = new BackendClient(_settings);
        await anna.Login("device of Anna");
        var files = Directory.GetFiles(_folder, "players.db*");
        Assert.Equal(3, files.Length);
        foreach (var file in files) Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file));
    }

    [Fact]
    public async Task An_older_one_makes_room_for_a_newer_games()
    {
        using (var old = new BackendClient(_settings)) await old.Login("device of Anna");
        using var server = Servers().Single();

        // Asks again and again, as games do: the server may not have noticed yet that the older game has gone.
        do await Ask();
        while (!server.WaitForExit(TimeSpan.FromSeconds(2)));

        async Task Ask()
        {
            using var newer = new ClientWebSocket();
            var greeting = """{"n":1,"op":"Login","a":{"DeviceId":"device of Ben","Create":true,"Game":"draskel","Protocol":99}}"""u8.ToArray();
            try
            {
                await newer.ConnectAsync(_settings.Address, CancellationToken.None);
                await newer.SendAsync(greeting, WebSocketMessageType.Text, true, CancellationToken.None);
                await newer.ReceiveAsync(greeting, CancellationToken.None);
            }
            catch (WebSocketException) { }    // the server is ending already
        }
    }

    /// <summary>A server may end because it is older than the game, or because nobody has played there for a while. Until its port is free, it breaks all new
    /// connections.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_game_waits_until_a_server_that_ends_has_made_room(bool isOlder)
    {
        using var anna = new BackendClient(_settings);
        using var older = new TcpListener(IPAddress.Loopback, _settings.Address.Port);
        older.Start();
        var login = anna.Login("device of Anna");
        using (var client = await older.AcceptTcpClientAsync()) await Refuse(client.GetStream(), isOlder);
        for (var times = 0; times < 3; times++) (await older.AcceptTcpClientAsync()).Close();
        older.Stop();
        Assert.NotNull(await login);
        using var server = Servers().Single();

        static async Task Refuse(NetworkStream stream, bool says)
        {
            var greeting = new byte[4096];
            var key = Encoding.ASCII.GetString(greeting, 0, await stream.ReadAsync(greeting)).Split("Sec-WebSocket-Key: ")[1].Split("\r\n")[0];
            var accepted = Convert.ToBase64String(SHA1.HashData(Encoding.ASCII.GetBytes($"{key}258EAFA5-E914-47DA-95CA-C5AB0DC85B11")));
            await stream.WriteAsync(Encoding.ASCII.GetBytes(
                $"HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {accepted}\r\n\r\n"));
            using var socket = WebSocket.CreateFromStream(stream, new WebSocketCreationOptions { IsServer = true });
            var heard = await socket.ReceiveAsync(greeting, CancellationToken.None);
            Assert.DoesNotContain(PlayerId.At("127.0.0.1", "device of Anna"), Encoding.UTF8.GetString(greeting, 0, heard.Count));    // anybody could listen there
            var refusal = BackendProtocol.Answer(1, new Refusal(401, "", BackendProtocol.Protocol - 1));
            if (says) await socket.SendAsync(refusal, WebSocketMessageType.Text, true, CancellationToken.None);
        }
    }

    [Theory]
    [InlineData("speaks something else")]
    [InlineData("lets nobody in")]
    public async Task It_moves_on_when_another_program_has_its_port_and_all_games_find_it_there(string stranger)
    {
        using var other = new Socket(SocketType.Stream, ProtocolType.Tcp);
        other.Bind(new IPEndPoint(IPAddress.Loopback, _settings.Address.Port));
        if (stranger == "speaks something else")
        {
            other.Listen();
            _ = Task.Run(async () =>
            {
                while (true) (await other.AcceptAsync()).Close();
            });
        }

        var settings = _settings with { OtherPorts = [FreePort(), FreePort()] };
        using var anna = new BackendClient(settings);
        var session = await anna.Login("device of Anna");
        other.Close();
        using var ben = new BackendClient(settings);
        await ben.Login("device of Ben");
        Assert.Equal(session.UserId, Assert.Single(await ben.ReadUsers(session.UserId)).Id);
        using var server = Servers().Single();
    }

    /// <summary>A server that a game has started gives up its port for one that is started by hand. Otherwise, a player who has just played couldn't start a
    /// server for his friends, or they would look offline to him.</summary>
    [Fact]
    public async Task It_gives_way_to_one_that_is_started_by_hand_when_nobody_is_in_a_raid()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "Nothing ends a program there as Ctrl+C does.");
        var relay = ConnectionLimitsTests.FreeRelayPort();
        string[] options = ["--database", Path.Combine(_folder, "players.db"), "--relay", $"{relay}"];
        using var game = new BackendClient(_settings with { ProgramOptions = [.. options, "--quit", "3600"] });
        var session = await game.Login("device of Ben");
        await game.Socket.Open(session, true, TwoHosts.LongEnough, "en");
        await using var anna = new TestPlayer(_settings.Address, "device of Anna");
        await anna.Login("Anna");
        var content = GameContent.Read(Path.Combine(Path.GetDirectoryName(_settings.Program)!, "content"), new DraskelGame(), typeof(PlayData).Assembly);
        Process host;
        using (var raid = new RelayRegistrationTests.Visitor(await anna.FindRelay("private_1", ""), anna, "private_1", SharedRaid.HashOf(content.Assets)))
        {
            Assert.Equal("inside", await raid.Answer());
            host = Process.Start(new ProcessStartInfo(_settings.Program, ["--port", $"{_settings.Address.Port}", .. options])
                { RedirectStandardOutput = true, RedirectStandardError = true })!;
            Assert.Contains("raid", await host.StandardOutput.ReadLineAsync().WaitAsync(TwoHosts.LongEnough));
            Assert.Equal(2, Servers().Length);
        }
        Assert.Contains("listens", await host.StandardOutput.ReadLineAsync().WaitAsync(TwoHosts.LongEnough));

        // All games connect to the new server.
        await TwoHosts.Until(() => Task.FromResult(game.Socket.IsConnected && anna.Socket.IsConnected && Servers().Length == 1));
        Assert.Single(await anna.Client.ReadUsers(session.UserId));
        game.Dispose();

        // Anything that the host logs now would look like a crash. Ctrl+C ends it in the same way, but programs in a shell's background don't get that signal.
        using var end = Process.Start("kill", [$"{host.Id}"]);
        Assert.Equal("", await host.StandardOutput.ReadToEndAsync() + await host.StandardError.ReadToEndAsync());
        await host.WaitForExitAsync();
        Assert.Equal(0, host.ExitCode);
    }

    /// <summary>A server gives way to another one at an earlier port. Otherwise, two games on one machine would stay on two servers after the first server was
    /// too busy to answer.</summary>
    [Fact]
    public async Task It_gives_way_to_one_at_an_earlier_port()
    {
        using var busy = new TcpListener(IPAddress.Loopback, _settings.Address.Port);
        busy.Start();
        _ = Task.Run(async () =>
        {
            while (true) (await busy.AcceptTcpClientAsync()).Close();
        });
        using var ben = new BackendClient(_settings with { OtherPorts = [FreePort()] });
        await ben.Socket.Open(await ben.Login("device of Ben"), true, TwoHosts.LongEnough, "en");
        using var later = Servers().Single();
        busy.Stop();
        using var first = Process.Start(new ProcessStartInfo(_settings.Program, ["--port", $"{_settings.Address.Port}", .. _settings.ProgramOptions])
            { RedirectStandardOutput = true });
        await later.WaitForExitAsync().WaitAsync(TwoHosts.LongEnough);
        await TwoHosts.Until(() => Task.FromResult(ben.Socket.IsConnected));
        Assert.Single(Servers());
    }

    [Fact]
    public async Task Each_user_of_a_machine_has_his_own_players_whoever_starts_first()
    {
        using var hers = Process.Start(new ProcessStartInfo(_settings.Program, ["--port", $"{_settings.Address.Port}", .. _settings.ProgramOptions])
            { RedirectStandardOutput = true });
        var asGuest = _settings with { Program = "" };
        var id = "";
        await TwoHosts.Until(async () =>
        {
            using var anna = new BackendClient(asGuest);
            try { id = (await anna.Login("device of Anna")).UserId; }
            catch (BackendUnreachableException) { }    // it isn't there yet
            return id != "";
        });

        var file = Path.Combine(_folder, "Ben's.db");
        var his = _settings with { OtherPorts = [FreePort(), FreePort()], PlayersFile = file, ProgramOptions = ["--database", file, "--relay", "0", "--quit", "3600"] };
        using var ben = new BackendClient(his);
        var session = await ben.Login("device of Ben");
        using var window = new BackendClient(his);
        await window.Login("device of his second window");
        Assert.Equal([session.UserId], (await window.ReadUsers(session.UserId, id)).Select(static user => user.Id));

        // A game that names the server's address joins it, whoever has started it.
        using var guest = new BackendClient(asGuest);
        await guest.Login("device of Ben");
        Assert.Single(await guest.ReadUsers(id));
    }

    /// <summary>Once, a player who had edited the designers' data and started his game again got into no raid until the server of his last game had
    /// ended.</summary>
    [Fact]
    public async Task It_ends_for_a_game_with_other_data_as_soon_as_nobody_plays_there()
    {
        using var hers = Process.Start(new ProcessStartInfo(_settings.Program, ["--port", $"{_settings.Address.Port}", .. _settings.ProgramOptions])
            { RedirectStandardOutput = true })!;
        var (asGuest, his) = (_settings with { Program = "" }, _settings with { Rules = static () => 1 });
        var anna = new BackendClient(asGuest);
        await TwoHosts.Until(async () =>
        {
            try
            {
                await anna.Login("device of Anna");
                return true;
            }
            catch (BackendUnreachableException)
            {
                // The server is still starting. Tries again with a new client.
                anna = new BackendClient(asGuest);
                return false;
            }
        });
        await LookIn();
        Assert.False(hers.HasExited);
        anna.Dispose();

        await TwoHosts.Until(async () =>
        {
            await LookIn();
            return hers.HasExited;
        });
        using var server = Servers().Single();

        async Task LookIn()
        {
            using var ben = new BackendClient(his);
            await ben.Login("device of Ben");
        }
    }

    [Fact]
    public async Task It_serves_players_without_a_place_for_its_files_or_its_usual_port_for_raids()
    {
        // The database's folder can't be created, since there is a file of that name.
        var file = Path.Combine(_folder, "file");
        File.WriteAllText(file, "");
        using var stranger = new Socket(SocketType.Dgram, ProtocolType.Udp);
        stranger.Bind(new IPEndPoint(IPAddress.Any, 0));
        var taken = ((IPEndPoint)stranger.LocalEndPoint!).Port;
        using var anna = new BackendClient(_settings with { ProgramOptions = ["--database", Path.Combine(file, "players.db"), "--relay", $"{taken}"] });
        await anna.Login("device of Anna");
        var relay = (await anna.FindRelay("private_room", "", Guid.NewGuid())).Relay;
        Assert.NotEqual(taken, relay.Port);
        Assert.NotEqual(0, relay.Port);
    }

    [Fact]
    public async Task Only_so_many_new_players_come_from_one_address()
    {
        var settings = _settings with { ProgramOptions = [.. _settings.ProgramOptions, "--new-players", "1"] };
        async Task<long> Enter(string device)
        {
            using var player = new BackendClient(settings);
            return await Answer.Of(player.Login(device));
        }

        // This server lets in three new players at once, and one more after each minute. A minute may end during these logins, but not two, so four players are
        // enough to use up the limit.
        for (var i = 0; i < 4; i++) _ = await Enter($"device of {i}");
        using var late = new BackendClient(settings);
        Assert.Equal(429, await Answer.Of(late.Login("device of Late")));
        Assert.Equal(0, await Enter("device of 0"));

        // The client that was refused can log in after a restart: the new server has forgotten how many new players came.
        foreach (var server in Servers())
        {
            server.Kill();
            await server.WaitForExitAsync();
        }
        Assert.Equal(0, await Answer.Of(late.Login("device of Late")));
    }

    /// <summary>Each connection is an open file, and a program that may open no more can't go on.</summary>
    [Fact]
    public async Task Lines_on_which_nobody_speaks_keep_players_out_for_a_moment_only()
    {
        if (OperatingSystem.IsWindows()) return;
        using var anna = new BackendClient(_settings with { Program = WithFiles(400) });

        // Anna stays connected, and asks the server something between the silent connections.
        await anna.Socket.Open(await anna.Login("device of Anna"), true, TwoHosts.LongEnough, "en");
        using var server = Servers().Single();
        var silent = new List<TcpClient>();
        for (var i = 0; i < 600; i++)
        {
            silent.Add(new());
            await silent[^1].ConnectAsync(IPAddress.Loopback, _settings.Address.Port);

            // Once Anna has her answer, the server has let in or refused all connections that were opened before.
            if (i % 20 == 0) await anna.ReadAccount();
        }
        foreach (var client in silent) await End(client);
        using var ben = new BackendClient(_settings);
        await ben.Login("device of Ben");
        Assert.False(server.HasExited);

        static async Task End(TcpClient client)
        {
            try { Assert.Equal(0, await client.GetStream().ReadAsync(new byte[1]).AsTask().WaitAsync(TwoHosts.LongEnough)); }
            catch (IOException) { }    // it was cut off
            client.Dispose();
        }
    }

    [Theory]
    [InlineData("--database", "Host=127.0.0.1;Port=1;Username=nobody", 1000, "--database")]
    [InlineData("--database", "Host=127.0.0.1;Usernme=nobody", 1000, "usernme")]
    [InlineData("--certificate", "no file", 1000, "PEM")]
    [InlineData("--certificate", "/dev/null", 1000, "PEM")]
    [InlineData("--inner", "192.0.2.1", 1000, "192.0.2.1")]    // an address that no machine has
    [InlineData("--port", "99999", 1000, "65535")]
    [InlineData("--relay", "99999", 1000, "65535")]
    [InlineData("--adress", "example.org", 1000, "--adress example.org")]
    [InlineData("--region", "here", 256, "ulimit -n")]    // it would run, but let nobody in
    public async Task Whoever_starts_a_host_that_could_serve_nobody_reads_in_one_line_what_to_do(string option, string value, int files, string cure)
    {
        Assert.SkipWhen(OperatingSystem.IsWindows() && (files < 400 || value == "/dev/null"), "Nothing limits open files there, and the file has another name.");
        string[] options = ["--port", $"{FreePort()}", "--relay", "0", "--database", Path.Combine(_folder, "players.db"), option, value];
        using var host = Process.Start(new ProcessStartInfo(WithFiles(files), options)
        {
            RedirectStandardError = true, RedirectStandardOutput = true,
        })!;
        var told = await host.StandardError.ReadToEndAsync() + await host.StandardOutput.ReadToEndAsync();
        Assert.Single(told.TrimEnd().Split('\n'));
        Assert.Contains(cure, told);
    }

    /// <summary>A host notifies its players when its window is closed. Otherwise, they would wait until their connections time out.</summary>
    [Fact]
    public async Task A_host_takes_its_leave_when_its_window_is_closed()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Only there a program can be told to hear that, whoever has started these tests.");
        string[] options = ["--default-signal=HUP", _settings.Program, "--port", $"{_settings.Address.Port}", .. _settings.ProgramOptions[..^2]];
        using var host = Process.Start(new ProcessStartInfo("env", options) { RedirectStandardOutput = true })!;
        Assert.Contains("listens", await host.StandardOutput.ReadLineAsync().WaitAsync(TwoHosts.LongEnough));
        using var close = Process.Start("kill", ["-HUP", $"{host.Id}"]);
        await host.WaitForExitAsync().WaitAsync(TwoHosts.LongEnough);
        Assert.Equal(0, host.ExitCode);
    }

    [Fact]
    public async Task A_host_whose_relay_key_can_be_guessed_says_so_and_goes_on()
    {
        string[] options = ["--port", $"{_settings.Address.Port}", .. _settings.ProgramOptions];
        using var host = Process.Start(new ProcessStartInfo(_settings.Program, options)
        {
            RedirectStandardError = true, RedirectStandardOutput = true, Environment = { ["DRASKEL_RELAY_KEY"] = "short" },
        })!;
        Assert.Contains("DRASKEL_RELAY_KEY", await host.StandardError.ReadLineAsync().WaitAsync(TwoHosts.LongEnough));
        await TwoHosts.Until(async () =>
        {
            using var anna = new BackendClient(_settings with { Program = "" });
            try { return await anna.Login("device of Anna") != null; }
            catch (BackendUnreachableException) { return false; }    // it isn't there yet
        });
    }

    public void Dispose()
    {
        foreach (var server in Servers())
        {
            server.Kill();
            server.WaitForExit();
        }
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>A script that starts the server so that it can open at most this many files.</summary>
    private string WithFiles(int most)
    {
        if (OperatingSystem.IsWindows()) return _settings.Program;    // nothing limits them there
        var program = Path.Combine(_folder, "with few files");
        File.WriteAllText(program, $"#!/bin/sh\nulimit -n {most}\nexec '{_settings.Program}' \"$@\"\n");
        File.SetUnixFileMode(program, UnixFileMode.UserRead | UnixFileMode.UserExecute);
        return program;
    }

    internal static int FreePort()
    {
        using var free = new Socket(SocketType.Stream, ProtocolType.Tcp);
        free.Bind(new IPEndPoint(IPAddress.Loopback, 0));
        return ((IPEndPoint)free.LocalEndPoint!).Port;
    }

    /// <summary>The servers that this test has started, and nobody else's.</summary>
    private Process[] Servers() =>
        [.. Process.GetProcessesByName("DraskelServer").Where(process => process.MainModule?.FileName == _settings.Program && IsOwn(process))];

    /// <summary>Whether this test has started the server: the tests may run twice at once. Only Linux can tell. Elsewhere, every server counts.</summary>
    private bool IsOwn(Process process)
    {
        if (!OperatingSystem.IsLinux()) return true;
        try { return File.ReadAllText($"/proc/{process.Id}/cmdline").Contains(_folder, StringComparison.Ordinal); }
        catch (IOException) { return false; }    // it has just ended
    }
}
