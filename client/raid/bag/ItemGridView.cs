using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The cells of a bag or box with what lies in them. Pressing an item tells it.
public sealed class ItemGridView : Control
{
    /// In canvas units. Smaller than in the stash: a bag is looked into while others shoot.
    const float Cell = 96;

    public static float Scale => Cell / Slot.Cell;

    /// Whose inventory it is. None: nothing is shown.
    public EntityHandle Owner { get; set; }
    public Notice<InventoryItem> Chosen { get; } = new();

    public override void Click(PointerEvent e)
    {
        if (!TryRead(out var frame, out var inventory) || !Rectangle.ScreenToLocal(e.Position, out var at)) return;
        var corner = Rectangle.Size * Rectangle.Pivot;
        var (x, y) = ((int)((at.X + corner.X) / Cell), (int)((Rectangle.Size.Y - at.Y - corner.Y) / Cell));
        var place = inventory.GetItemPointerAtPosition(frame, x, y);
        if (place >= 0) Chosen.Raise(frame.Heap.List(inventory.InventoryItems)[place]);
    }

    protected override void Paint(Painter paint, Rect area)
    {
        if (!TryRead(out var frame, out var inventory)) return;
        using var small = paint.Scaled(new(area.X, area.Y), Scale);
        for (var i = 0; i < inventory.TotalSlots; i++)
            Slot.Draw(paint, Cells(area, i % inventory.CurrentWidth, i / inventory.CurrentWidth, 1, 1));
        foreach (ref var item in frame.Heap.List(inventory.InventoryItems))
            if (item.Config.Find(frame) is { } config)
                Tile.Draw(paint, Cells(area, item.X, item.Y, config.SizeX, config.SizeY), Looks.Of(item, config), turned: item.IsRotated ? 1 : 0);
    }

    static Rect Cells(Rect area, int x, int y, int columns, int rows) =>
        new(area.X + x * Slot.Cell, area.Y + y * Slot.Cell, columns * Slot.Cell, rows * Slot.Cell);

    bool TryRead(out Frame frame, out Inventory inventory)
    {
        (frame, inventory) = (null!, default);
        if (!Q.IsRunning || !Q.FP.Has<Inventory>(Owner)) return false;
        (frame, inventory) = (Q.FP, Q.FP.Ref<Inventory>(Owner));
        return true;
    }
}

static class Looks
{
    public static ItemLook Of(in InventoryItem item, ItemConfig config) => new(ItemManager.GetItem(config.ID)!.Model, (RarityLook)(int)config.Rarity, item.StackSize);
}
