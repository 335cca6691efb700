using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Opens the graphics library's window. The library crashes if it can't open one, so the program ends before that, with a message.</summary>
public static unsafe partial class NativeWindow
{
    private const uint WithErrorSign = 0x10;

    /// <summary>Errors that leave the library without a window, by its own numbers, and what the player can do.</summary>
    private static readonly (string Error, string Cure)[] FatalErrors =
    [
        ("Error: 65542", Driver), ("Error: 65543", Driver), ("Error: 65545", Driver),
        ("Error: 65550", "There is no screen to draw on. Start the game where you see windows."),
    ];

    private const string Driver = "The game draws with OpenGL 3.3, and this machine doesn't offer it. "
        + "Install the newest driver of its graphics card.";

    public static void Open(int width, int height, string title)
    {
        Raylib.SetTraceLogLevel(TraceLogLevel.Warning);
        Raylib.SetTraceLogCallback(&OnLogged);
        Raylib.InitWindow(width, height, title);
        Raylib.SetTraceLogCallback(null);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void OnLogged(int level, sbyte* format, sbyte* values)
    {
        var message = Logging.GetLogMessage((nint)format, (nint)values);
        Console.Error.WriteLine(message);
        foreach (var (error, cure) in FatalErrors)
        {
            if (!message.Contains(error)) continue;
            Console.Error.WriteLine(cure);

            // The game has no console on Windows, so a message box shows the error.
            if (OperatingSystem.IsWindows()) _ = MessageBox(0, cure, "Draskel", WithErrorSign);
            Environment.Exit(1);
        }
    }

    [LibraryImport("user32.dll", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint window, string text, string title, uint kind);
}
