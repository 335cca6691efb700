using System.Numerics;

namespace Draskel.Engine;

/// The machine and the window that the game runs in.
public static class Device
{
    public static string Version { get; set; } = "";
    public static string AppId { get; set; } = "";
    public static string Platform { get; set; } = "";
    public static string BatteryState => "Full";
    public static string Clipboard { get; set; } = "";
    public static bool DebugBuild { get; set; }

    /// Whether the backend can be reached.
    public static bool Reachable { get; set; } = true;
    public static float Battery => 1;

    /// In megabytes.
    public static int GraphicsMemory { get; set; }
    public static int TargetFrameRate { get; set; } = 60;

    /// Size of the window in pixels.
    public static Vector2 Window { get; private set; } = new(1920, 1080);

    internal static void Read(Input input) => Window = input.Window;
}
