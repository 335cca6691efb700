/*
 * Ties armor to its wearer's health: WhyKept refuses a change that would leave less than 1 health
 * point. EquipmentSlots calls Prepare once the item is in the slot, and the Tell methods to
 * announce what was put on or taken off.
 */
namespace Draskel.Simulation;

public partial struct ArmorSlot : IEquipmentSlot<ArmorSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Armor;
    public static ushort Position => 2000;
    public static bool ClearsRotation => true;
    public static bool IsWornWhileDropped => true;

    public static ref EntityHandle OwnerOf(ref ArmorSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref ArmorSlot slot) => ref slot.ArmorInventoryItem;

    /// <summary>Armour takes its health points along when it is taken off. A wearer who would die of that has to keep it on.</summary>
    public static string? WhyKept(Frame frame, EntityHandle owner, in InventoryItem next)
    {
        if (!frame.Has<Health>(owner) || frame.Ref<Health>(owner).CurrentValue < 1) return null;
        ref var worn = ref frame.Ref<ArmorSlot>(owner).ArmorInventoryItem;
        // With 50 health, worn armor of 30 and a next one of 10, 30 are left and the change is
        // allowed. With 25 health and nothing to put on, -5 would be left, so the armor stays.
        var left = frame.Ref<Health>(owner).CurrentValue - PointsOf(frame, worn) + PointsOf(frame, next);
        return left < 1 ? "Too hurt to take armor off" : null;
    }

    /// <summary>
    /// An item whose config isn't armor counts as 0.
    /// </summary>
    private static int PointsOf(Frame frame, in InventoryItem item) =>
        item.Config.Find(frame) is ArmorConfig armor ? armor.GetArmor(item.Data.Armor) : 0;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not ArmorConfig config) return;
        item.Data.Armor.Config = config;
        config.Init(frame, owner, ref item.Data.Armor);
    }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        frame.Events.ArmorEquipped(owner, item.Data.Armor);
        frame.Signals.OnArmorEquipped(owner, ref item.Data.Armor);
    }

    public static void TellUnequipped(Frame frame, EntityHandle owner, InventoryItem item, bool replaced)
    {
        // The signal comes first, so the event carries what its handlers changed in the armor. If
        // no other item takes its place, the event gets empty data instead.
        frame.Signals.OnArmorUnequipped(owner, ref item.Data.Armor);
        frame.Events.ArmorUnequipped(owner, replaced ? item.Data.Armor : default);
    }
}
