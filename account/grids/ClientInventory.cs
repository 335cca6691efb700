using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A grid of items outside of raids. Items lie in it as they do in a backpack, but stacks are never merged.</summary>
public sealed class ClientInventory(RuleContext rules)
{
    public enum TypeInventory { Weapon, Armor, ActionItem, PassiveItem, Outfit, All, Utility }

    /// <summary>An item was removed. The event passes it with the position that it had in the grid.</summary>
    public event Action<InventoryItem>? OnItemRemoved;

    /// <summary>An item was added. The event passes it with its position in the grid.</summary>
    public event Action<InventoryItem>? OnItemAdded;

    /// <summary>Items or cells have changed, so the grid has to be drawn again.</summary>
    public event Action? OnItemUpdated;

    public TypeInventory Type { get; private set; }

    /// <summary>All items of the grid, in the order in which they were added.</summary>
    public List<InventoryItem> InventoryItems { get; } = [];
    public IntPair BaseSize { get; private set; }
    public IntPair CurrentSize { get; private set; }

    /// <summary>How many cells can be used, counted row by row.</summary>
    public int CountSlot { get; private set; }

    /// <summary>Records that this game can't read. They are written back as they were.</summary>
    public UnreadableRecords Unread { get; } = new();

    public void InitClientInventory(TypeInventory type, IntPair size)
    {
        Type = type;
        BaseSize = size;
        CurrentSize = size;
        CountSlot = BasicCountSlots();
    }

    public int BasicCountSlots() => BaseSize.X * BaseSize.Y;

    /// <summary>Sets how many cells can be used, in as many rows as they need. No item moves: cells that hold one are never taken away.</summary>
    public void Resize(int countSlot)
    {
        var used = InventoryItems.Count == 0 ? 0 : InventoryItems.Max(item => LastCell(item) + 1);
        CountSlot = Math.Max(countSlot, used);
        CurrentSize = CurrentSize with { Y = (CountSlot + CurrentSize.X - 1) / Math.Max(CurrentSize.X, 1) };
        UpdateInventory();
    }

    /// <summary>Enlarges a grid for which designers have meanwhile given every player more rows. It keeps the cells that skills have added. <c>rows</c>: 0 or
    /// less changes nothing.</summary>
    public void AddRows(int rows)
    {
        if (rows <= 0) return;
        BaseSize = BaseSize with { Y = BaseSize.Y + rows };
        Resize(CountSlot + (rows * BaseSize.X));
    }

    /// <summary>Puts an item into the first free place, searched row by row. The item isn't rotated for that.</summary>
    public bool TryAddItem(InventoryItem item, out IntPair position)
    {
        position = default;
        if (!FindPlace(item, out var place)) return false;
        position = place;
        Put(item, place);
        return true;
    }

    public bool TryAddItemReturn(InventoryItem item, out InventoryItem placed)
    {
        placed = default;
        if (!FindPlace(item, out var place)) return false;
        placed = Put(item, place);
        return true;
    }

    public bool TryAddItemAtPosition(InventoryItem item, IntPair position) => TryAddItemAtPositionReturn(item, position, out _);

    public bool TryAddItemAtPositionReturn(InventoryItem item, IntPair position, out InventoryItem placed)
    {
        placed = default;
        if (!CanAddItem(item, position)) return false;
        placed = Put(item, position);
        return true;
    }

    /// <summary>Stops at the first item that doesn't fit. Those before it stay in the grid.</summary>
    public bool TryAddItems(IEnumerable<InventoryItem> items) => items.All(item => TryAddItem(item, out _));

    public bool CanAddItem(InventoryItem item) => FindPlace(item, out _);

    /// <summary>Whether the item fits at this position. The cells where it lies now count as free, and so do those of <c>ignored</c>.</summary>
    public bool CanAddItem(InventoryItem item, IntPair position, InventoryItem ignored = default)
    {
        var (width, height) = SizeOf(item);
        using var grid = CreateInventoryItemGrid();
        return grid.IsInside(position.X, position.Y, width, height)
            && grid.IsFree(position.X, position.Y, width, height, NumberOf(item), NumberOf(ignored));
    }

    public bool DoItemsOverlap(InventoryItem a, InventoryItem b)
    {
        var (widthA, heightA) = SizeOf(a);
        var (widthB, heightB) = SizeOf(b);
        var shareColumns = a.X < b.X + widthB && b.X < a.X + widthA;
        var shareRows = a.Y < b.Y + heightB && b.Y < a.Y + heightA;
        return shareColumns && shareRows;
    }

    /// <summary>The item that covers a cell, or the empty one.</summary>
    public InventoryItem GetItem(IntPair position)
    {
        foreach (var item in InventoryItems)
        {
            var (width, height) = SizeOf(item);
            var isInColumns = position.X >= item.X && position.X < item.X + width;
            var isInRows = position.Y >= item.Y && position.Y < item.Y + height;
            if (isInColumns && isInRows) return item;
        }

        return default;
    }

