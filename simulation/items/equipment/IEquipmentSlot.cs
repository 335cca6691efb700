namespace Draskel.Simulation;

/// <summary>A place where a character wears one item. All slots work alike; what is special about one stands in its own file.</summary>
public interface IEquipmentSlot<TSelf> : IComponent<TSelf> where TSelf : unmanaged, IEquipmentSlot<TSelf>
{
    static abstract EquipmentSlotType SlotType { get; }

    /// <summary>The column and row of an item in this slot. They lie far outside of every grid, and so say which slot it is.</summary>
    static abstract ushort Position { get; }

    /// <summary>Whether an item that lies on its side is laid straight when it is put on.</summary>
    static virtual bool ClearsRotation => false;

    /// <summary>True: if the backpack is full, the old item is dropped. False: then the new one is refused.</summary>
    static virtual bool DropsOldItem => false;

    /// <summary>True: handlers of the drop still find the item in the slot.</summary>
    static virtual bool IsWornWhileDropped => false;

    /// <summary>Why the wearer may not take the old item off and put <c>next</c> on, which may be the empty item. Null: he may.</summary>
    static virtual string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) => null;

    static abstract ref EntityHandle OwnerOf(ref TSelf slot);

    static abstract ref InventoryItem ItemOf(ref TSelf slot);

    /// <summary>Prepares the item for use, before events and signals are raised. Used-up charges stay used up: a player gains nothing by taking an item off and
    /// putting it on again.</summary>
    static virtual void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    static virtual void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    /// <summary>Called when the item has gone into a grid. <c>replaced</c>: another item takes its place.</summary>
    static virtual void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) { }

    /// <summary>Called when the slot has been emptied, before the events about where the item went.</summary>
    static virtual void TellEmptied(Frame frame, EntityHandle owner) { }
}
