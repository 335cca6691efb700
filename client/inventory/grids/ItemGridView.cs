using Draskel.Engine.Drawing;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// The cells of a bag or box with what lies in them, as large as its rectangle lets them be. Pressing an item tells it.
public sealed class ItemGridView : Control
{
    readonly List<InventoryItem> items = [];
    int columns = 1, slots;

    public Notice<InventoryItem> Chosen { get; } = new();

    /// The instance id of the item that has a ring around it.
    public int? Marked { get; set; }
    public int Count => items.Count;

    /// In canvas units.
    float Cell => MathF.Min(Slot.Cell, MathF.Min(Rectangle.Size.X / columns, Rectangle.Size.Y / MathF.Ceiling(slots / (float)columns)));

    /// The last row may be shorter.
    public void Show(int columns, int slots, ReadOnlySpan<InventoryItem> items)
    {
        (this.columns, this.slots) = (Math.Max(1, columns), slots);
        this.items.Clear();
        this.items.AddRange(items);
    }

    public void Show(Frame frame, in Inventory inventory)
    {
        Show(inventory.CurrentWidth, inventory.TotalSlots, []);
        foreach (ref var item in frame.Heap.List(inventory.InventoryItems)) items.Add(item);
    }

    public InventoryItem? Find(int? instanceId)
    {
        foreach (var item in items)
            if (item.InstanceID == instanceId) return item;
        return null;
    }

    public override void Click(PointerEvent e)
    {
        if (At(e.Position) is { } item) Chosen.Raise(item);
    }

    protected override void Paint(Painter paint, Rect area)
    {
        var hovered = Fingers.IsTouch ? null : At(Fingers.Cursor)?.InstanceID;
        using var moved = paint.Moved(area.X + Margin, area.Y);
        using var fitted = paint.Scaled(default, Cell / Slot.Cell);
        for (var i = 0; i < slots; i++) Slot.Draw(paint, new(i % columns * Slot.Cell, i / columns * Slot.Cell, Slot.Cell, Slot.Cell));
        foreach (var item in items)
        {
            if (ItemRecord.ConfigOf(item) is not { } config) continue;
            var state = new WidgetState { Hovered = item.InstanceID == hovered ? 1 : 0, Focused = item.InstanceID == Marked ? 1 : 0 };
            var unturned = Rect.Around(CellsOf(item, config).Centre, config.SizeX * Slot.Cell, config.SizeY * Slot.Cell);
            Tile.Draw(paint, unturned, Looks.Of(item, config), state, turned: item.IsRotated ? 1 : 0);
        }
    }

    /// Left and right of a grid that is narrower than its rectangle.
    float Margin => (Rectangle.Size.X - Cell * columns) / 2;

    static Rect CellsOf(in InventoryItem item, ItemConfig config)
    {
        var (width, height) = item.IsRotated ? (config.SizeY, config.SizeX) : (config.SizeX, config.SizeY);
        return new(item.X * Slot.Cell, item.Y * Slot.Cell, width * Slot.Cell, height * Slot.Cell);
    }

    InventoryItem? At(Vector2 pixel)
    {
        if (!Rectangle.ScreenToLocal(pixel, out var local)) return null;
        var fromCorner = local + Rectangle.Size * Rectangle.Pivot;
        var place = new Vector2(fromCorner.X - Margin, Rectangle.Size.Y - fromCorner.Y) * (Slot.Cell / Cell);
        foreach (var item in items)
            if (ItemRecord.ConfigOf(item) is { } config && CellsOf(item, config).Contains(place)) return item;
        return null;
    }
}
