/*
 * Describes the two slots for passive items: each struct gives its type, number, position and
 * access to its own fields, and IPassiveItemSlot does the rest for both. The shared code tells
 * them apart through TSelf, whose Number goes into the events and the signal. The numbers match
 * the GearSlotUnlock levels from which SlotOrders counts the slots as unlocked.
 */
namespace Draskel.Simulation;

public partial struct PassiveItemSlot1 : IPassiveItemSlot<PassiveItemSlot1>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive1;
    public static int Number => 1;
    public static ushort Position => 4000;
    public static bool ClearsRotation => true;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot1 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot1 slot) => ref slot.PassiveInventoryItem;
}

public partial struct PassiveItemSlot2 : IPassiveItemSlot<PassiveItemSlot2>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Passive2;
    public static int Number => 2;
    public static ushort Position => 4001;

    public static ref EntityHandle OwnerOf(ref PassiveItemSlot2 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref PassiveItemSlot2 slot) => ref slot.PassiveInventoryItem;
}

/// <summary>What the two slots for passive items have in common.</summary>
public interface IPassiveItemSlot<TSelf> : IEquipmentSlot<TSelf> where TSelf : unmanaged, IPassiveItemSlot<TSelf>
{
    static abstract int Number { get; }

    static void IEquipmentSlot<TSelf>.Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        // An item whose config isn't found or is of another kind is left as it is, without an
        // Init.
        if (item.Config.Find(frame) is not PassiveItemConfig config) return;
        item.Data.PassiveItem.Config = config;
        config.Init(frame, owner, ref item.Data.PassiveItem);
    }

    static void IEquipmentSlot<TSelf>.TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.PassiveItemEquipped(owner, TSelf.Number, item.Data.PassiveItem);

    static void IEquipmentSlot<TSelf>.TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced)
    {
        // The signal goes first and by reference, so the event carries whatever its handlers have
        // changed in the item. Both are sent in the same way whether the item was replaced or just
        // taken off.
        frame.Signals.OnPassiveItemUnequipped(owner, TSelf.Number, ref item.Data.PassiveItem);
        frame.Events.PassiveItemUnequipped(owner, TSelf.Number, item.Data.PassiveItem);
    }
}
