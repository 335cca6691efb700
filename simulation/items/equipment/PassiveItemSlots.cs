namespace Draskel.Simulation;

public partial struct PassiveItemSlot_1 : IEquipmentSlot<PassiveItemSlot_1>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive1;
    public static ushort Position => 4000;
    public static bool ClearsRotation => true;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot_1 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot_1 slot) => ref slot.PassiveInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) => PassiveItemSlots.Prepare(frame, owner, ref item);

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.PassiveItemEquipped(owner, 1, item.Data.PassiveItem);

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) =>
        PassiveItemSlots.TellUnequipped(frame, owner, 1, ref item.Data.PassiveItem);
}

public partial struct PassiveItemSlot_2 : IEquipmentSlot<PassiveItemSlot_2>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive2;
    public static ushort Position => 4001;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot_2 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot_2 slot) => ref slot.PassiveInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item) => PassiveItemSlots.Prepare(frame, owner, ref item);

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.PassiveItemEquipped(owner, 2, item.Data.PassiveItem);

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced) =>
        PassiveItemSlots.TellUnequipped(frame, owner, 2, ref item.Data.PassiveItem);
}

/// What both slots do alike.
file static class PassiveItemSlots
{
    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not PassiveItemConfig config) return;
        item.Data.PassiveItem.Config = config;
        config.Init(frame, owner, ref item.Data.PassiveItem);
    }

    public static void TellUnequipped(Frame frame, EntityHandle owner, int slot, ref PassiveItem item)
    {
        frame.Signals.OnPassiveItemUnequipped(owner, slot, ref item);
        frame.Events.PassiveItemUnequipped(owner, slot, item);
    }
}
