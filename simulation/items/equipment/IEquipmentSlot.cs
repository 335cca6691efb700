namespace Draskel.Simulation;

/// A place where a character wears one item. All slots work alike; what is special about one stands in its own file.
public interface IEquipmentSlot<TSelf> : IComponent<TSelf> where TSelf : unmanaged, IEquipmentSlot<TSelf>
{
    static abstract EquipmentSlotType SlotType { get; }

    /// The column and row of an item in this slot. They lie far outside of every grid, and so say which slot it is.
    static abstract ushort Position { get; }

    /// Whether an item that lies on its side is laid straight when it is put on.
    static virtual bool ClearsRotation => false;

    /// True: if the backpack is full, the old item is dropped. False: then the new one is refused.
    static virtual bool DropsOldItem => false;

    /// True: handlers of the drop still find the item in the slot.
    static virtual bool IsWornWhileDropped => false;

    /// Why the wearer may not take the old item off and put `next` on, which may be the empty item. Null: he may.
    static virtual string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) => null;

    static abstract ref EntityHandle OwnerOf(ref TSelf slot);

    static abstract ref InventoryItem ItemOf(ref TSelf slot);

    /// Readies the item for use, before events and signals. What it has used up stays used up: taking a thing off and on gives nothing.
    static virtual void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    static virtual void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    /// Raised when the item has gone into a grid. `replaced`: another item takes its place.
    static virtual void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) { }

    /// Raised when the slot has been emptied, before the events about where the item went.
    static virtual void TellEmptied(Frame frame, EntityHandle owner) { }
}