    public bool HasItem(InventoryItem item) => IndexOf(item) >= 0;

    public void RemoveItem(InventoryItem item)
    {
        var index = IndexOf(item);
        if (index < 0)
        {
            rules.Complain($"Item not found in inventory: {item.InstanceId}");
            return;
        }

        var removed = InventoryItems[index];
        InventoryItems.RemoveAt(index);
        OnItemRemoved?.Invoke(removed);
        UpdateInventory();
    }

    public void RemoveAllInventory()
    {
        foreach (var item in InventoryItems.ToArray()) RemoveItem(item);
    }

    /// <summary>Removes all items and unreadable records, without events.</summary>
    public void ClearInventory()
    {
        InventoryItems.Clear();
        Unread.Clear();
    }

    public void UpdateInventory() => OnItemUpdated?.Invoke();

    public void SanitizeInstanceIds()
    {
        for (var i = 0; i < InventoryItems.Count; i++) InventoryItems[i] = InventoryItems[i] with { InstanceId = ItemIdGenerator.Next() };
    }

    public JsonObject ToSave() => new()
    {
        ["Type"] = $"{Type}", ["sizeX"] = BaseSize.X, ["sizeY"] = BaseSize.Y,
        ["sizeCurrentX"] = CurrentSize.X, ["sizeCurrentY"] = CurrentSize.Y, ["CountSlot"] = CountSlot,
        ["items"] = Unread.WriteAll(InventoryItems.Select(item => ItemRecord.Write(rules, item))),
    };

    /// <summary>Loads the grid, and throws if its sizes are missing. Items that can't be read go into <c>Unread</c>. Returns items that no longer fit at their
    /// old position, since designers may have made them larger: the caller has to keep them.</summary>
    public IReadOnlyList<InventoryItem> FromSave(JsonObject saved)
    {
        var type = Enum.Parse<TypeInventory>((string)saved["Type"]!);
        var size = Pair(saved, "sizeX", "sizeY");
        var current = Pair(saved, "sizeCurrentX", "sizeCurrentY");
        var items = saved["items"]!.AsArray();
        Type = type;
        BaseSize = size;
        CurrentSize = current;
        CountSlot = (int?)saved["CountSlot"] is { } count and not 0 ? count : BasicCountSlots();
        ClearInventory();
        var left = new List<InventoryItem>();
        foreach (var item in Unread.ReadAll(items, record => ItemRecord.Read(rules, record)))
            (CanAddItem(item, new() { X = item.X, Y = item.Y }) ? InventoryItems : left).Add(item);
        return left;
    }

    /// <summary>A temporary map of the cells that are taken.</summary>
    public ItemGrid CreateInventoryItemGrid()
    {
        var grid = new ItemGrid(CurrentSize.X, CurrentSize.Y, CountSlot);
        for (var i = 0; i < InventoryItems.Count; i++)
        {
            var (width, height) = SizeOf(InventoryItems[i]);
            grid.Lay(i, InventoryItems[i].X, InventoryItems[i].Y, width, height);
        }

        return grid;
    }

    private static IntPair Pair(JsonObject saved, string x, string y) => new() { X = (int)saved[x]!, Y = (int)saved[y]! };

    private (int Width, int Height) SizeOf(in InventoryItem item)
    {
        if (rules.ConfigOf(item) is not { } config) return default;
        return item.IsRotated ? (config.SizeY, config.SizeX) : (config.SizeX, config.SizeY);
    }

    private bool FindPlace(in InventoryItem item, out IntPair place)
    {
        var (width, height) = SizeOf(item);
        using var grid = CreateInventoryItemGrid();
        var found = grid.TryFind(width, height, out var x, out var y, NumberOf(item));
        place = found ? new() { X = x, Y = y } : default;
        return found;
    }

    private InventoryItem Put(InventoryItem item, IntPair place)
    {
        (item.X, item.Y) = ((ushort)place.X, (ushort)place.Y);
        InventoryItems.Add(item);
        OnItemAdded?.Invoke(item);
        UpdateInventory();
        return item;
    }

    private int IndexOf(InventoryItem item) => InventoryItems.FindIndex(other => other.InstanceId == item.InstanceId);

    /// <summary>The item's index in this grid. <c>Nothing</c>: this grid has no item with the same id at the same position.</summary>
    private int NumberOf(InventoryItem item) => item.IsNull()
        ? ItemGrid.Nothing
        : InventoryItems.FindIndex(other => other.InstanceId == item.InstanceId && other.X == item.X && other.Y == item.Y);

    private int LastCell(in InventoryItem item)
    {
        var (width, height) = SizeOf(item);
        return ((item.Y + height - 1) * CurrentSize.X) + item.X + width - 1;
    }
}
