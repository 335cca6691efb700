using System.Runtime.InteropServices;

namespace Draskel.Simulation;

public partial struct Inventory
{
    public void Init(Frame frame, EntityHandle entity)
    {
        Owner = entity;
        CurrentWidth = InitWidth;
        CurrentHeight = InitHeight;
        TotalSlots = unchecked((ushort)(InitWidth * InitHeight));
        InventoryItems = frame.Heap.Allocate<InventoryItem>();
    }

    /// <summary>Adds cells, as further rows.</summary>
    public void ResizePlayerInventoryWithUpgrade(int upgradeSizeCharacter)
    {
        if (upgradeSizeCharacter == 0 || CurrentWidth == 0) return;
        CurrentHeight += Rows(upgradeSizeCharacter, CurrentWidth);
        TotalSlots = unchecked((ushort)(TotalSlots + upgradeSizeCharacter));
    }

    public void ResizeInventory(int countSlots, int maxWidth)
    {
        CurrentWidth = unchecked((ushort)maxWidth);
        TotalSlots = unchecked((ushort)countSlots);
        CurrentHeight = Rows(countSlots, maxWidth);
    }

    /// <summary>Whether the item lies within the grid. Players send <c>x</c> and <c>y</c>, so they may be any number. Nothing is added to them, since the sum
    /// could overflow.</summary>
    public readonly bool BoundaryCheck(Frame frame, in InventoryItem item, int x, int y) =>
        x >= 0 && y >= 0 && x <= CurrentWidth - item.GetRotateSizeX(frame) && y <= CurrentHeight - item.GetRotateSizeY(frame);

    /// <summary>Whether the place is free. Cells of the item itself and of the ignored one count as free.</summary>
    public readonly bool CanAddItem(
        Frame frame, in ItemGrid grid, in InventoryItem item, int x, int y, in InventoryItem ignored = default) =>
        BoundaryCheck(frame, item, x, y)
        && grid.IsFree(x, y, item.GetRotateSizeX(frame), item.GetRotateSizeY(frame), PlaceOf(frame, item), PlaceOf(frame, ignored));

    public readonly bool CanAddItem(Frame frame, in InventoryItem item, int x, int y, in InventoryItem ignored = default)
    {
        using var grid = InventoryHelper.CreateInventoryItemGrid(frame, this);
        return CanAddItem(frame, grid, item, x, y, ignored);
    }

    /// <summary>Whether the item, or a part of its stack, finds a place. The cell is -1, -1 where it would top up another stack.</summary>
    public readonly bool CanAddItem(Frame frame, in InventoryItem item, out int foundX, out int foundY, in InventoryItem ignored = default)
    {
        using var grid = InventoryHelper.CreateInventoryItemGrid(frame, this);
        (foundX, foundY) = (-1, -1);
        return FindStack(frame, grid, item) >= 0
            || grid.TryFind(
                item.GetRotateSizeX(frame), item.GetRotateSizeY(frame), out foundX, out foundY,
                PlaceOf(frame, item), PlaceOf(frame, ignored));
    }

    /// <summary>Whether the item, or a part of its stack, finds a place as it lies or on its side: <c>AddWhole</c> would add at least that part.</summary>
    public readonly bool HasRoomFor(Frame frame, in InventoryItem item) =>
        CanAddItem(frame, item, out _, out _) || CanAddItem(frame, item.Turned(), out _, out _);

    /// <summary>Adds the item to one stack of the same kind, or puts it into the first free place. What the other stack couldn't take is left in <c>item</c>
    /// and lies nowhere: <c>AddWhole</c> adds that, too.</summary>
    public readonly bool TryAddItem(Frame frame, ref InventoryItem item, out int remainingStackSize, bool ignoreStackSize)
    {
        remainingStackSize = 0;
        using var grid = InventoryHelper.CreateInventoryItemGrid(frame, this);
        if (!ignoreStackSize)
        {
            remainingStackSize = item.StackSize;
            var place = FindStack(frame, grid, item);
            if (place >= 0)
            {
                ref var stack = ref frame.Heap.List(InventoryItems)[place];
                var moved = (ushort)Math.Min(item.StackSize, stack.Config.Find(frame)!.MaxStackSize - stack.StackSize);
                stack.StackSize += moved;
                item.StackSize -= moved;
                remainingStackSize = item.StackSize;
                return true;
            }
        }

        return grid.TryFind(item.GetRotateSizeX(frame), item.GetRotateSizeY(frame), out var x, out var y, PlaceOf(frame, item))
            && Put(frame, ref item, x, y);
    }

    /// <summary>Adds the whole stack, if need be in several places, and on its side if it fits no other way. False: there is no room for some or all of it, and
    /// <c>item</c> holds what is left.</summary>
    public readonly bool AddWhole(Frame frame, ref InventoryItem item)
    {
        while (item.StackSize > 0)
        {
            var before = item.StackSize;
            if (!TryAddEitherWay(frame, ref item)) return false;
            if (item.StackSize == before) return true; // placed, not topped up
        }

        return true;
    }

    public readonly bool TryAddItemAtPosition(Frame frame, ref InventoryItem item, int lookupX, int lookupY)
    {
        using var grid = InventoryHelper.CreateInventoryItemGrid(frame, this);
        return CanAddItem(frame, grid, item, lookupX, lookupY) && Put(frame, ref item, lookupX, lookupY);
    }

