using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// What the character wears, small enough to stand beside an open box.
public static class WornPanel
{
    public const float Width = 416, Height = 376;
    const float Cell = 96, Left = 16, Top = 72;

    /// In the order of the slots: weapon, armour, two for gear, two for quick items. Null: the slot is free.
    public static UiRect Build(At at, ItemLook? weapon, ItemLook? armor, ItemLook?[] gear, ItemLook?[] quick)
    {
        var panel = new UiRect("Worn", at) { new Plate(), HudParts.Drawing(PaintTitle) };
        Add(panel, weapon, Icon.Gun, 0, 0, 4, 1);
        Add(panel, armor, Icon.Armor, 0, 1, 2, 2);
        for (var i = 0; i < 2; i++) Add(panel, gear[i], Icon.Bolt, 2 + i, 1, 1, 1);
        for (var i = 0; i < 2; i++) Add(panel, quick[i], Icon.Bomb, 2 + i, 2, 1, 1, $"{i + 1}");
        return panel;
    }

    static void Add(UiRect panel, ItemLook? item, int icon, int x, int y, int columns, int rows, string? key = null)
    {
        var at = At.TopLeft(Left + (x + columns / 2f) * Cell, -Top - (y + rows / 2f) * Cell, columns * Cell, rows * Cell);
        var slot = new UiRect("Slot", at) { HudParts.Drawing((paint, area) => Slot.Draw(paint, area, item == null ? icon : 0)) };
        if (item is { } worn) slot.Add(new ItemTile { Look = worn });
        if (key != null) slot.Add(HudParts.Drawing((paint, area) => PaintKey(paint, area, key)));
        panel.Add(slot);
    }

    static void PaintKey(Painter paint, Rect area, string key)
    {
        if (!Fingers.IsTouch) KeyCap.DrawBright(paint, new(area.X + 22, area.Y + 22), key);
    }

    static void PaintTitle(Painter paint, Rect area) => Heading.Draw(paint, new(area.X + 20, area.Y + 36), "Worn");
}
