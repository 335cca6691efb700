using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>What the large screens between raids have in common: a dark room with a soft light, a way back, and a title.</summary>
public static class MenuBackdrop
{
    /// <summary>Where panels stand. <c>Margin</c>: their distance from the window's sides. <c>Top</c>: how much room the title takes above them. <c>Foot</c>:
    /// the gap below them.</summary>
    public const float Margin = 20, Top = 112, Foot = 24;

    /// <summary><c>Height</c>: how high panels are in a window of the usual size. <c>Middle</c>: where panels of a fixed height stand, between title and
    /// foot.</summary>
    public const float Height = 944, Middle = (Foot - Top) / 2;

    /// <summary>The place for messages, between the title and the money.</summary>
    public static readonly At Words = At.Top(70, -Top / 2, 900, Top - 8);

    /// <summary><c>light</c>: where the light falls, measured from the middle of the screen, y up.</summary>
    public static UiRect Build(string title, Action leave, Vector2 light = default) => new(title, At.Full())
    {
        new CustomGraphic((paint, area) => PaintRoom(paint, area, light)),
        new UiRect("Back", At.TopLeft(68, -56, 72, 64))
        {
            new JuicyButton { Icon = Icon.ChevronLeft, Style = ButtonStyle.Tool, OtherKey = Key.Escape, Clicked = { leave } },
        },
        new UiRect("Title", At.TopLeft(530, -54, 800, 80))
        {
            new Text { Value = title, Style = Theme.Display, Align = Corner.Left, Wraps = false, HitTarget = false },
        },
    };

    /// <summary>A column of the whole height. <c>x</c> is measured from the middle of the screen.</summary>
    public static At Column(float x, float width) => new(Corner.Bottom, Corner.Top, new(x, Middle), new(width, -Top - Foot));

    private static void PaintRoom(Painter paint, Rect area, Vector2 light)
    {
        // Draws the ground higher than the screen: the page slides up while it appears, and nothing may show above it.
        paint.Fill(area.Inset(0, -UIScreen.Rise, 0, 0), 0, Theme.Room);
        var centre = area.Centre + new Vector2(light.X, -light.Y);
        for (var i = 0; i < 4; i++)
            paint.Blur(Rect.Around(centre, 600 - 80 * i, 400 - 40 * i), 300, 126, Theme.Medal.Top.Lighter(.2f).Fade(.06f));
    }
}
