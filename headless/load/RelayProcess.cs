using System.Diagnostics;
using System.Globalization;
using System.Numerics;
using System.Runtime.Versioning;
using Draskel.Online;

namespace Draskel.Headless.Load;

/// <summary>A relay in a process of its own. Where the system allows it, the relay runs on only some of the machine's cores.</summary>
internal sealed class RelayProcess : IDisposable
{
    private readonly Process _process;

    public RelayProcess(int cores)
    {
        _process = OperatingSystem.IsLinux() || OperatingSystem.IsWindows() ? StartOn(cores) : Start();

        // The first line of the relay's output names the free port that it has chosen.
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

    /// <summary>How many bytes of memory the relay uses.</summary>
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

        // Starts the relay on its own cores: a new process inherits the cores of this one. Then the simulated players, which run in this process, move to the
        // remaining cores.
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
