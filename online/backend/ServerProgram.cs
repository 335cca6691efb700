using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Draskel.Online;

/// <summary>The server that the first game on a machine starts as a program of its own. It goes on for 90 seconds after the last player has gone: a raid may
/// still wait for players who come back.</summary>
internal static partial class ServerProgram
{
    /// <summary>The server's exit code when another program has its port.</summary>
    public const int PortIsTaken = 1;

    private const uint Inheritable = 1;

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(1);
    private static readonly Lock Gate = new();
    private static Process? _program;
    private static long _startedAt;

    /// <summary>Whether this game has started a server that still runs.</summary>
    public static bool IsRunning
    {
        get { lock (Gate) return _program is { HasExited: false }; }
    }

    /// <summary>Starts the server. If another game does the same at this moment, the server that takes the port first stays, and the other ends. Null: this
    /// game's last server was started less than a second ago, and has ended.</summary>
    public static Process? Start(BackendSettings settings, int port)
    {
        lock (Gate)
        {
            if (_program is { HasExited: false }) return _program;
            if (Stopwatch.GetElapsedTime(_startedAt) < Pause) return null;
            _startedAt = Stopwatch.GetTimestamp();
            try
            {
                var elders = settings.Addresses.Select(static address => address.Port).TakeWhile(other => other != port);
                string[] options =
                [
                    "--port", $"{port}", "--quit", "90", .. elders.SelectMany(static elder => new[] { "--elder", $"{elder}" }), .. settings.ProgramOptions,
                ];

                // The server gets input and output of its own. Otherwise, a program that reads the game's output would wait until the server ends, too.
                KeepOwnStreams();
                return _program = Process.Start(new ProcessStartInfo(settings.Program, options)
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

    /// <summary>On Windows, a new program gets the game's input and output in addition to its own, unless the game forbids it.</summary>
    private static void KeepOwnStreams()
    {
        const int input = -10, output = -11, errors = -12;
        if (!OperatingSystem.IsWindows()) return;
        foreach (var stream in (ReadOnlySpan<int>)[input, output, errors]) _ = SetHandleInformation(GetStdHandle(stream), Inheritable, 0);
    }

    [LibraryImport("kernel32.dll")]
    private static partial nint GetStdHandle(int stream);

    [LibraryImport("kernel32.dll")]
    private static partial int SetHandleInformation(nint handle, uint which, uint value);
}
