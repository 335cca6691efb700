using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// A loadout that was lost in a raid, and what it takes to get it back.
public sealed class LostLoadoutCard
{
    public const float Width = 600, Height = 944, Cell = 92;
    const int Side = 6;
    const float Margin = 28;

    public required string Map { get; init; }

    /// The colours of its ground, from top to bottom.
    public required Ramp Ground { get; init; }
    public required string Lost { get; init; }

    /// Until a newer one takes its place.
    public required int RaidsLeft { get; init; }
    public required int Worth { get; init; }

    public JuicyButton Loadout { get; } = new() { Caption = "Loadout", Style = ButtonStyle.Own };
    public JuicyButton Backpack { get; } = new() { Caption = "Backpack" };

    /// Gems, an advertisement or nothing: whoever sells it fills this.
    public required JuicyButton Price { get; init; }

    bool IsLast => RaidsLeft <= 1;

    public UiRect Dress(At at, params ReadOnlySpan<UiRect> items) => new(Map, at)
    {
        HudParts.Drawing(PaintGround),
        new UiRect("Map", At.TopLeft(Margin + 36, -60, 72, 72)) { HudParts.Drawing(PaintMap) },
        new UiRect("Words", At.Full(Margin + 92, 24, Margin, Height - 96)) { HudParts.Drawing(PaintWords) },
        ItemCells.Build(Margin - Slot.Gap, 116, Side, Side, Cell, items),
        new UiRect("Loadout", At.TopLeft(Margin + 132, -720, 264, 64)) { Loadout },
        new UiRect("Backpack", At.TopRight(-Margin - 132, -720, 264, 64)) { Backpack },
        new UiRect("Worth", At.Full(Margin, 764, Margin, 132)) { HudParts.Drawing(PaintWorth) },
        new UiRect("Price", At.Bottom(0, 68, Width - 2 * Margin, 88)) { Price },
    };

    void PaintGround(Painter paint, Rect area)
    {
        paint.Panel(area);
        if (IsLast) paint.Stroke(area, Theme.Wide, Theme.Border, new Ramp(Theme.Accent, Theme.Accent.Fade(.25f)));
    }

    void PaintMap(Painter paint, Rect area)
    {
        paint.Fill(area, Theme.Round, Ground);
        paint.LitEdge(area, Theme.Round, .35f, .05f);
        paint.Icon(Icon.Map, Theme.MediumIcon, area.Centre, Theme.OnAccent);
    }

    void PaintWords(Painter paint, Rect area)
    {
        paint.Text(Theme.Title, Map, new(area.X, area.Y + 20), Theme.Text);
        paint.Text(Theme.Caption, Lost, new(area.X, area.Y + 58), Theme.Muted.Lighter(.1f));

        var left = IsLast ? "Last chance" : $"{RaidsLeft} raids left";
        var tag = new Rect(area.Right - paint.Width(Theme.Caption, left) - 60, area.Y + 2, paint.Width(Theme.Caption, left) + 60, 40);
        paint.Fill(tag, 20, IsLast ? new Ramp(Theme.DeepDanger, Theme.DeepDanger.Darker(.15f)) : Theme.Ink.Fade(.6f));
        paint.Icon(Icon.Clock, Theme.SmallIcon, new(tag.X + 24, tag.Centre.Y), IsLast ? Theme.White : Theme.Muted);
        paint.Text(Theme.Caption, left, new(tag.X + 44, tag.Centre.Y), IsLast ? Theme.White : Theme.Text);
    }

    void PaintWorth(Painter paint, Rect area)
    {
        paint.Text(Theme.Caption, "Worth in the shop", new(area.X, area.Centre.Y), Theme.Muted.Lighter(.1f));
        var width = paint.Text(Theme.Label, $"{Worth:N0}", new(area.Right, area.Centre.Y), Theme.Gold.Lighter(.2f), Align.Right);
        paint.Icon(Icon.Coins, Theme.SmallIcon, new(area.Right - width - 22, area.Centre.Y), Theme.Gold);
    }
}
