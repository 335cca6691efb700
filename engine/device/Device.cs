using System.Numerics;
using System.Reflection;

namespace Draskel.Engine;

/// <summary>The machine and the window that the game runs in.</summary>
public static class Device
{
    private static bool _isAway;

    public static string Version { get; set; } = Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3) ?? "";
    public static string AppId { get; set; } = "draskel";
    public static string Platform { get; } = OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : "Linux";
    public static string BatteryState => "Full";
    public static float Battery => 1;

    public static string Clipboard
    {
        get => FrameOutput.Screen?.Clipboard ?? field;
        set
        {
            field = value;
            if (FrameOutput.Screen is { } screen) screen.Clipboard = value;
        }
    } = "";

    public static bool DebugBuild { get; set; } =
#if DEBUG
        true;
#else
        false;
#endif

    /// <summary>Whether the backend can be reached.</summary>
    public static bool Reachable { get; set; } = true;

    /// <summary>How fast the player turns the machine in his hands, in radians a second. Zero where nothing measures it, as on desktops.</summary>
    public static System.Numerics.Vector3 RotationRate { get; set; }

    /// <summary>In megabytes. The graphics library doesn't report it, so this is a usual value.</summary>
    public static int GraphicsMemory { get; set; } = 4096;

    /// <summary>False: the processor draws.</summary>
    public static bool HasGraphicsCard { get; internal set; }

    /// <summary>Whether the window fills the screen, without a frame. Has an effect only on a window that was opened with <c>Window.Kept</c>.</summary>
    public static bool FullScreen { get; set; }

    /// <summary>Whether other players count on this game, so that it goes on while its window is minimised.</summary>
    public static bool IsAwaited { get; set; }

    /// <summary>Set it to close the game's window after this frame.</summary>
    public static bool Quits { get; set; }

    /// <summary>The highest frame rate, in frames a second.</summary>
    public static int TargetFrameRate { get; set; } = 60;

    /// <summary>Size of the window in pixels.</summary>
    public static Vector2 Window { get; private set; } = UsualWindow;

    private static Vector2 UsualWindow => new(1920, 1080);

    internal static void Read(WindowInput input)
    {
        Window = input.Window;
        if (input.Focused) Return();
        else Leave();
    }

    /// <summary>The player leaves the window and may never return to it: the preferences are saved now.</summary>
    internal static void Leave()
    {
        if (_isAway) return;
        _isAway = true;
        Hooks.TellFocus(false);
        Prefs.Save();
    }

    internal static void Reset()
    {
        _isAway = false;
        Quits = false;
        IsAwaited = false;
        Window = UsualWindow;
    }

    private static void Return()
    {
        if (!_isAway) return;
        _isAway = false;
        Hooks.TellFocus(true);
    }
}
