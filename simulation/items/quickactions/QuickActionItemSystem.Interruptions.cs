/*
 * Ends the use of quick-action items when a signal reports something that interrupts them or takes
 * them out of their slot. While an item is in its slot, most handlers go through Interrupt, and
 * Cancel then switches it off and consumes it if it is spent. Once it has left the slot, they
 * switch off the item that the signal hands them instead of looking into the slot. Full health has
 * a path of its own, which alone here passes consumeCooldown: true.
 */
namespace Draskel.Simulation;

// What interrupts the use of an item.
public sealed partial class QuickActionItemSystem :
    ISignalOnDamage, ISignalOnDashStarted, ISignalOnFullyHealed, ISignalOnQuickActionItemUnequipped, ISignalOnItemDroppedFromInventorySlot,
    ISignalOnInventoryItemRemovedFromSlot, ISignalOnPlayerBagOpened, ISignalOnStunned, ISignalOnKnockedDown,
    ISignalOnWeaponAction, ISignalOnWeaponAnticipation
{
    /// <summary>
    /// The team check needs a PlayerLink on both sides, so damage from a source without one goes on
    /// to Interrupt. Damage that players do to themselves counts as a mate's.
    /// </summary>
    public void OnDamage(Frame frame, DamageInfo damageInfo)
    {
        // Hits by mates don't interrupt a use.
        if (frame.TryGet(damageInfo.Source, out PlayerLink source) && frame.TryGet(damageInfo.Target, out PlayerLink target)
            && source.TeamId == target.TeamId) return;
        Interrupt(frame, damageInfo.Target, CancelCauses.OnDamage);
    }

    public void OnDashStarted(Frame frame, EntityHandle source) => Interrupt(frame, source, CancelCauses.OnDash);
    public void OnPlayerBagOpened(Frame frame, EntityHandle character) => Interrupt(frame, character, CancelCauses.OnInventoryOpened);

    public void OnWeaponAnticipation(Frame frame, Weapon weapon, EntityHandle source) =>
        Interrupt(frame, source, CancelCauses.OnWeaponUse);

    /// <summary>
    /// The action has the same cause as the wind-up before it, so it can also end an item that was
    /// started between the two.
    /// </summary>
    public void OnWeaponAction(Frame frame, Weapon weapon, EntityHandle source) => Interrupt(frame, source, CancelCauses.OnWeaponUse);
    public void OnStunned(Frame frame, StunInfo stunInfo) => Interrupt(frame, stunInfo.Target, null);
    public void OnKnockedDown(Frame frame, KnockDownInfo knockDownInfo) => Interrupt(frame, knockDownInfo.Target, null);

    public void OnFullyHealed(Frame frame, EntityHandle character)
    {
        for (var slot = 1; slot <= 2; slot++)
        {
            if (!TryGetConfig(frame, character, slot, out var config) || !config.CancelCauses.HasFlag(CancelCauses.OnFullLife)) continue;
            ref var item = ref ItemIn(frame, character, slot);
            if (!item.IsInUse) continue;
            config.Deactivate(frame, character, ref item, slot, consumeCooldown: true);
            // Deactivate has already run, so IsDone and the event see the item's state after it.
            // Cancel, in contrast, asks IsSpent before.
            EndOrConsume(frame, character, slot, config, item);
        }
    }

    /// <summary>Switches off an item that went from its slot into a grid.</summary>
    public void OnQuickActionItemUnequipped(Frame frame, EntityHandle owner, int slotIndex, ref QuickActionItem quickActionItem)
    {
        if (!quickActionItem.IsInUse || quickActionItem.Config.Find(frame) is not { } config) return;
        config.Deactivate(frame, owner, ref quickActionItem, slotIndex, consumeCooldown: false);
        frame.Events.QuickActionItemCancelled(owner, config.Id, quickActionItem, slotIndex);
    }

    public void OnItemDroppedFromInventorySlot(Frame frame, EntityHandle source, ref InventoryItem inventoryItem, EquipmentSlotType slot)
    {
        // SwitchOff returns an index even if the item wasn't in use, so the event doesn't depend
        // on that.
        if (SwitchOff(frame, source, ref inventoryItem, slot) is { } index)
            frame.Events.QuickActionItemUnequipped(source, index, inventoryItem.Data.QuickActionItem);
    }

    public void OnInventoryItemRemovedFromSlot(Frame frame, EntityHandle owner, InventoryItem inventoryItem, EquipmentSlotType slot) =>
        SwitchOff(frame, owner, ref inventoryItem, slot);

    /// <summary>Switches off an item that has left its slot, and returns the slot's number. Null: it is another kind of item.</summary>
    private static int? SwitchOff(Frame frame, EntityHandle owner, ref InventoryItem item, EquipmentSlotType slot)
    {
        if (slot is not (EquipmentSlotType.Action1 or EquipmentSlotType.Action2)) return null;
        if (item.Data.Kind != ItemData.QuickActionItemKind || item.Config.Find(frame) is not QuickActionItemConfig config) return null;
        var index = slot == EquipmentSlotType.Action1 ? 1 : 2;
        if (item.Data.QuickActionItem.IsInUse)
            config.Deactivate(frame, owner, ref item.Data.QuickActionItem, index, consumeCooldown: false);
        return index;
    }

    /// <summary>Interrupts the use of those items in the character's slots that <c>cause</c> interrupts. Null: interrupts the use of all items there.</summary>
    private static void Interrupt(Frame frame, EntityHandle entity, CancelCauses? cause)
    {
        for (var slot = 1; slot <= 2; slot++)
        {
            // The config is looked up first because ItemIn is only valid for a slot that holds an
            // item.
            if (!TryGetConfig(frame, entity, slot, out var config) || !ItemIn(frame, entity, slot).IsInUse) continue;
            // A dash doesn't end an item whose CancelCauses hold only OnDamage; a stun, which
            // passes null, does.
            if (cause is not { } reason || config.CancelCauses.HasFlag(reason)) Cancel(frame, entity, slot, config);
        }
    }

    private static void EndOrConsume(Frame frame, EntityHandle entity, int slot, QuickActionItemConfig config, in QuickActionItem item)
    {
        // An item with a charge left stays in its slot, and only the cancel event is raised.
        if (item.CurrentCharges < 1 && config.IsDone(frame, item)) Consume(frame, entity, slot, config);
        else frame.Events.QuickActionItemCancelled(entity, config.Id, item, slot);
    }
}
