using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// The page after "Extracted!": what was carried out goes into the stash or is sold, tile by tile; then the experience is counted.
static class LootPage
{
    const float Top = 128, Margin = 40, Cell = Slot.Cell;

    [Scene("look/loot")]
    static Node Build() => new()
    {
        new UiRect("Screen")
        {
            new Canvas(), Departure.Build(), new UiRect("Shade", At.Full()) { new Painted(PaintShade) },
            new UiRect("Title", At.Top(0, -64, 900, 80)) { new Text { Value = "Yours to keep", Style = Theme.Display } },
            Saved(), Sold(), Experience(),
            new UiRect("Flight", At.Full()) { new Painted(PaintFlight) },
            new UiRect("Skip", At.Bottom(0, 28, 600, 32)) { new Text { Value = "Click to skip the counting", Style = Theme.Caption } },
            new UiRect("Continue", At.Bottom(0, 96, 400, 88))
            {
                new JuicyButton { Caption = "Continue", Style = ButtonStyle.Next },
            },
        },
    };

    static UiRect Saved() => SavedPanel.Build(
        At.TopLeft(Margin + SavedPanel.Width / 2, -Top - SavedPanel.Height / 2, SavedPanel.Width, SavedPanel.Height),
        ItemCells.Item(new("plate", Rarity.Uncommon, IsNew: true), Cell, 0, 0, 2, 2),
        ItemCells.Item(new("heal_kit", Rarity.Uncommon), Cell, 2, 0, 1, 2),
        ItemCells.Item(new("grenade", Rarity.Common, Count: 2), Cell, 3, 0),
        ItemCells.Item(new("bandage", Rarity.Common, Count: 3), Cell, 3, 1),
        ItemCells.Item(new("burst_rifle", Rarity.Uncommon, IsNew: true), Cell, 0, 2, 3));

    static UiRect Sold() => SoldPanel.Build(
        At.TopLeft(Margin + SoldPanel.Width / 2, -Top - SavedPanel.Height - 16 - SoldPanel.Height / 2, SoldPanel.Width, SoldPanel.Height),
        sum: 1770,
        SoldPanel.Item(new("crown", Rarity.Legendary), 1400, 0, 2), SoldPanel.Item(new("watch", Rarity.Uncommon), 90, 2),
        SoldPanel.Item(new("ring", Rarity.Common), 40, 3), SoldPanel.Item(new("coin", Rarity.Common), 240, 4));

    static UiRect Experience() => new XpPanel
    {
        Lines =
        [
            new("Enemies defeated", Icon.Skull, 155, Times: 31), new("Players beaten", Icon.Users, 100, Times: 2),
            new("Containers opened", Icon.Box, 80, Times: 8), new("Friends helped up", Icon.Heart, 25),
            new("Extraction", Icon.Helicopter, 50),
        ],
        Level = 6, Before = 852, Whole = 1400, NextReward = "Faster dash", Age = .6f,
    }.Dress(At.TopRight(-Margin - XpPanel.Width / 2, -Top - XpPanel.Height / 2, XpPanel.Width, XpPanel.Height));

    /// The last one is still on its way.
    static void PaintFlight(Painter paint, Rect area)
    {
        var place = new Rect(Margin + SavedPanel.Left + 3 * Cell, Top + NotedPanel.Top + 2 * Cell, Cell, Cell);
        TileFlight.Draw(paint, place, from: new(960, 610), new("keycard", Rarity.Common), (Clock.Time - .9f) % 2.4f);
    }

    static void PaintShade(Painter paint, Rect area)
    {
        Color night = Colors.Hex(0x151836), evening = Colors.Hex(0x1B1430);
        paint.Fill(area with { Height = 260 }, 0, new Ramp(night.Fade(.6f), night.Fade(0)));
        paint.Fill(new(area.X, area.Bottom - 280, area.Width, 280), 0, new Ramp(evening.Fade(0), evening.Fade(.8f)));
    }
}
