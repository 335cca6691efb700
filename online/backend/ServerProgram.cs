using System.ComponentModel;
using System.Diagnostics;

namespace Draskel.Online;

/// The server that the first game on a machine starts beside itself. It ends half a minute after the last one.
internal static class ServerProgram
{
    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);
    private static readonly Lock Gate = new();
    private static Process? _program;
    private static DateTime _startedAt;

    /// Harmless when another game starts one too: the first that takes the port stays.
    public static void Start(BackendSettings settings)
    {
        lock (Gate)
        {
            if (_program is { HasExited: false } || DateTime.UtcNow - _startedAt < Pause) return;
            _startedAt = DateTime.UtcNow;
            try
            {
                // Its own pipes: whoever reads what the game writes must not wait for the server as well.
                _program = Process.Start(new ProcessStartInfo(settings.Program, ["--port", $"{settings.Address.Port}", "--quit", "30", .. settings.ProgramOptions])
                {
                    RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true, CreateNoWindow = true,
                });
            }
            catch (Win32Exception error)
            {
                throw new BackendUnreachable($"The server \"{settings.Program}\" can't be started: {error.Message}", error);
            }
        }
    }
}
