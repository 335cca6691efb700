namespace Draskel.Simulation;

public static class InventoryHelper
{
    /// <summary>Makes a grid that shows which cells are taken. Each taken cell holds the index of its item in the inventory's list.</summary>
    public static ItemGrid CreateInventoryItemGrid(Frame frame, in Inventory inventory)
    {
        var grid = new ItemGrid(inventory.CurrentWidth, inventory.CurrentHeight, inventory.TotalSlots);
        var items = frame.Heap.List(inventory.InventoryItems);
        for (var i = 0; i < items.Count; i++)
        {
            ref var item = ref items[i];
            if (!item.IsNull()) grid.Lay(i, item.X, item.Y, item.GetRotateSizeX(frame), item.GetRotateSizeY(frame));
        }

        return grid;
    }

    /// <summary>Whether two items would share a cell: <c>item1</c> at <c>endX</c> and <c>endY</c>, and <c>item2</c> at <c>startX</c> and
    /// <c>startY</c>.</summary>
    public static bool DoPositionsOverlap(
        Frame frame, in InventoryItem item1, in InventoryItem item2, int endX, int endY, int startX, int startY) =>
        startX < endX + item1.GetRotateSizeX(frame) && endX < startX + item2.GetRotateSizeX(frame)
        && startY < endY + item1.GetRotateSizeY(frame) && endY < startY + item2.GetRotateSizeY(frame);
}
