using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// One item up close, measured against the one that is worn. A small beak points to its tile.
public static class ItemDetails
{
    public const float Width = 416, Height = 408;
    const float Left = 24, Rows = 136;

    /// Beak: how far below the panel's top it points to the right.
    public static UiRect Build(At at, string name, RarityLook rarity, string kind, float beak, Stat[] stats,
        params ReadOnlySpan<JuicyButton> buttons)
    {
        var panel = new UiRect("Details", at)
        {
            HudParts.Drawing((paint, area) => PaintGround(paint, area, rarity, beak)),
            new UiRect("Name", At.Full(Left, 12, Left, Height - 64))
            {
                new Text { Value = name, Style = Theme.Title, Align = Corner.Left, Wraps = false },
            },
            new UiRect("Kind", At.Full(Left, 72, Left, Height - 104))
            {
                HudParts.Drawing((paint, area) => PaintKind(paint, area, rarity, kind)),
            },
        };
        for (var i = 0; i < stats.Length; i++)
        {
            var stat = stats[i];
            panel.Add(new UiRect(stat.Name, At.Top(0, -Rows - i * Comparison.Height, Width - 2 * Left, Comparison.Height))
            {
                HudParts.Drawing((paint, area) => Comparison.Draw(paint, area, stat)),
            });
        }
        AddButtons(panel, buttons);
        return panel;
    }

    /// Side by side, as wide as there is room.
    static void AddButtons(UiRect panel, ReadOnlySpan<JuicyButton> buttons)
    {
        const float margin = 20, gap = 12;
        var wide = (Width - 2 * margin - gap * (buttons.Length - 1)) / buttons.Length;
        for (var i = 0; i < buttons.Length; i++)
            panel.Add(new UiRect("Button", At.BottomLeft(margin + wide / 2 + i * (wide + gap), 54, wide, 72)) { buttons[i] });
    }

    static void PaintGround(Painter paint, Rect area, RarityLook rarity, float beak)
    {
        paint.HighShadow(area, Theme.Wide);
        paint.Pointer(new(area.Right - 4, area.Y + beak), 48, Theme.Details.Top.Lighter(.06f));
        paint.Fill(area, Theme.Wide, Theme.Details);
        paint.Stroke(area, Theme.Wide, Theme.Edge, new Ramp(rarity.Text().Fade(.8f), Theme.White.Fade(.08f)));
    }

    static void PaintKind(Painter paint, Rect area, RarityLook rarity, string kind)
    {
        var tag = new Rect(area.X, area.Y, paint.Width(Theme.Caption, rarity.Name()) + 20, area.Height);
        paint.Fill(tag, Theme.Tight, rarity.Border().Fade(.16f));
        paint.Text(Theme.Caption, rarity.Name(), tag.Centre, rarity.Text(), Align.Centre);
        paint.Text(Theme.Caption, kind, new(tag.Right + 14, tag.Centre.Y), Theme.Muted.Lighter(.1f));
    }
}
