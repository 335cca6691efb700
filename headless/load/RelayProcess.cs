using System.Diagnostics;
using System.Globalization;

namespace Draskel.Headless.Load;

/// The relay as a program of its own, held on one core where the system can do that.
internal sealed class RelayProcess : IDisposable
{
    private readonly Process _process;

    public RelayProcess()
    {
        var program = Path.Combine(AppContext.BaseDirectory, "server", OperatingSystem.IsWindows() ? "DraskelServer.exe" : "DraskelServer");
        _process = Process.Start(new ProcessStartInfo(program, ["--relay-for", "nobody", "--port", "0"]) { RedirectStandardOutput = true })!;
        if (OperatingSystem.IsLinux() || OperatingSystem.IsWindows())
        {
            // The players stay off the relay's core. Not every program may use the machine's first one.
            using var players = Process.GetCurrentProcess();
            var (all, first) = (players.ProcessorAffinity, players.ProcessorAffinity & -players.ProcessorAffinity);
            _process.ProcessorAffinity = first;
            if (all != first) players.ProcessorAffinity = all & ~first;
        }

        // Its first line says which port was free.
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

    public void Dispose()
    {
        _process.Kill();
        _process.Dispose();
    }
}
