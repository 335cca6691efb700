/*
 * Gives the two quick item slots one behavior through IQuickActionItemSlot, while each struct
 * supplies its number, position and fields. The shared code can't name a field of TSelf, so it
 * reaches the worn item through the reference that ItemOf returns. In SlotOrders, Equip, Unequip,
 * Drop and Remove ask WhyKept before they change a slot: a text stops the change, null lets it
 * pass.
 */
namespace Draskel.Simulation;

public partial struct QuickActionItemSlot1 : IQuickActionItemSlot<QuickActionItemSlot1>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Action1;
    public static int Number => 1;
    public static ushort Position => 5000;

    public static ref EntityHandle OwnerOf(ref QuickActionItemSlot1 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref QuickActionItemSlot1 slot) => ref slot.QuickActionInventoryItem;
}

public partial struct QuickActionItemSlot2 : IQuickActionItemSlot<QuickActionItemSlot2>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Action2;
    public static int Number => 2;
    public static ushort Position => 5001;

    public static ref EntityHandle OwnerOf(ref QuickActionItemSlot2 slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref QuickActionItemSlot2 slot) => ref slot.QuickActionInventoryItem;
}

/// <summary>What the two slots for quick items have in common.</summary>
public interface IQuickActionItemSlot<TSelf> : IEquipmentSlot<TSelf> where TSelf : unmanaged, IQuickActionItemSlot<TSelf>
{
    static abstract int Number { get; }

    /// <summary>Keeps an item in its slot that has just been thrown. Otherwise, a player could save it by putting it into his backpack.</summary>
    static string? IEquipmentSlot<TSelf>.WhyKept(Frame frame, EntityHandle owner, in InventoryItem next)
    {
        // The owner must have the slot component, which SlotOrders makes sure of before it asks.
        // The next item plays no part: what counts is the one in the slot now.
        var item = TSelf.ItemOf(ref frame.Ref<TSelf>(owner));
        // Both conditions must hold: an item in use that isn't spent yet may be taken out, and so
        // may a spent one that is no longer in use.
        var isThrown = item.Config.Find(frame) is QuickActionItemConfig config
            && item.Data.QuickActionItem.IsInUse && config.IsSpent(item.Data.QuickActionItem);
        return isThrown ? "Still in use" : null;
    }

    static void IEquipmentSlot<TSelf>.Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not QuickActionItemConfig config) return;
        // The config is stored first, so Init already finds it in the data it gets by reference.
        item.Data.QuickActionItem.Config = config;
        config.Init(frame, owner, ref item.Data.QuickActionItem);
    }

    static void IEquipmentSlot<TSelf>.TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item) =>
        frame.Events.QuickActionItemEquipped(owner, TSelf.Number, item.Data.QuickActionItem);

    static void IEquipmentSlot<TSelf>.TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced)
    {
        // The signal comes before the event, so the event shows the quick item as the signal's
        // handlers have left it.
        frame.Signals.OnQuickActionItemUnequipped(owner, TSelf.Number, ref item.Data.QuickActionItem);
        frame.Events.QuickActionItemUnequipped(owner, TSelf.Number, item.Data.QuickActionItem);
    }
}
