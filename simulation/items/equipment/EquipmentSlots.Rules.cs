namespace Draskel.Simulation;

/// <summary>What can be done with every slot. <c>slot</c> refers to the data in the frame, so it changes if a handler of a signal changes the slot.</summary>
public static class EquipmentSlots
{
    /// <summary>What the character wears in the slot. The empty item if that is nothing.</summary>
    public static InventoryItem ItemOf(Frame frame, EntityHandle owner, EquipmentSlotType slot) =>
        SlotOrders.All.TryGetValue(slot, out var orders) ? orders.ItemOf(frame, owner) : default;

    /// <summary>Whether a character with these skills may wear items from home in the slot.</summary>
    public static bool IsUnlocked(in UpgradeStats stats, EquipmentSlotType slot) =>
        SlotOrders.All.TryGetValue(slot, out var orders) && orders.IsUnlocked(stats);

    /// <summary>Puts an item into the slot, in place of the one that was there.</summary>
    public static void Set<T>(this ref T slot, Frame frame, ref InventoryItem stack, bool sendEvent) where T : unmanaged, IEquipmentSlot<T>
    {
        var owner = T.OwnerOf(ref slot);
        (stack.X, stack.Y) = (T.Position, T.Position);
        if (T.ClearsRotation) stack.IsRotated = false;

        ref var item = ref T.ItemOf(ref slot);
        item = stack;
        T.Prepare(frame, owner, ref item);
        if (sendEvent) T.TellEquipped(frame, owner, ref item);
        frame.Events.InventoryItemAddedToSlot(owner, item, T.SlotType);
        frame.Signals.OnInventoryItemAddedToSlot(owner, item, T.SlotType);
    }

    /// <summary>Puts an item on that lies in a grid, or comes from outside of all grids. The old item goes into the owner's backpack. False: the backpack has
    /// no room, and the slot doesn't drop its old item. In that case the new item stays where it was.</summary>
    public static bool TryEquip<T>(this ref T slot, Frame frame, InventoryItem stack, EntityHandle source)
        where T : unmanaged, IEquipmentSlot<T>
    {
        var owner = T.OwnerOf(ref slot);
        var hasSource = frame.Has<Inventory>(source);
        if (hasSource) frame.Ref<Inventory>(source).RemoveItem(frame, stack);

        if (!T.ItemOf(ref slot).IsNull() && frame.Has<Inventory>(owner))
        {
            var old = T.ItemOf(ref slot);
            if (frame.Ref<Inventory>(owner).AddWhole(frame, ref old))
            {
                frame.Events.InventoryItemUnequippedToInventory(frame.Ref<Inventory>(owner), old.X, old.Y, T.SlotType);
                T.TellUnequipped(frame, owner, old, replaced: true);
            }
            else
            {
                // A part of the old stack may have gone into the backpack. The slot keeps the rest.
                T.ItemOf(ref slot) = old;
                if (!T.DropsOldItem)
                {
                    if (hasSource) frame.Ref<Inventory>(source).AddItem(frame, stack);
                    return false;
                }

                slot.Drop(frame);
            }
        }

        slot.Set(frame, ref stack, sendEvent: false);
        T.TellEquipped(frame, owner, ref T.ItemOf(ref slot));
        return true;
    }

    /// <summary>Moves the item into the grid of <c>target</c>, its first cell at <c>x</c> and <c>y</c>. <c>wantRotation</c>: it is turned by a quarter. If
    /// <c>target</c> has no grid, the item leaves the raid.</summary>
    public static bool TryUnequip<T>(this ref T slot, Frame frame, EntityHandle target, int x, int y, bool wantRotation)
        where T : unmanaged, IEquipmentSlot<T>
    {
        var owner = T.OwnerOf(ref slot);
        var stack = T.ItemOf(ref slot);
        if (!frame.Has<Inventory>(target))
        {
            T.ItemOf(ref slot) = default;
            frame.Signals.OnInventoryItemRemovedFromSlot(owner, stack, T.SlotType);
            return true;
        }

        if (wantRotation) stack = stack.Turned();
        if (!frame.Ref<Inventory>(target).TryAddItemAtPosition(frame, ref stack, x, y))
        {
            frame.Events.InventoryItemUnequippedToInventoryFailed(frame.Ref<Inventory>(target), (ushort)x, (ushort)y, T.SlotType);
            return false;
        }

        T.ItemOf(ref slot) = default;
        T.TellEmptied(frame, owner);
        frame.Events.InventoryItemUnequippedToInventory(frame.Ref<Inventory>(target), (ushort)x, (ushort)y, T.SlotType);
        T.TellUnequipped(frame, owner, stack, replaced: false);
        return true;
    }

    /// <summary>Drops the item onto the ground.</summary>
    public static void Drop<T>(this ref T slot, Frame frame) where T : unmanaged, IEquipmentSlot<T>
    {
        var owner = T.OwnerOf(ref slot);
        var stack = T.ItemOf(ref slot);
        if (stack.IsNull()) return;

        if (!T.IsWornWhileDropped) T.ItemOf(ref slot) = default;
        frame.Signals.OnItemDroppedFromInventorySlot(owner, ref stack, T.SlotType);
        T.TellEmptied(frame, owner);
        frame.Events.InventoryItemDroppedFromSlot(owner, T.SlotType);
        if (T.IsWornWhileDropped) T.ItemOf(ref slot) = default;
    }

    /// <summary>Takes the item out of the raid. It may go on existing outside, such as in the player's stash.</summary>
    public static void Remove<T>(this ref T slot, Frame frame) where T : unmanaged, IEquipmentSlot<T>
    {
        var owner = T.OwnerOf(ref slot);
        var stack = T.ItemOf(ref slot);
        T.ItemOf(ref slot) = default;
        T.TellEmptied(frame, owner);
        frame.Events.InventoryItemRemovedFromSlot(owner, stack, T.SlotType);
        frame.Signals.OnInventoryItemRemovedFromSlot(owner, stack, T.SlotType);
    }
}
