using System.Data.Common;
using System.Globalization;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using Draskel.Backend;
using Draskel.Generation;
using Draskel.Online;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

const string usage = """
    The server behind friends, squads and raids, with a relay. Without any options it serves this machine.
    --address HOST         serves players from elsewhere too, who know it by that name
    --certificate FILE     proves to them that it is HOST: a PEM file with its key
    --database DATABASE    a file, or "Host=..." for PostgreSQL, which several hosts may share
    --inner ADDRESS        by which the other hosts reach this one, in a private network
    --port N               for players, 47810
    --relay N              for raids, 5055; 0 for none
    --region CODE          where this host stands
    --new-players N        may come from one address in a minute: 10, and from this machine any number
    --elder N              gives way to a server at this port of the same machine
    --quit SECONDS         ends after so long without any player; logs into a file beside the database
    --relay-for HOST       only a relay, at 5055 or --port N, for a server elsewhere: see docs/hosting.md
    Relays of their own prove themselves with the text in the environment variable DRASKEL_RELAY_KEY.

    """;

if (args is ["--help" or "-h"])
{
    Console.Write(usage);
    return 0;
}

if (args.Contains("--relay-for")) return await RelayProgram.Run(args);

var settings = new HostSettings { RelayKey = Environment.GetEnvironmentVariable("DRASKEL_RELAY_KEY") ?? "" };
for (var i = 0; i < args.Length; i += 2)
{
    var value = i + 1 < args.Length ? args[i + 1] : "";
    var isNumber = int.TryParse(value, NumberStyles.None, CultureInfo.InvariantCulture, out var number);
    var read = args[i] switch
    {
        "--address" => settings with { Address = value },
        "--certificate" => settings with { Certificate = value },
        "--database" => settings with { Database = value },
        "--inner" => settings with { InnerAddress = value },
        "--port" when isNumber => settings with { Port = number },
        "--relay" when isNumber => settings with { RelayPort = number },
        "--region" => settings with { Region = value },
        "--new-players" when isNumber => settings with { NewPlayers = number },
        "--elder" when isNumber => settings with { Elders = [.. settings.Elders, number] },
        "--quit" when isNumber => settings with { Quit = number },
        _ => null,
    };
    if (read == null || value == "")
    {
        Console.Error.WriteLine($"Can't read \"{string.Join(' ', args.Skip(i).Take(2))}\". --help lists all options.");
        return 2;
    }
    settings = read;
}

var isNew = !settings.IsStartedByGame && !settings.HasNeighbours && new FileInfo(settings.Database) is not { Exists: true, Length: > 0 };

// Looks for faults before the host starts, since a host that can't start logs pages about it.
var fault = Server.FindFault(settings);
if (fault == null && !settings.IsStartedByGame) fault = await FindDatabaseFault(settings);
if (fault != null)
{
    Console.Error.WriteLine(fault);
    return 2;    // a game takes 1 as a taken port, and tries the next one
}

if (Server.FindDoubt(settings) is { } weakness) Console.Error.WriteLine(weakness);

// Reads the raids' rules while the server starts. The first game on a machine needs the server's port soon, and doesn't wait for them. A server that is started
// by hand reads them before it asks another server to give up the port, which is free for a moment only.
var rules = Task.Run(SharedRaid.ReadRules);
if (!settings.IsStartedByGame)
{
    await rules;
    await DuplicateServerShutdown.Await(settings.Port, Console.WriteLine);
}

