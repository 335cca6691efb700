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
public static class Cover
{
    public static UiRect Build(string name, Group group, Slider? slider)
    {
        var cover = new UiRect(name, At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = 500 }, group, new Painted(Paint),
            new UiRect("Logo", At.Middle(0, 120, 1100, 310)) { new Image { Sprite = new("logo") } },
        };
        cover.Add(new UiRect("Progress", At.Bottom(0, 110, 800, 28)) { slider ?? (Component)new Text { Value = "Loading…", Style = Theme.Label } });
        return cover;
    }

    /// An evening sky over dark ground, as behind the helicopter that leaves.
    static void Paint(Painter paint, Rect area)
    {
        Band(0, .42f, 0x1B1430, 0x7A3560);
        Band(.42f, .78f, 0x7A3560, 0xE0764F);
        Band(.78f, 1, 0x2A1B38, 0x120D1C);

        void Band(float from, float to, int top, int bottom) => paint.Fill(
            area with { Y = area.Y + area.Height * from, Height = area.Height * (to - from) }, 0, new Ramp(Colors.Hex(top), Colors.Hex(bottom)));
    }
}
