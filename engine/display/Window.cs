using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Draskel.Engine.Pictures;
using Draskel.Engine.Rendering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>The game's window: reads the player's input and shows frames.</summary>
public sealed class Window : IFrameDisplay, IDisposable
{
    private const string KeptWidth = "window_width", KeptHeight = "window_height", KeptFullScreen = "full_screen",
        KeptMaximised = "maximised";

    private const int LeastWidth = 640, LeastHeight = 360, SecondsOfLayout = 2, MillisecondsOfRest = 15;

    /// <summary>How high the first window is on a small screen, if that has room for it and for the system's bars. In a lower one, letters are hard to
    /// read.</summary>
    private const int LegibleHeight = 720;

    private static readonly TimeSpan MostToResize = TimeSpan.FromSeconds(.25);

    private static readonly (KeyboardKey Theirs, Key Ours)[] Keys = [.. Enum.GetValues<KeyboardKey>().Distinct()
        .Select(key => (key, Translate(key))).Where(pair => pair.Item2 != Key.None)];

    private readonly WindowInput _input = new();
    private readonly KeyPressQueue _presses = new();
    private readonly List<Key> _struck = [];
    private readonly WindowMouse _mouse = new();
    private readonly PosixSignalRegistration[] _endings;
    private volatile bool _mustEnd;
    private int _frameRate;
    private bool _keepsSize, _fillsScreen, _isMinimised;
    private double _nextLayout;

    /// <summary>Lets a program play instead of the player: it changes the input of each frame before the frame begins.</summary>
    public Action<WindowInput>? Hands { get; set; }
    public FramePainter Painter { get; }

    /// <summary><c>quality</c>: null for the best that the machine can draw smoothly.</summary>
    public Window(string title, int width, int height, Quality? quality = null)
    {
        if (GraphicsCard.IsSurelyMissing) quality ??= Quality.Cheap;
        Open(title, width, height, quality ?? Quality.Full);
        if (quality == null && GraphicsCard.IsMissing)
        {
            // Smooth edges can't be turned off in an open window, so a new window replaces it.
            Raylib.CloseWindow();
            Open(title, width, height, Quality.Cheap);
        }
        ShowIcon();
        ShortPresses.Listen();
        Device.HasGraphicsCard = !GraphicsCard.IsMissing;
        Painter = new();
        FrameOutput.Screen = this;
        _endings =
        [
            PosixSignalRegistration.Create(PosixSignal.SIGINT, End),
            PosixSignalRegistration.Create(PosixSignal.SIGTERM, End),
            PosixSignalRegistration.Create(PosixSignal.SIGHUP, End),
        ];
        if (OperatingSystem.IsLinux()) unsafe { X11.OnLoss(&LoseScreen); }
    }

    /// <summary>Opens a window with the size that it had when the player last closed it. The first time, it is two thirds as high as the screen, and
    /// higher on a small one. F11 fills the screen.</summary>
    public static Window Kept(string title)
    {
        var width = Math.Max(LeastWidth, Prefs.Get(KeptWidth, 1280));
        var height = Math.Max(LeastHeight, Prefs.Get(KeptHeight, 720));
        var window = new Window(title, width, height) { _keepsSize = true };
        FitScreen(isNew: Prefs.Get(KeptHeight, 0) == 0);
        if (Prefs.Get(KeptMaximised, 0) == 1) Resize(Raylib.MaximizeWindow);
        Device.FullScreen = Prefs.Get(KeptFullScreen, 0) == 1;
        return window;
    }

    /// <summary>Makes the window fit the screen: the player may have left it on a larger one.</summary>
    private static void FitScreen(bool isNew)
    {
        var screen = Raylib.GetCurrentMonitor();
        var (wide, high) = (Raylib.GetMonitorWidth(screen), Raylib.GetMonitorHeight(screen));
        var first = Math.Max(high * 2 / 3, Math.Min(high * 7 / 8, LegibleHeight));
        var height = Math.Min(isNew ? first : Raylib.GetScreenHeight(), high);
        var width = Math.Min(isNew ? height * 16 / 9 : Raylib.GetScreenWidth(), wide);
        if (width <= 0 || height <= 0 || (width, height) == (Raylib.GetScreenWidth(), Raylib.GetScreenHeight())) return;
        Resize(() => Raylib.SetWindowSize(width, height));
        var corner = Raylib.GetMonitorPosition(screen);
        Raylib.SetWindowPosition((int)corner.X + (wide - width) / 2, (int)corner.Y + (high - height) / 2);
    }

