using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using System.Runtime.Versioning;
using Draskel.Online;

namespace Draskel.Headless.Load;

/// <summary>The relay as a program of its own, held on some of the machine's cores where the system can do that.</summary>
internal sealed class RelayProcess : IDisposable
{
    private readonly Process _process;

    public RelayProcess(int cores)
    {
        _process = OperatingSystem.IsLinux() || OperatingSystem.IsWindows() ? StartOn(cores) : Start();

        // The first line of its output names the port that it has found free.
        var line = _process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The relay doesn't start.");
        Port = int.Parse([.. line.Where(char.IsAsciiDigit)], CultureInfo.InvariantCulture);
    }

    public int Port { get; }

    public TimeSpan ProcessorTime
    {
        get
        {
            _process.Refresh();
            return _process.TotalProcessorTime;
        }
    }

    /// <summary>In bytes.</summary>
    public long Memory
    {
        get
        {
            _process.Refresh();
            return _process.WorkingSet64;
        }
    }

    [SupportedOSPlatform("linux"), SupportedOSPlatform("windows")]
    private static Process StartOn(int cores)
    {
        using var players = Process.GetCurrentProcess();
        var all = players.ProcessorAffinity;
        var relays = all;
        while (BitOperations.PopCount((ulong)relays) > cores) relays &= relays - 1;

        // A new program inherits this one's cores and sees no others. Once the relay has started, the players move to the remaining cores.
        players.ProcessorAffinity = relays;
        var relay = Start();
        players.ProcessorAffinity = relays == all ? all : all & ~relays;
        return relay;
    }

    private static Process Start() =>
        Process.Start(new ProcessStartInfo(BackendSettings.ProgramBeside, ["--relay-for", "nobody", "--port", "0"]) { RedirectStandardOutput = true })!;

    public void Dispose()
    {
        _process.Kill();
        _process.Dispose();
    }
}
