using System.Runtime.InteropServices;
using Draskel.Online;

// The relay as a program of its own: --port N, and --region CODE=ADDRESS:PORT for each region, this one first.
var port = RelaySettings.DefaultPort;
var regions = new List<Region>();
for (var i = 0; i < args.Length; i += 2)
{
    var value = i + 1 < args.Length ? args[i + 1] : "";
    if (args[i] == "--port" && int.TryParse(value, out port) && port is > 0 and < 65536) continue;
    if (args[i] == "--region" && value.Split('=', ':') is [var code, var address, var at] && ushort.TryParse(at, out var regionPort))
    {
        regions.Add(new Region(code, address, regionPort));
        continue;
    }

    Console.Error.WriteLine($"Can't read \"{args[i]} {value}\".");
    Console.Error.WriteLine("Usage: --port N [--region CODE=ADDRESS:PORT ...], this relay's own region first.");
    return 2;
}

try
{
    using var relay = Relay.Start(port, isPublic: true, [.. regions]);
    relay.Log = Console.Error.WriteLine;
    using var ended = new ManualResetEventSlim();
    using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
    using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
    Console.WriteLine($"The relay listens on port {relay.Port}. Ctrl+C ends it.");
    ended.Wait();
    return 0;

    void End(PosixSignalContext signal)
    {
        signal.Cancel = true;
        ended.Set();
    }
}
catch (IOException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
