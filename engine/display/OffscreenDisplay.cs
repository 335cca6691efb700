using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Draws frames into a picture instead of a visible window.</summary>
public sealed class OffscreenDisplay : IFrameDisplay, IDisposable
{
    /// <summary>Opens the hidden window that drawing needs, unless there is a window.</summary>
    public OffscreenDisplay(int width, int height)
    {
        Open();
        Input = new() { Window = new(width, height) };
        Target = Raylib.LoadRenderTexture(width, height);
        Painter = new();
        FrameOutput.Screen = this;
    }

    /// <summary>Whether there is a screen to draw on. Without one the graphics library would crash.</summary>
    public static bool IsPossible { get; } = !OperatingSystem.IsLinux() || X11.IsThere();

    /// <summary>The player's input for the next frame.</summary>
    public WindowInput Input { get; }
    public RenderTexture2D Target { get; }
    public FramePainter Painter { get; }

    /// <summary>How much the graphics card had to draw for the world in the last frame.</summary>
    public DrawCount WorldCount => Painter.WorldCount;
    public int InterfaceDraws => Painter.InterfaceDraws;

    public static void Demand()
    {
        if (!IsPossible) throw new InvalidOperationException("There is no screen to draw on. Lend it one: xvfb-run -a COMMAND");
    }

    public static void Open()
    {
        Demand();
        if (Raylib.IsWindowReady()) return;
        Raylib.SetConfigFlags(ConfigFlags.HiddenWindow);
        NativeWindow.Open(1280, 720, "Draskel");
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
    }

    /// <summary>Runs one frame of the engine, and draws it into <c>Target</c>.</summary>
    public void Frame(float seconds = 1f / 60) => Engine.Frame(Input, seconds);

    /// <summary>The picture's pixels, from the top left.</summary>
    public Color[,] Read() => RenderTexture.Read(Target);

    void IFrameDisplay.Draw() => Painter.Frame(Input.Window, Target);

    public void Dispose()
    {
        FrameOutput.Screen = null;
        Raylib.UnloadRenderTexture(Target);
        Painter.Dispose();
    }
}
