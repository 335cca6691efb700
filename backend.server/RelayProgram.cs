using System.Runtime.InteropServices;
using Draskel.Generation;
using Draskel.Online;

namespace Draskel.Backend;

/// <summary>Runs only a relay. <c>--relay-for HOST</c>: only players of the server HOST get in. <c>--relay-for nobody</c>: everybody gets in. <c>--port N</c>:
/// the relay's port, or 0 for any that is free. <c>--region CODE=ADDRESS:PORT</c>: one for each region, this relay's own first.</summary>
internal static class RelayProgram
{
    public static async Task<int> Run(string[] args)
    {
        var port = RelaySettings.DefaultPort;
        var regions = new List<Region>();
        Uri? server = null;
        for (var i = 0; i < args.Length; i += 2)
        {
            var value = i + 1 < args.Length ? args[i + 1] : "";
            if (args[i] == "--port" && int.TryParse(value, out port) && port is >= 0 and < 65536) continue;
            if (args[i] == "--relay-for" && (value == "nobody" || (server = BackendSettings.ParseAddress(value)) != null)) continue;
            if (args[i] == "--region" && value.Split('=', ':') is [var code, var address, var at] && ushort.TryParse(at, out var regionPort))
            {
                regions.Add(new Region(code, address, regionPort));
                continue;
            }

            Console.Error.WriteLine($"Can't read \"{args[i]} {value}\". A relay takes --relay-for HOST, --region CODE=ADDRESS:PORT and --port N.");
            return 2;
        }

        var key = Environment.GetEnvironmentVariable("DRASKEL_RELAY_KEY") ?? "";
        if (server != null && (key == "" || regions.Count == 0))
        {
            Console.Error.WriteLine("This relay needs a --region and the server's key in the environment variable DRASKEL_RELAY_KEY.");
            return 2;
        }

        // The relay shows its key to any server that answers, so it must be sure which one that is.
        if (server is { Scheme: "ws", IsLoopback: false })
        {
            Console.Error.WriteLine("A relay needs a server whose certificate this machine trusts: leave \"ws://\" out. Only on the server's own machine, ws://127.0.0.1 does.");
            return 2;
        }

        foreach (var region in regions)
        {
            if (await region.FindFault() is { } fault) Console.Error.WriteLine(fault);
        }

        try
        {
            using var registration = server == null ? null : new RelayRegistration(server, key);
            var rules = Task.FromResult(SharedRaid.ReadRules());
            using var relay = Relay.Start(rules, port, isPublic: true, registration == null ? null : registration.MayEnter, [.. regions]);
            relay.Log = Console.Error.WriteLine;
            _ = registration?.Announce(relay, regions[0]);
            using var ended = new ManualResetEventSlim();
            using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
            using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
            using var closed = PosixSignalRegistration.Create(PosixSignal.SIGHUP, End);
            Console.WriteLine($"The relay listens on port {relay.Port}. Ctrl+C ends it.");
            ended.Wait();
            return 0;

            void End(PosixSignalContext signal)
            {
                signal.Cancel = true;
                relay.Dispose();    // here, since Windows ends the program when this returns
                ended.Set();
            }
        }
        catch (IOException error)
        {
            Console.Error.WriteLine($"{error.Message} Choose another one with --port.");
            return 1;
        }
    }
}