    /// <summary>Adds the item at its own place, without a check, an event or a signal.</summary>
    public readonly void AddItem(Frame frame, InventoryItem item)
    {
        if (item.Config.Find(frame) is { } config) item.Type = config.ItemType;
        frame.Heap.List(InventoryItems).Add(item);
    }

    public readonly void RemoveItem(Frame frame, in InventoryItem item)
    {
        var place = PlaceOf(frame, item.InstanceId);
        if (place >= 0) frame.Heap.List(InventoryItems).RemoveAt(place);
    }

    public readonly void DestroyItem(Frame frame, InventoryItem item)
    {
        frame.Events.InventoryItemDestroyed(this, item.InstanceId);
        RemoveItem(frame, item);
    }

    /// <summary>Drops an item onto the ground. Handlers of the signal still find it in the list.</summary>
    public readonly void DropItem(Frame frame, InventoryItem item)
    {
        var place = PlaceOf(frame, item.InstanceId);
        if (place < 0) return;
        frame.Signals.OnItemDroppedFromInventory(Owner, this, ref frame.Heap.List(InventoryItems)[place]);
        RemoveItem(frame, item);
    }

    public readonly void DropAll(Frame frame)
    {
        var items = frame.Heap.List(InventoryItems);
        for (var i = 0; i < items.Count; i++)
        {
            // Stacks that are equal in every field, even in their id, raise one signal together. Only faulty data has such stacks.
            var item = items[i];
            if (CountEqual(items.Span[..i], item) > 0) continue;
            frame.Signals.OnItemsDroppedFromInventory(Owner, this, ref item, 1 + CountEqual(items.Span[(i + 1)..], item));
            frame.Events.InventoryItemDropped(this, item.InstanceId);
        }

        items.Clear();
    }

    /// <summary>The index of the item whose left upper cell is at <c>x</c> and <c>y</c>, or -1.</summary>
    public readonly int GetItemPointerAtPosition(Frame frame, int x, int y)
    {
        var items = frame.Heap.List(InventoryItems);
        for (var i = 0; i < items.Count; i++)
        {
            if (items[i].X == x && items[i].Y == y) return i;
        }

        return -1;
    }

    /// <summary>The place in the list of the item with this id, or -1.</summary>
    public readonly int PlaceOf(Frame frame, int instanceId)
    {
        var items = frame.Heap.List(InventoryItems);
        for (var i = 0; i < items.Count; i++)
        {
            if (items[i].InstanceId == instanceId) return i;
        }

        return -1;
    }

    /// <summary>A copy of the item with this id. The empty item if there is none.</summary>
    public readonly InventoryItem GetItem(Frame frame, int instanceId)
    {
        var place = PlaceOf(frame, instanceId);
        return place < 0 ? default : frame.Heap.List(InventoryItems)[place];
    }

    public readonly int GetOccupiedSlots(Frame frame)
    {
        using var grid = InventoryHelper.CreateInventoryItemGrid(frame, this);
        return grid.CountTaken();
    }

    private readonly bool TryAddEitherWay(Frame frame, ref InventoryItem item)
    {
        if (TryAddItem(frame, ref item, out _, ignoreStackSize: false)) return true;
        var turned = item.Turned();
        if (!TryAddItem(frame, ref turned, out _, ignoreStackSize: false)) return false;
        item = turned;
        return true;
    }

    private static ushort Rows(int slots, int width) => unchecked((ushort)((slots + width - 1) / width));

    private static int CountEqual(ReadOnlySpan<InventoryItem> items, in InventoryItem item)
    {
        var count = 0;
        foreach (ref readonly var other in items) count += AreEqual(other, item) ? 1 : 0;
        return count;
    }

    private static bool AreEqual(in InventoryItem a, in InventoryItem b) =>
        MemoryMarshal.AsBytes(new ReadOnlySpan<InventoryItem>(in a))
            .SequenceEqual(MemoryMarshal.AsBytes(new ReadOnlySpan<InventoryItem>(in b)));

    private readonly int PlaceOf(Frame frame, in InventoryItem item) => item.IsNull() ? ItemGrid.Nothing : PlaceOf(frame, item.InstanceId);

    /// <summary>A stack of the same kind that has room, in reading order of the cells.</summary>
    private readonly int FindStack(Frame frame, in ItemGrid grid, in InventoryItem item)
    {
        if (item.StackSize == 0 || item.Config.Find(frame) is not { MaxStackSize: > 1 } config) return -1;
        var items = frame.Heap.List(InventoryItems);
        for (var y = 0; y < grid.Height; y++)
        {
            for (var x = 0; x < grid.Width; x++)
            {
                var place = grid[x, y];
                if (place == ItemGrid.Nothing) continue;
                if (items[place].Config == item.Config && items[place].StackSize < config.MaxStackSize) return place;
            }
        }

        return -1;
    }

    private readonly bool Put(Frame frame, ref InventoryItem item, int x, int y)
    {
        (item.X, item.Y) = ((ushort)x, (ushort)y);
        if (item.Config.Find(frame) is { } config) item.Type = config.ItemType;
        frame.Heap.List(InventoryItems).Add(item);
        frame.Signals.OnItemAddedToInventory(Owner, this, ref item);
        frame.Events.InventoryItemAdded(this, (ushort)x, (ushort)y, item);
        return true;
    }
}
