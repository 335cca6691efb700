namespace Draskel.Simulation;

/// <summary>Carries out players' orders about their grids and slots. Orders about other players' things, or about things that don't exist, are ignored.</summary>
public static class InventoryOrders
{
    public static void Apply(Frame frame, EntityHandle sender, Command command)
    {
        // Nothing can be moved before the raid begins. A player who leaves until then keeps all that he brought, so an item that he had dropped or given away
        // would exist twice.
        if (frame.HasYetToBegin) return;

        // What a player keeps is settled when he gets on board or dies. An item that he gave away after that would exist twice.
        if (frame.IsOutOfRaid(sender) && command is not (RemoveInventoryItemCommand or RemoveEquippedItemCommand)) return;
        switch (command)
        {
            case MoveInventoryItemCommand move
                when MayUse(frame, sender, move.SourceInventory) && MayUse(frame, sender, move.TargetInventory):
                ItemMoves.MoveItem(frame, move);
                break;
            case DropInventoryItemCommand drop when MayUse(frame, sender, drop.SourceInventory):
                Drop(frame, drop.SourceInventory, drop.InstanceId);
                break;
            case DropSlotInventoryItemCommand drop when drop.Owner == sender:
                OfSlot(drop.SlotType)?.Drop(frame, sender);
                break;
            case EquipInventoryItemCommand equip when equip.Owner == sender && MayUse(frame, sender, equip.SourceInventory):
                OfSlot(equip.SlotType)?.Equip(frame, sender, equip.SourceInventory, equip.InstanceId);
                break;
            case UnequipInventoryItemCommand unequip when unequip.Owner == sender:
                if (unequip.TargetInventory.IsNone ? MayTakeOut(frame, sender) : MayUse(frame, sender, unequip.TargetInventory))
                    OfSlot(unequip.SlotType)?.Unequip(frame, sender, unequip.TargetInventory, unequip.X, unequip.Y, unequip.WantRotation);
                break;
            case RemoveEquippedItemCommand remove when remove.Owner == sender && MayTakeOut(frame, sender):
                OfSlot(remove.SlotType)?.Remove(frame, sender);
                break;
            case EquipNewInventoryItemCommand equip when equip.Owner == sender:
                var brought = ItemIds.Admit(frame, equip.InventoryItem);
                OfSlot(equip.SlotType)?.EquipNew(frame, sender, brought);
                break;
            case PickableItemEncounteredActionResultCommand result when result.Owner == sender:
                PickableSystem.Take(frame, sender, result.Pickable, result.Equip);
                break;
            case AddNewInventoryItemCommand add when MayUse(frame, sender, add.Owner):
                AddNew(frame, sender, add);
                break;
            case RemoveInventoryItemCommand remove when MayTakeOut(frame, sender) && MayUse(frame, sender, remove.Owner):
                Remove(frame, remove.Owner, remove.InstanceId);
                break;
            case DropNewInventoryItemCommand drop when drop.Owner == sender && drop.InventoryItem.Config.Find(frame) != null:
                InventorySystem.Drop(frame, sender, ItemIds.Admit(frame, drop.InventoryItem));
                break;
            case UpgradeInventoryItemCommand upgrade when upgrade.Owner == sender:
                Upgrade(frame, sender, upgrade.InstanceId);
                break;
        }
    }

    /// <summary>Whether the sender may use a grid: his own backpack and pocket, and the open box that he is looking into. On the ground he may use
    /// none: he could save things from his rivals by putting them into his pocket.</summary>
    private static bool MayUse(Frame frame, EntityHandle sender, EntityHandle inventory)
    {
        if (!frame.Has<Inventory>(inventory) || frame.IsDown(sender)) return false;
        if (inventory == sender || (frame.TryGet(sender, out PlayerCharacter own) && own.PocketSlots == inventory)) return true;
        return !frame.Has<Enemy>(inventory) && frame.IsLookingInto(sender, inventory);
    }

    /// <summary>Whether the sender may remove items from the raid. In a raid with other players he may do so only once he has left with his items: what he
    /// loses is for them to find.</summary>
    private static bool MayTakeOut(Frame frame, EntityHandle sender) =>
        frame.IsForOne || frame.RuntimeConfig.IsLobby || frame.IsAboard(sender);

    private static bool TryFind(Frame frame, EntityHandle inventory, int instanceId, out InventoryItem item)
    {
        item = frame.Has<Inventory>(inventory) ? frame.Ref<Inventory>(inventory).GetItem(frame, instanceId) : default;
        return !item.IsNull();
    }

    private static void Drop(Frame frame, EntityHandle source, int instanceId)
    {
        if (!TryFind(frame, source, instanceId, out var item)) return;
        frame.Ref<Inventory>(source).DropItem(frame, item);
        frame.Events.InventoryItemDropped(frame.Ref<Inventory>(source), instanceId);
        ItemMoves.TellIfEmpty(frame, source);
    }

    private static void Remove(Frame frame, EntityHandle source, int instanceId)
    {
        if (!TryFind(frame, source, instanceId, out var item)) return;
        frame.Ref<Inventory>(source).DestroyItem(frame, item);
        ItemMoves.TellIfEmpty(frame, source);
    }

    /// <summary>Adds an item from outside of the raid. If its place is taken, the item goes elsewhere in the grid, or falls at the player's feet: his client
    /// has already removed it from its own grids.</summary>
    private static void AddNew(Frame frame, EntityHandle sender, AddNewInventoryItemCommand add)
    {
        var item = ItemIds.Admit(frame, add.InventoryItem);
        if (item.Config.Find(frame) is not { } config) return;
        if (config is WeaponConfig weapon) item.Data.Weapon.Config = weapon;
        ref var target = ref frame.Ref<Inventory>(add.Owner);
        var isAdded = target.TryAddItemAtPosition(frame, ref item, add.X, add.Y) || target.AddWhole(frame, ref item);
        if (!isAdded) InventorySystem.Drop(frame, sender, item);
    }

    private static void Upgrade(Frame frame, EntityHandle owner, int instanceId)
    {
        if (frame.TryGet(owner, out Inventory inventory) && inventory.PlaceOf(frame, instanceId) is var place and >= 0)
            frame.Heap.List(inventory.InventoryItems)[place].Upgrade(frame, owner);
        UpgradeWorn<WeaponSlot>(frame, owner, instanceId);
        UpgradeWorn<ArmorSlot>(frame, owner, instanceId);
    }

    private static void UpgradeWorn<T>(Frame frame, EntityHandle owner, int instanceId) where T : unmanaged, IEquipmentSlot<T>
    {
        if (!frame.Has<T>(owner)) return;
        ref var item = ref T.ItemOf(ref frame.Ref<T>(owner));
        if (!item.IsNull() && item.InstanceId == instanceId) item.Upgrade(frame, owner);
    }

    private static SlotOrders? OfSlot(EquipmentSlotType slot) => SlotOrders.All.GetValueOrDefault(slot);
}
