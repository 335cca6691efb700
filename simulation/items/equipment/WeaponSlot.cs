/*
 * Supplies the weapon slot's own steps for the shared equipment code. Prepare stores the config
 * and lets it set up the weapon data, TellEquipped announces that data, and TellEmptied announces
 * an empty weapon. EquipNew in SlotOrders treats this slot apart: a weapon goes through TryEquip
 * there, not through Set.
 */
namespace Draskel.Simulation;

public partial struct WeaponSlot : IEquipmentSlot<WeaponSlot>
{
    public static EquipmentSlotType SlotType => EquipmentSlotType.Weapon;
    public static ushort Position => 1000;
    public static bool ClearsRotation => true;
    public static bool DropsOldItem => true;

    public static ref EntityHandle OwnerOf(ref WeaponSlot slot) => ref slot.Owner;
    public static ref InventoryItem ItemOf(ref WeaponSlot slot) => ref slot.WeaponInventoryItem;

    public static void Prepare(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        if (item.Config.Find(frame) is not WeaponConfig config) return;
        item.Data.Weapon.Config = config;
        config.Init(frame, owner, ref item.Data.Weapon);
    }

    public static void TellEquipped(Frame frame, EntityHandle owner, ref InventoryItem item)
    {
        // The event is sent before the signal, so it carries the weapon as it was before the
        // signal's handlers ran.
        frame.Events.WeaponEquipped(owner, item.Data.Weapon);
        frame.Signals.OnWeaponEquipped(owner, item.Data.Weapon);
    }

    public static void TellEmptied(Frame frame, EntityHandle owner)
    {
        frame.Events.WeaponUnequipped(owner, default);
    }
}
