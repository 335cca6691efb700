namespace Draskel.Simulation;

public partial struct QuickActionItemSlot_1 : IEquipmentSlot<QuickActionItemSlot_1>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Action1;
    public static ushort Position => 5000;

    public static string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) =>
        QuickActionItemSlots.WhyKept(frame, frame.Ref<QuickActionItemSlot_1>(owner).QuickActionInventoryItem);

    public static ref EntityHandle OwnerOf(ref QuickActionItemSlot_1 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref QuickActionItemSlot_1 slot) => ref slot.QuickActionInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        QuickActionItemSlots.Prepare(frame, owner, ref item);

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.QuickActionItemEquipped(owner, 1, item.Data.QuickActionItem);

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) =>
        QuickActionItemSlots.TellUnequipped(frame, owner, 1, ref item.Data.QuickActionItem);
}

public partial struct QuickActionItemSlot_2 : IEquipmentSlot<QuickActionItemSlot_2>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Action2;
    public static ushort Position => 5001;

    public static string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next) =>
        QuickActionItemSlots.WhyKept(frame, frame.Ref<QuickActionItemSlot_2>(owner).QuickActionInventoryItem);

    public static ref EntityHandle OwnerOf(ref QuickActionItemSlot_2 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref QuickActionItemSlot_2 slot) => ref slot.QuickActionInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        QuickActionItemSlots.Prepare(frame, owner, ref item);

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.QuickActionItemEquipped(owner, 2, item.Data.QuickActionItem);

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) =>
        QuickActionItemSlots.TellUnequipped(frame, owner, 2, ref item.Data.QuickActionItem);
}

/// What both slots do alike.
file static class QuickActionItemSlots
{
    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not QuickActionItemConfig config) return;
        item.Data.QuickActionItem.Config = config;
        config.Init(frame, owner, ref item.Data.QuickActionItem);
    }

    /// What has been thrown is gone in a moment. Nobody saves it from that by packing it.
    public static string? WhyKept(Frame frame, InventoryItem item) =>
        item.Config.Find(frame) is QuickActionItemConfig config && item.Data.QuickActionItem.IsInUse && config.IsSpent(item.Data.QuickActionItem)
            ? "Still in use"
            : null;

    public static void TellUnequipped(Frame frame, EntityHandle owner, int slot, ref QuickActionItem item)
    {
        frame.Signals.OnQuickActionItemUnequipped(owner, slot, ref item);
        frame.Events.QuickActionItemUnequipped(owner, slot, item);
    }
}
