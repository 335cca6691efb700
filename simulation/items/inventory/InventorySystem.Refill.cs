namespace Draskel.Simulation;

public sealed partial class InventorySystem
{
    /// <summary>Fills the slot again from the backpack: with the same item, one for the same purpose, or any that the slot takes.</summary>
    public void OnQuickActionItemConsumed(
        Frame frame, EntityHandle owner, QuickActionItemConfig config, QuickActionItem quickActionItem, int slotIndex)
    {
        if (!frame.Has<Inventory>(owner) || !TryFindNext(frame, owner, config, out var next)) return;

        if (slotIndex == 1) Equip<QuickActionItemSlot1>(frame, owner, next);
        else if (slotIndex == 2) Equip<QuickActionItemSlot2>(frame, owner, next);

        // The player didn't choose this moment, so a fresh item with `Prewarm` can be used at once, without the pause after the last use.
        if (next.Data.QuickActionItem.IsInitialized) return;
        if (QuickActionItemSystem.TryGetConfig(frame, owner, slotIndex, out var now) && now.Prewarm)
            QuickActionItemSystem.ItemIn(frame, owner, slotIndex).TimeSinceLastUse = now.CooldownDuration;
    }

    private static void Equip<T>(Frame frame, EntityHandle owner, InventoryItem next) where T : unmanaged, IEquipmentSlot<T>
    {
        if (!frame.Has<T>(owner)) return;
        if (frame.Ref<T>(owner).TryEquip(frame, next, owner))
            frame.Events.InventoryItemEquipped(frame.Ref<Inventory>(owner), next.InstanceId, T.SlotType);
        else
            frame.Events.InventoryItemEquippedFailed(frame.Ref<Inventory>(owner), next.InstanceId, T.SlotType);
    }

    private static bool TryFindNext(Frame frame, EntityHandle owner, QuickActionItemConfig used, out InventoryItem next)
    {
        var best = default(InventoryItem);
        var likeness = 0;
        foreach (ref var item in frame.Heap.List(frame.Ref<Inventory>(owner).InventoryItems))
        {
            if (item.Config.Find(frame) is not QuickActionItemConfig config) continue;
            var own = config == used ? 3 : config.Type == used.Type ? 2 : 1;
            if (own <= likeness) continue;
            best = item;
            likeness = own;
        }

        next = best;
        return likeness > 0;
    }
}
