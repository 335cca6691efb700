namespace Draskel.Simulation;

public partial struct PassiveItemSlot_1 : IEquipmentSlot<PassiveItemSlot_1>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive1;
    public static ushort Position => 4000;
    public static bool ClearsRotation => true;
    public static bool DropsOldItem => false;
    public static bool IsWornWhileDropped => false;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot_1 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot_1 slot) => ref slot.PassiveInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not PassiveItemConfig config) return;
        item.Data.PassiveItem.Config = config;
        config.Init(frame, owner, ref item.Data.PassiveItem);
    }

    public static void Finish(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        frame.Events.PassiveItemEquipped(owner, 1, item.Data.PassiveItem);
    }

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced)
    {
        frame.Signals.OnPassiveItemUnequipped(owner, 1, ref item.Data.PassiveItem);
        frame.Events.PassiveItemUnequipped(owner, 1, item.Data.PassiveItem);
    }

    public static void TellEmptied(Frame frame, EntityHandle owner) { }
}

public partial struct PassiveItemSlot_2 : IEquipmentSlot<PassiveItemSlot_2>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive2;
    public static ushort Position => 4001;
    public static bool ClearsRotation => false;
    public static bool DropsOldItem => false;
    public static bool IsWornWhileDropped => false;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot_2 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot_2 slot) => ref slot.PassiveInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not PassiveItemConfig config) return;
        item.Data.PassiveItem.Config = config;
        config.Init(frame, owner, ref item.Data.PassiveItem);
    }

    public static void Finish(Frame frame, EntityHandle owner, ref InventoryItem item) { }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        frame.Events.PassiveItemEquipped(owner, 2, item.Data.PassiveItem);
    }

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced)
    {
        frame.Signals.OnPassiveItemUnequipped(owner, 2, ref item.Data.PassiveItem);
        frame.Events.PassiveItemUnequipped(owner, 2, item.Data.PassiveItem);
    }

    public static void TellEmptied(Frame frame, EntityHandle owner) { }
}
