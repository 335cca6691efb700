using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// Shows frames on a picture, without a window to look at.
public sealed class Still : IScreen, IDisposable
{
    readonly FramePainter painter;

    /// Opens the hidden window that the graphics card wants, unless there is one.
    public Still(int width, int height)
    {
        Open();
        Input = new() { Window = new(width, height) };
        Target = Raylib.LoadRenderTexture(width, height);
        painter = new();
        Picture.Screen = this;
    }

    /// Whether there is anything to draw on. The library would crash instead of telling.
    public static bool IsPossible { get; } =
        !OperatingSystem.IsLinux() || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("WAYLAND_DISPLAY")) || XServer.IsThere();

    /// What the player's hands do.
    public WindowInput Input { get; }
    public RenderTexture2D Target { get; }

    /// Of the last frame.
    public DrawCount WorldCount => painter.WorldCount;
    public int InterfaceDraws => painter.InterfaceDraws;

    public static void Demand()
    {
        if (!IsPossible) throw new InvalidOperationException("There is no screen to draw on. Lend it one: xvfb-run -a COMMAND");
    }

    public static void Open()
    {
        Demand();
        if (Raylib.IsWindowReady()) return;
        Raylib.SetConfigFlags(ConfigFlags.HiddenWindow);
        LibraryWindow.Open(1280, 720, "Draskel");
        Raylib.SetTraceLogLevel(TraceLogLevel.Error);
    }

    /// Runs a frame of the engine, which ends on the picture.
    public void Frame(float seconds = 1f / 60) => Engine.Frame(Input, seconds);

    /// From the top left.
    public Color[,] Read() => RenderTexture.Read(Target);

    void IScreen.Draw() => painter.Frame(Input.Window, Target);

    void IScreen.Copy(RenderTexture picture) => painter.Copy(picture);
    void IScreen.Remember() => painter.Remember();
    void IScreen.Dissolve(float seconds) => painter.Dissolve(Input.Window, seconds);
    void IScreen.Foresee(string picture, int width, int height) => painter.Foresee(picture, width, height);

    public void Dispose()
    {
        Picture.Screen = null;
        Raylib.UnloadRenderTexture(Target);
        painter.Dispose();
    }
}