// While the program ends, errors from Orleans aren't logged: they aren't faults, but would look like a crash. Ctrl+C doesn't end a server that a game has
// started, only the game.
var isEnding = false;
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, _ => isEnding = !settings.IsStartedByGame);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, _ => isEnding = true);
try
{
    await using var server = await Server.Start(settings, rules, log =>
    {
        // Nobody reads the console of a server that a game has started, so it writes to a file.
        if (settings.IsStartedByGame) Console.SetOut(OpenLog(Path.ChangeExtension(settings.Database, "log")));
        log.AddSimpleConsole(line => line.SingleLine = true).SetMinimumLevel(LogLevel.Warning);
        // These sources warn at every start, fill pages when another host or the database is away, or log what their caller logs as well.
        log.AddFilter("Orleans", Tells(LogLevel.Error)).AddFilter("Microsoft.Extensions.Hosting", Tells(LogLevel.Warning))
            .AddFilter("Orleans.Runtime.GrainCallCancellationManager", LogLevel.None).AddFilter("Orleans.Runtime.GrainDirectory.ClientDirectory", LogLevel.None)
            .AddFilter("Polly", LogLevel.None).AddFilter("Orleans.Messaging", LogLevel.None);
    });
    using var closed = settings.IsStartedByGame ? null : PosixSignalRegistration.Create(PosixSignal.SIGHUP, signal =>
    {
        isEnding = true;
        signal.Cancel = true;
        server.Lifetime.StopApplication();
        server.Lifetime.ApplicationStopped.WaitHandle.WaitOne();    // Windows ends the program when this returns
    });
    if (settings.HasNeighbours) server.Lifetime.ApplicationStopping.Register(() => _ = LeaveNeighbours());
    if (!settings.IsStartedByGame) Console.WriteLine($"The server listens on port {settings.Port}. Ctrl+C ends it.");

    // Says so if the database is new: with a wrong file name, or as another user of this machine, all players would get new accounts without notice.
    if (isNew) Console.WriteLine($"Nobody has played here yet: {settings.Database} is new.");
    if (await new Region(settings.Region, settings.Address, settings.RelayPort).FindFault() is { } doubt) Console.Error.WriteLine(doubt);
    await server.WaitForShutdownAsync();
    return 0;
}
catch (OperationCanceledException) when (isEnding)
{
    return 0;
}
catch (SocketException error) when (error.SocketErrorCode is SocketError.AddressAlreadyInUse or SocketError.AccessDenied)
{
    var isForRoot = error.SocketErrorCode == SocketError.AccessDenied && !OperatingSystem.IsWindows();
    Console.Error.WriteLine($"Port {settings.Port} is {(isForRoot ? "only for root" : "taken")}. Choose another one with --port.");
    return 1;
}

Func<LogLevel, bool> Tells(LogLevel least) => level => level >= least && !isEnding;

// Ends the program when Orleans doesn't: with a database that is away, it would wait two minutes to sign off there. Players know by now that this host ends,
// and the other hosts notice it by themselves.
static async Task LeaveNeighbours()
{
    await Task.Delay(TimeSpan.FromSeconds(10));
    Console.Error.WriteLine("The database doesn't answer. This host ends without it.");
    Environment.Exit(0);
}

static TextWriter OpenLog(string file)
{
    try
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        return new StreamWriter(file) { AutoFlush = true };
    }
    catch (Exception error) when (error is IOException or UnauthorizedAccessException)
    {
        return TextWriter.Null;
    }
}

static async Task<string?> FindDatabaseFault(HostSettings settings)
{
    try
    {
        if (File.Exists(settings.Database) && !LocalDatabase.IsSound(settings.Database))
        {
            return $"{settings.Database} is damaged. If you have put a copy in its place, delete {settings.Database}-wal and {settings.Database}-shm. Else start with a copy.";
        }
        await using var store = new Store(settings.Database);

        // SQLite also opens files that it can only read, and new players couldn't log in then. This changes nothing, but fails for such a file.
        await store.Write("DELETE FROM account WHERE false");
        return null;
    }
    catch (ArgumentException error)
    {
        // Without the text itself: it may hold a password.
        return $"Can't read the text after --database: {error.Message}";
    }
    catch (Exception error) when (error is DbException or IOException or UnauthorizedAccessException)
    {
        var cure = settings.HasNeighbours ? "Check --database and PGPASSWORD, and whether the database and its owner were made."
            : $"Make {Environment.UserName} the owner of {settings.Database}* and of their folder, or choose another file with --database.";
        return $"The database doesn't answer ({error.Message}). {cure}";
    }
}
