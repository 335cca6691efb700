using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// <summary>Floats over a building of the headquarters and shows what it still needs.</summary>
public sealed class BuildingSign : Component
{
    private const float Width = 288, Height = 84, WordsFrom = 86, Margin = 24, HopSeconds = .9f;

    public required string Name { get; init; }

    /// <summary>Whether this is the building that the builder works at. Its sign is bright and hops; the others are dark and show a lock.</summary>
    public bool IsReady { get; set; }

    /// <summary>The second line, such as "Reach level 5".</summary>
    public string Note { get; set; } = "";

    /// <summary>Builds the sign, for the node where it hangs.</summary>
    public UiRect Dress(Action press)
    {
        var sign = HudParts.Above(Name, 0, new(Width, Height));
        sign.Get<Canvas>()!.TakesHits = true;
        sign.Add(this);
        sign.Add(new JuicyButton { Clicked = { press } });
        sign.Add(HudParts.Drawing(Paint));
        return sign;
    }

    private void Paint(Painter paint, Rect area)
    {
        // The sign is no wider than its words. Otherwise, "Shop" would stand at one end of it.
        var words = MathF.Max(paint.Width(Theme.Label, Name), paint.Width(Theme.Caption, Note));
        area = Rect.Around(area.Centre, MathF.Min(area.Width, WordsFrom + words + Margin), area.Height);

        // The sign hops while the builder waits at the building.
        if (IsReady) area = area.Moved(0, -8 * MathF.Abs(MathF.Sin(Clock.Time * MathF.PI / HopSeconds)));
        if (IsReady) PaintBright(paint, area);
        else PaintDark(paint, area);

        var (icon, color, name, note) = IsReady ? (Icon.Hammer, Theme.OnAccent, Theme.OnAccent, Theme.OnAccent)
            : (Icon.Lock, Theme.Muted, Theme.Muted.Lighter(.3f), Theme.Muted.Lighter(.1f));
        var disc = new Vector2(area.X + 44, area.Centre.Y);
        paint.Disc(disc, 28, color.Fade(.18f));
        paint.Icon(icon, Theme.MediumIcon, disc, color);
        paint.Text(Theme.Label, Name, new(area.X + WordsFrom, area.Y + 30), name);
        paint.Text(Theme.Caption, Note, new(area.X + WordsFrom, area.Y + 60), note);
    }

    private static void PaintBright(Painter paint, Rect area)
    {
        paint.Blur(area.Moved(0, 6), Theme.Wide, 40, Theme.Accent.Fade(.7f));
        paint.Pointer(Beak(area), 32, Theme.Accent);
        paint.Fill(area, Theme.Wide, new Ramp(Theme.Accent.Lighter(.2f), Theme.Accent));
        paint.LitEdge(area.Inset(2), Theme.Wide - 2, .5f, 0);
    }

    /// <summary>Draws the sign of a building at which the builder doesn't wait. It isn't made of glass, because its pointer would show through.</summary>
    private static void PaintDark(Painter paint, Rect area)
    {
        paint.LowShadow(area, Theme.Wide);
        paint.Pointer(Beak(area), 30, Theme.Panel.Bottom);
        paint.Fill(area, Theme.Wide, Theme.Panel);
        paint.LitEdge(area, Theme.Wide, .16f, .03f);
    }

    private static Vector2 Beak(Rect area) => new(area.Centre.X, area.Bottom - 4);
}
