namespace Draskel.Simulation;

/// <summary>A grid of cells for items: a backpack, a pocket, a box, or what an enemy carries.</summary>
[Component]
public partial struct Inventory
{
    [Most(200)] public ushort CurrentHeight;
    [Most(200)] public ushort CurrentWidth;
    [Most(200)] public ushort InitHeight;
    [Most(200), Allowed(0, 6)] public ushort InitWidth;
    public ushort TotalSlots;           // the last row may be shorter
    private readonly short _gap;
    [WithoutRule] public ItemType RequiredItemType;
    [Most(200)] public HeapList<InventoryItem> InventoryItems;
    public EntityHandle Owner;
}

/// <summary>An item was put into a grid.</summary>
[Signal]
public interface ISignalOnItemAddedToInventory
{
    void OnItemAddedToInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem);
}

/// <summary>One stack falls out of a grid.</summary>
[Signal]
public interface ISignalOnItemDroppedFromInventory
{
    void OnItemDroppedFromInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem);
}

/// <summary>A stack falls out of a grid that loses all its items. <c>quantity</c>: how many equal stacks fall, usually 1.</summary>
[Signal]
public interface ISignalOnItemsDroppedFromInventory
{
    void OnItemsDroppedFromInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem, int quantity);
}
