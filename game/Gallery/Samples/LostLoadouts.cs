using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Gallery.Samples;

/// Two lost loadouts, for gems and for an advertisement; beside them, what found no room when one came back.
static class LostLoadouts
{
    const float Top = -112 - LostLoadoutCard.Height / 2;

    static readonly Ramp
        desert = new(Colors.Hex(0xF0B45C), Colors.Hex(0xC9603C)), wasteland = new(Colors.Hex(0xB9A4C8), Colors.Hex(0x6E5F8E));

    [Scene("look/retrieval")]
    static Node Build() => new()
    {
        new UiRect("Screen")
        {
            new Canvas(), new Image { Gradient = new(Theme.Room.Top, Theme.Room.Bottom), GradientVertical = true },
            new UiRect("Back", At.TopLeft(68, -56, 72, 64)) { new JuicyButton { Icon = Icon.ChevronLeft, Style = ButtonStyle.Tool } },
            new UiRect("Title", At.TopLeft(530, -54, 800, 80))
            {
                new Text { Value = "Lost loadouts", Style = Theme.Display, Align = Corner.Left },
            },
            HomeHud.Money(), ForGems(), ForAnAd(),
            NoSpacePanel.Build(At.TopRight(-20 - NoSpacePanel.Width / 2, Top, NoSpacePanel.Width, NoSpacePanel.Height),
                new() { Caption = "Scrap all for 186", Icon = Icon.Tools }, Overflow()),
        },
    };

    static UiRect ForGems() => new LostLoadoutCard
    {
        Map = "Desert", Ground = desert, Lost = "Yesterday, 21:07", RaidsLeft = 1, Worth = 12940,
        Price = new() { Caption = "Get back for 129", Icon = Icon.Gem, Style = ButtonStyle.Next },
    }.Dress(Place(20),
        Small("arc_gun", Rarity.Legendary, 0, 0, 3, 2), Small("exo", Rarity.Legendary, 3, 0, 2, 3),
        Small("cloak", Rarity.Epic, 5, 0, 1, 2), Small("heal_kit", Rarity.Uncommon, 0, 2, 1, 2),
        Small("spawner", Rarity.Legendary, 1, 2, 2, 2), Small("defibrillator", Rarity.Epic, 5, 2, 1, 2));

    static UiRect ForAnAd() => new LostLoadoutCard
    {
        Map = "Wasteland", Ground = wasteland, Lost = "Today, 18:42", RaidsLeft = 2, Worth = 3000,
        Price = new() { Caption = "Watch an ad", Icon = Icon.Film },
    }.Dress(Place(636),
        Small("launcher", Rarity.Rare, 0, 0, 3, 2), Small("plate", Rarity.Uncommon, 3, 0, 2, 2),
        Small("turret_kit", Rarity.Rare, 0, 2, 2, 2), Small("airstrike", Rarity.Legendary, 2, 2, 2, 2),
        Small("fire_dash", Rarity.Rare, 5, 0, 1, 2), Small("runner", Rarity.Common, 4, 2, 1, 1));

    static At Place(float left) => At.TopLeft(left + LostLoadoutCard.Width / 2, Top, LostLoadoutCard.Width, LostLoadoutCard.Height);

    static UiRect[] Overflow() =>
    [
        Large("sniper", Rarity.Uncommon, 0, 0, 4, 1), Large("vest", Rarity.Common, 0, 1, 2, 2),
        Large("heal_kit", Rarity.Uncommon, 2, 1, 1, 2), Large("grenade", Rarity.Common, 3, 1, 1, 1),
        Large("bandage", Rarity.Common, 3, 2, 1, 1), Large("shotgun", Rarity.Common, 0, 3, 3, 1),
        Large("knife", Rarity.Common, 3, 3, 1, 1), Large("smg", Rarity.Common, 0, 4, 2, 1),
    ];

    static UiRect Small(string item, Rarity rarity, int x, int y, int columns, int rows) =>
        ItemCells.Item(new(item, rarity), LostLoadoutCard.Cell, x, y, columns, rows);

    static UiRect Large(string item, Rarity rarity, int x, int y, int columns, int rows) =>
        ItemCells.Item(new(item, rarity), Slot.Cell, x, y, columns, rows);
}
