using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Parts that the panels of all screens share.</summary>
public static class Panels
{
    /// <summary>From the panel's edge to its content, and from its top to the first row.</summary>
    public const float Margin = 28, Top = 100;

    /// <summary>A panel with a heading. <c>close</c>: what the cross in its corner does. Null: there is no cross.</summary>
    public static UiRect Titled(string title, float width, float height, Action? close)
    {
        var heading = new CustomGraphic((paint, area) => Heading.Draw(paint, new(area.X, area.Centre.Y), title)) { HitTarget = false };
        var panel = new UiRect("Panel", At.Size(width, height))
        {
            new Plate(), new UiRect("Title", At.Top(0, -50, width - 2 * Margin, 60)) { heading },
        };
        if (close != null) panel.Add(Cross(close));
        return panel;
    }

    /// <summary>The cross in a panel's corner. Escape presses it, too.</summary>
    public static UiRect Cross(Action close) => new("Close", At.TopRight(-52, -48, 72, 64))
    {
        new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool, Clicked = { close } },
    };
}
