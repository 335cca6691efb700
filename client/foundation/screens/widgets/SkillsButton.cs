using Draskel.Engine.Drawing;

namespace Draskel.Client;

/// <summary>The button that leads to the skills, with the same picture on every screen.</summary>
public static class SkillsButton
{
    public const string Picture = "dasher_boots";

    public static UiRect Build(At at, Action go) => new("Way", at)
    {
        new JuicyButton { Style = Engine.Widgets.ButtonStyle.Tool, Clicked = { go } },
        HudParts.Drawing(static (paint, area) => paint.Picture(Picture, Rect.Around(area.Centre, 66, 53))),
    };
}
