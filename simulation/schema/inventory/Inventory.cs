namespace Draskel.Simulation;

/// A grid of cells for items: a backpack, a pocket, a box, what a dead character leaves behind.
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

/// An item was put into a grid.
[Signal]
public interface ISignalOnItemAddedToInventory
{
    void OnItemAddedToInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem);
}

/// A stack falls out of a grid as it is.
[Signal]
public interface ISignalOnItemDroppedFromInventory
{
    void OnItemDroppedFromInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem);
}

/// A stack falls out of a grid piece by piece.
[Signal]
public interface ISignalOnItemsDroppedFromInventory
{
    void OnItemsDroppedFromInventory(Frame frame, EntityHandle source, Inventory inventory, ref InventoryItem inventoryItem, int quantity);
}