    /// <summary>Runs <c>change</c>, which resizes the window, and waits for the new size, which comes a moment later. Otherwise, the first picture would be
    /// wrong while the game loads.</summary>
    private static void Resize(Action change)
    {
        var before = Size();
        change();
        for (var since = Stopwatch.GetTimestamp(); Size() == before && Stopwatch.GetElapsedTime(since) < MostToResize; Thread.Sleep(1))
            Raylib.PollInputEvents();

        // Swapping the buffers tells the graphics driver the new size.
        Raylib.SwapScreenBuffer();

        static (int, int) Size() => (Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
    }

    /// <summary>Draws frames until the window is closed, or until the game has run for <c>seconds</c> of its own time. This time passes more slowly on a slow
    /// machine, and stands still while a scene loads.</summary>
    public void Run(float seconds = float.PositiveInfinity)
    {
        var last = Stopwatch.GetTimestamp();
        while (!Raylib.WindowShouldClose() && !Device.Quits && !_mustEnd && seconds > 0)
        {
            Read();

            // While the window is minimised, the game stands still and is silent, unless other players count on it. The player can close it in any case.
            Mixer.IsStill = _isMinimised && !Device.IsAwaited;
            if (Mixer.IsStill)
            {
                Rest();
                continue;
            }
            Raylib.SetTargetFPS(Device.TargetFrameRate);
            var now = Stopwatch.GetTimestamp();
            Engine.Frame(_input, (float)Stopwatch.GetElapsedTime(last, now).TotalSeconds, Hands);
            last = now;
            if (!Scenes.IsLoading) seconds -= Clock.Delta;
        }
        Engine.Close();
    }

    /// <summary>Saves what the window shows now as a picture.</summary>
    public void Save(string file)
    {
        var picture = Raylib.LoadImageFromScreen();
        Raylib.ExportImage(picture, file);
        Raylib.UnloadImage(picture);
    }

    public void Dispose()
    {
        FrameOutput.Screen = null;
        foreach (var ending in _endings) ending.Dispose();
        Painter.Dispose();
        _mouse.Dispose();
        Raylib.CloseWindow();
    }

    string? IFrameDisplay.Clipboard
    {
        get => Raylib.GetClipboardText_();
        set => Raylib.SetClipboardText(value ?? "");
    }

    /// <summary>Runs when the player ends the program in its terminal, or logs out: closes the window, which saves the game. A second signal ends it at once.</summary>
    private void End(PosixSignalContext asked)
    {
        asked.Cancel = !_mustEnd;
        _mustEnd = true;
    }

    /// <summary>Saves the game when the connection to the screen is lost. Runs on the thread that draws, since no other thread uses this connection.</summary>
    [UnmanagedCallersOnly]
    private static int LoseScreen(nint display)
    {
        Engine.Close();
        Console.Error.WriteLine("The screen has gone, so the game has saved itself and ends.");
        return 0;
    }

    void IFrameDisplay.Draw()
    {
        if (_isMinimised)
        {
            Painter.Skip();
            Rest();
            return;
        }
        Raylib.BeginDrawing();
        Painter.Frame(Device.Window);
        Raylib.EndDrawing();
    }

    /// <summary>Takes the place of drawing in a minimised window: waits a little, and listens to the system.</summary>
    private static void Rest()
    {
        Thread.Sleep(MillisecondsOfRest);
        Raylib.PollInputEvents();
    }

    private static void Open(string title, int width, int height, Quality quality)
    {
        FrameOutput.Quality = quality;

        // `AlwaysRunWindow`: otherwise, the library itself would wait while the window is minimised, and nobody could close the game.
        Raylib.SetConfigFlags(ConfigFlags.ResizableWindow | ConfigFlags.VSyncHint | ConfigFlags.AlwaysRunWindow
            | (quality.SmoothEdges ? ConfigFlags.Msaa4xHint : 0));
        NativeWindow.Open(width, height, title);

        // Escape must not close the window, as it is a key of the game.
        Raylib.SetExitKey(KeyboardKey.Null);
    }

    /// <summary>Shows the game's icon in the dock or the task bar. macOS has icons for whole programs only.</summary>
    private static void ShowIcon()
    {
        const string name = "icon";
        if (OperatingSystem.IsMacOS() || !PictureFiles.Exists(name)) return;
        var icon = PictureFiles.Take(name);
        Raylib.SetWindowIcon(icon);
        Raylib.UnloadImage(icon);
    }

    private void Read()
    {
        if (_frameRate != Device.TargetFrameRate)
        {
            _frameRate = Device.TargetFrameRate;
            Raylib.SetTargetFPS(_frameRate);
        }
        _isMinimised = Raylib.IsWindowMinimized();

        // A minimised window may report a size of 0.
        if (!_isMinimised)
        {
            if (_keepsSize) KeepSize();
            _input.Window = Vector2.Max(new(Raylib.GetRenderWidth(), Raylib.GetRenderHeight()), Vector2.One);
        }

        // `_input.Focused` stays true: a player who comes back goes on where he was.
        _mouse.Read(_input);
        _input.Wheel = Raylib.GetMouseWheelMove();

        // The player may choose another keyboard layout at any time, and no event says so.
        if (Clock.SinceStart >= _nextLayout)
        {
            _nextLayout = Clock.SinceStart + SecondsOfLayout;
            KeyboardLayout.Read(_input.Printed);
        }
        _input.Keys.Clear();
        foreach (var (theirs, ours) in Keys)
            if (Raylib.IsKeyDown(theirs)) _input.Keys.Add(ours);

        _struck.Clear();
        for (var key = Raylib.GetKeyPressed(); key != 0; key = Raylib.GetKeyPressed())
            if (Translate((KeyboardKey)key) is var known and not Key.None) _struck.Add(known);
        if (_keepsSize && _presses.TakeFullScreenKeys(_input.Keys, _struck)) Device.FullScreen = !Device.FullScreen;
        _presses.Sort(_input.Keys, _struck, isTyping: TextInput.HasKeys);

        _input.Typed.Clear();
        for (var letter = Raylib.GetCharPressed(); letter != 0; letter = Raylib.GetCharPressed())
            if (letter < char.MaxValue) _input.Typed.Add((char)letter);
    }

    private void KeepSize()
    {
        if (OperatingSystem.IsMacOS() && MacWindow.HasChanged(out var isFull)) Device.FullScreen = isFull;
        if (_fillsScreen != Device.FullScreen)
        {
            _fillsScreen = Device.FullScreen;
            if (OperatingSystem.IsMacOS()) MacWindow.Fill(_fillsScreen);
            else Resize(Raylib.ToggleBorderlessWindowed);
            Prefs.Set(KeptFullScreen, _fillsScreen ? 1 : 0);
        }
        else if (!_fillsScreen && Raylib.IsWindowResized())
        {
            // The size of a maximised window isn't kept: a usual window of that size would have its title above the screen.
            var isMaximised = Raylib.IsWindowMaximized();
            Prefs.Set(KeptMaximised, isMaximised ? 1 : 0);
            if (isMaximised) return;
            Prefs.Set(KeptWidth, Raylib.GetScreenWidth());
            Prefs.Set(KeptHeight, Raylib.GetScreenHeight());
        }
        if (_fillsScreen && !OperatingSystem.IsMacOS()) MakeWay();
    }

    /// <summary>Lets the player change to another program from the full screen: the graphics library keeps such a window above all others for ever. On Linux it has
    /// to be above while he plays, or the system's bars may cover it. Windows hides them by itself.</summary>
    private static void MakeWay()
    {
        var isAbove = OperatingSystem.IsLinux() && Raylib.IsWindowFocused();
        if (isAbove == Raylib.IsWindowState(ConfigFlags.TopmostWindow)) return;
        if (isAbove) Raylib.SetWindowState(ConfigFlags.TopmostWindow);
        else Raylib.ClearWindowState(ConfigFlags.TopmostWindow);
    }

    private static Key Translate(KeyboardKey key) => key switch
    {
        KeyboardKey.LeftShift or KeyboardKey.RightShift => Key.Shift,
        KeyboardKey.LeftControl or KeyboardKey.RightControl => Key.Control,

        // On a Mac, Command and V paste.
        KeyboardKey.LeftSuper or KeyboardKey.RightSuper when OperatingSystem.IsMacOS() => Key.Control,
        KeyboardKey.LeftAlt or KeyboardKey.RightAlt => Key.Alt,
        KeyboardKey.KpEnter => Key.Enter,
        >= KeyboardKey.Zero and <= KeyboardKey.Nine => Key.D0 + (key - KeyboardKey.Zero),
        _ => Enum.TryParse<Key>(key.ToString(), out var same) ? same : Key.None,
    };
}
