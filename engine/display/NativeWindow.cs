using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Opens the graphics library's window. The library crashes if it can't open one, so the program ends before that, with a message.</summary>
public static unsafe partial class NativeWindow
{
    private const uint WithErrorSign = 0x10, OfParent = uint.MaxValue;

    /// <summary>Errors that leave the library without a window, by its own numbers, and what the player can do.</summary>
    private static readonly (string Error, string Cure)[] FatalErrors =
    [
        ("Error: 65542", Driver), ("Error: 65543", Driver), ("Error: 65545", Driver),
        ("Error: 65550", "There is no screen to draw on. Start the game where you see windows."),
    ];

    private const string Driver = "The game draws with OpenGL 3.3, and this machine doesn't offer it. "
        + "Install the newest driver of its graphics card.";

    /// <summary>Whether the graphics library runs on this system.</summary>
    public static bool HasLibrary => NativeLibrary.TryLoad(Raylib.NativeLibName, typeof(Raylib).Assembly, null, out _);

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

            // A message box in any case: .NET goes on printing to where it printed first, which may be nowhere, and a console may close together with the game.
            if (OperatingSystem.IsWindows()) Show(cure);
            Environment.Exit(1);
        }
    }

    /// <summary>Tells the player why the game doesn't start: in the console, or in a message box if there is none.</summary>
    public static void Complain(string words)
    {
        var hasConsole = FindConsole();
        Console.Error.WriteLine(words);
        if (!hasConsole) Show(words);
    }

    /// <summary>Finds the console for what the program prints. Call it before anything is printed: on Windows, the published game has none of its own, and
    /// takes that of the program which started it. False: that has none either, as after a double click.</summary>
    public static bool FindConsole() => !OperatingSystem.IsWindows() || GetConsoleWindow() != 0 || AttachConsole(OfParent);

    private static void Show(string words) => _ = MessageBox(0, words, "Draskel", WithErrorSign);

    [LibraryImport("kernel32.dll")]
    private static partial nint GetConsoleWindow();

    [LibraryImport("kernel32.dll")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool AttachConsole(uint process);

    [LibraryImport("user32.dll", EntryPoint = "MessageBoxW", StringMarshalling = StringMarshalling.Utf16)]
    private static partial int MessageBox(nint window, string text, string title, uint kind);
}
