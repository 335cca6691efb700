namespace Draskel.Simulation;

/// A place where a character wears one item. All slots work alike; what is special about one stands in its own file.
public interface IEquipmentSlot<TSelf> : IComponent<TSelf> where TSelf : unmanaged, IEquipmentSlot<TSelf>
{
    static abstract EquipmentSlotType SlotType { get; }

    /// A worn item names its slot by a place far outside of every grid.
    static abstract ushort Position { get; }

    /// The item is laid straight when it is put on.
    static virtual bool ClearsRotation => false;

    /// Makes room by dropping the old item where the backpack is full; other slots refuse the new one.
    static virtual bool DropsOldItem => false;

    /// Whoever hears of the drop still finds the item in the slot.
    static virtual bool IsWornWhileDropped => false;

    /// Whether the wearer may take the old item off and put `next` on, which may be none. If not, it says why.
    static virtual string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) => null;

    static abstract ref EntityHandle OwnerOf(ref TSelf slot);

    static abstract ref InventoryItem ItemOf(ref TSelf slot);

    /// Readies the item for use, before others hear of it. What it has used up stays used up: taking a thing off and on gives nothing.
    static virtual void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    static virtual void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    /// The item went into a grid; `replaced` where another item takes its place.
    static virtual void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) { }

    /// The slot was emptied, before grids and the ground hear of it.
    static virtual void TellEmptied(Frame frame, EntityHandle owner) { }
}
