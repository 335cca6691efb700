using System.ComponentModel;
using System.Diagnostics;

namespace Draskel.Online;

/// The server that the first game on a machine starts beside itself. It outlives the last one for as long as a raid waits for its players.
internal static class ServerProgram
{
    /// Its exit code.
    public const int PortIsTaken = 1;

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);
    private static readonly Lock Gate = new();
    private static Process? _program;
    private static long _startedAt;

    /// This game has started one, and it is still there.
    public static bool IsRunning
    {
        get { lock (Gate) return _program is { HasExited: false }; }
    }

    /// Harmless when another game starts one too: the first that takes the port stays.
    /// None: it ended a moment ago.
    public static Process? Start(BackendSettings settings, int port)
    {
        lock (Gate)
        {
            if (_program is { HasExited: false }) return _program;
            if (Stopwatch.GetElapsedTime(_startedAt) < Pause) return null;
            _startedAt = Stopwatch.GetTimestamp();
            try
            {
                var elders = settings.Addresses.Select(static address => address.Port).TakeWhile(other => other != port).SelectMany(static other => new[] { "--elder", $"{other}" });

                // Its own pipes: whoever reads what the game writes must not wait for the server as well.
                return _program = Process.Start(new ProcessStartInfo(settings.Program, ["--port", $"{port}", "--quit", "90", .. elders, .. settings.ProgramOptions])
                {
                    RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true, CreateNoWindow = true,
                });
            }
            catch (Win32Exception error)
            {
                throw new BackendUnreachableException($"The server \"{settings.Program}\" can't be started: {error.Message}", error);
            }
        }
    }
}
