using Draskel.Engine;
using Draskel.Engine.Drawing;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Engine.Widgets.Raid;

namespace Draskel.Client.Gallery.Samples;

/// The bag beside a crate that is still being searched. The raid goes on around it.
static class OpenBag
{
    const float Cell = Slot.Cell, Aside = 580;

    [Scene("look/bag")]
    static Node Build() => new()
    {
        new Node { new Landscape { Map = "desert" } }, Town.RaidCamera(new(4, 0, 4)),
        Extras.Person(Extras.Scout, 4, 4, 160, "rifle", Poses.Kneel),
        new UiRect("Screen")
        {
            new Canvas(), new UiRect("Dark", At.Full()) { new Plate(Ground.Dim) }, new UiRect("Hud", At.Full()) { new Painted(PaintHud) },
            new UiRect("Close", At.TopRight(-100, -92, 72, 64)) { new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool } },
            Backpack(), Details(), Worn(), Crate(),
        },
    };

    /// What a player must see even now.
    static void PaintHud(Painter paint, Rect area)
    {
        RaidClock.Draw(paint, new(860, 12, 200, 48), 277);
        AmmoBar.Draw(paint, new(720, 979, 480, 18), 17, 24);
        HealthBar.Draw(paint, new(720, 1014, 480, 32), 84, 100, 40, 50, ghost: .84f, time: 1);
    }

    static UiRect Backpack() => BackpackPanel.Build(At.Middle(-Aside, 0, BackpackPanel.Width, BackpackPanel.Height), "8 / 12",
        [
            ItemCells.Item(new("smg", Rarity.Common), Cell, 0, 0, 2), ItemCells.Item(new("ring", Rarity.Common), Cell, 2, 0),
            ItemCells.Item(new("coin", Rarity.Common, Count: 40), Cell, 3, 0),
            ItemCells.Item(new("plate", Rarity.Uncommon), Cell, 0, 1, 2, 2),
        ],
        ItemCells.Item(new("keycard", Rarity.Common), Cell, 0, 0));

    static UiRect Crate() => BoxPanel.Build(At.Middle(Aside, 0, BoxPanel.Width, BoxPanel.Height), "Crate", "3 of 6 found",
        new() { Caption = "Take all", Style = ButtonStyle.Next },
        ItemCells.Item(new("burst_rifle", Rarity.Uncommon), Cell, 0, 0, 3, chosen: true),
        ItemCells.Item(new("pills", Rarity.Common), Cell, 3, 0),
        ItemCells.Item(new("painting", Rarity.Epic), Cell, 0, 1, 2, 2), Searched(new("pistol", Rarity.Uncommon), 2, 1, 2),
        ItemCells.Covered(Cell, 2, 2), ItemCells.Covered(Cell, 3, 2, 1, 2));

    /// Its lid lifts after a while.
    static UiRect Searched(ItemLook look, int x, int y, int columns)
    {
        const float foundAt = 2.5f, searchSeconds = 4;
        var tile = ItemCells.Item(look, Cell, x, y, columns);
        tile.Add(new Painted((_, _) => tile.Get<ItemTile>()!.Searched = 1 + (Clock.Time - foundAt) / searchSeconds));
        return tile;
    }

    static UiRect Details() => ItemDetails.Build(At.Middle(0, 196, ItemDetails.Width, ItemDetails.Height),
        "Burst rifle", Rarity.Uncommon, "Weapon  3 × 1", beak: 155,
        [new("Damage", 22, 18, 40), new("Fire rate", 6, 7.5f, 12, "/s"), new("Critical", 15, 10, 40, "%"), new("Clip", 24, 24, 60)],
        new JuicyButton { Caption = "Equip", Style = ButtonStyle.Own, Key = Key.G }, new JuicyButton { Caption = "Take" });

    static UiRect Worn() => WornPanel.Build(At.Middle(0, -212, WornPanel.Width, WornPanel.Height),
        new("rifle", Rarity.Common), new("vest", Rarity.Common), [new("dasher_boots", Rarity.Uncommon), null],
        [new("heal_kit", Rarity.Uncommon), new("grenade", Rarity.Common, Count: 3)]);
}
