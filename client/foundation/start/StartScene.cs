using Draskel.Engine.Drawing;
using Draskel.Engine.Shapes;
using Draskel.Engine.Themes;
using Draskel.Publisher;

namespace Draskel.Client;

/// What is there before anything else: the splash screen, and what must never be missing.
static class StartScene
{
    [Scene(GameScenes.Start)]
    static Node Build()
    {
        var (group, slider) = (new Group(), new Slider { Look = SliderLook.Bar, Color = Theme.Accent, Interactable = false });
        var splash = Cover.Build("Splash", group, slider);
        return new Node
        {
            new Node("Tracking") { new TrackingManager() },
            new Node("Initialization") { new InitializationManager { _loadingSlider = slider, _splashCanvas = splash, _splashCanvasGroup = group } },
            Services.Build(),
            splash,
        };
    }
}

/// Lies over everything while something is made ready.
static class Cover
{
    public static UiRect Build(string name, Group group, Slider? slider)
    {
        var cover = new UiRect(name, At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = 500 }, group, new Painted(Paint),
            new UiRect("Logo", At.Middle(0, 120, 1100, 310)) { new Image { Sprite = new("logo") } },
        };
        if (slider != null) cover.Add(new UiRect("Progress", At.Bottom(0, 120, 800, 28)) { slider });
        return cover;
    }

    /// An evening sky, as behind the helicopter that leaves.
    static void Paint(Painter paint, Rect area)
    {
        var horizon = area.Y + area.Height * .62f;
        paint.Fill(area with { Height = horizon - area.Y }, 0, new Ramp(Colors.Hex(0x1B1430), Colors.Hex(0x7A3560)));
        paint.Fill(new(area.X, horizon, area.Width, area.Bottom - horizon), 0, new Ramp(Colors.Hex(0xD8674F), Colors.Hex(0x2A1B38)));
    }
}
