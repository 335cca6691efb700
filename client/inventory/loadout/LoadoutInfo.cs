using System.Text.Json.Nodes;

namespace Draskel.Client;

/// What the player wears and carries. It goes from one session to the next through this.
public sealed class LoadoutInfo
{
    public InventoryItem weapon, armor, quickActionItem_1, quickActionItem_2, passiveItem_1, passiveItem_2, outfit;

    /// In the bag, which the save file leaves out.
    public InventoryItem[] backpack = [];

    public LoadoutInfo() { }

    public LoadoutInfo(EntityHandle entity, Frame frame)
    {
        weapon = Worn<WeaponSlot>(frame, entity, ItemType.Weapon);
        armor = Worn<ArmorSlot>(frame, entity, ItemType.Armor);
        quickActionItem_1 = Worn<QuickActionItemSlot_1>(frame, entity, ItemType.QuickActionItem);
        quickActionItem_2 = Worn<QuickActionItemSlot_2>(frame, entity, ItemType.QuickActionItem);
        passiveItem_1 = Worn<PassiveItemSlot_1>(frame, entity, ItemType.Passive);
        passiveItem_2 = Worn<PassiveItemSlot_2>(frame, entity, ItemType.Passive);
        outfit = Worn<OutfitSlot>(frame, entity, ItemType.Outfit);
        if (frame.Has<Inventory>(entity)) backpack = [.. frame.Heap.List(frame.Ref<Inventory>(entity).InventoryItems)];
    }

    /// Nothing that could be lost. Outfits never are.
    public bool IsEmpty() => backpack.Length == 0 && weapon.IsNull() && armor.IsNull()
        && quickActionItem_1.IsNull() && quickActionItem_2.IsNull() && passiveItem_1.IsNull() && passiveItem_2.IsNull();

    /// Fresh ids for everything.
    public void Sanitize()
    {
        Renew(ref weapon);
        Renew(ref armor);
        Renew(ref quickActionItem_1);
        Renew(ref quickActionItem_2);
        Renew(ref passiveItem_1);
        Renew(ref passiveItem_2);
        Renew(ref outfit);
        foreach (ref var item in backpack.AsSpan()) Renew(ref item);
    }

    /// Where a new item would go.
    public bool CanEquipItem(in InventoryItem item, out EquipmentSlotType slot)
    {
        slot = EquipmentSlotType.All;
        var type = ItemRecord.ConfigOf(item)?.ItemType ?? ItemType.None;
        switch (type)
        {
            case ItemType.Weapon: return IsFree<WeaponSlot>(EquipmentSlotType.Weapon, ref slot);
            case ItemType.Armor: return IsFree<ArmorSlot>(EquipmentSlotType.Armor, ref slot);
            case ItemType.Outfit: return IsFree<OutfitSlot>(EquipmentSlotType.Outfit, ref slot);
            case ItemType.Resource: return true;
            case ItemType.Passive:
                return IsFree<PassiveItemSlot_1>(EquipmentSlotType.Passive1, ref slot)
                    || IsFree<PassiveItemSlot_2>(EquipmentSlotType.Passive2, ref slot);
            case ItemType.QuickActionItem or ItemType.Heal:
                return IsFree<QuickActionItemSlot_1>(EquipmentSlotType.Action1, ref slot)
                    || IsFree<QuickActionItemSlot_2>(EquipmentSlotType.Action2, ref slot);
            default:
                Log.Error($"doesn't manage auto equip for this item type : {type}");
                return false;
        }
    }

    /// Asks the session. Whoever had the item still has to take it out of its place.
    public bool TryEquip(InventoryItem item)
    {
        if (!CanEquipItem(item, out var slot)) return false;
        item.Type = ItemRecord.ConfigOf(item)!.ItemType;
        MultiplayerManager.Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = item });
        return true;
    }

    public JsonObject ToSave() => new()
    {
        ["weapon"] = ItemRecord.Write(weapon), ["armor"] = ItemRecord.Write(armor),
        ["quickActionItem_1"] = ItemRecord.Write(quickActionItem_1), ["quickActionItem_2"] = ItemRecord.Write(quickActionItem_2),
        ["passiveItem_1"] = ItemRecord.Write(passiveItem_1), ["passiveItem_2"] = ItemRecord.Write(passiveItem_2),
        ["outfit"] = ItemRecord.Write(outfit),
    };

    public void FromSave(JsonNode? saved, UnreadRecords unread)
    {
        weapon = Read("weapon");
        armor = Read("armor");
        quickActionItem_1 = Read("quickActionItem_1");
        quickActionItem_2 = Read("quickActionItem_2");
        passiveItem_1 = Read("passiveItem_1");
        passiveItem_2 = Read("passiveItem_2");
        outfit = Read("outfit");

        InventoryItem Read(string slot) => unread.Read(saved?[slot], ItemRecord.Read);
    }

    static InventoryItem Worn<T>(Frame frame, EntityHandle entity, ItemType type) where T : unmanaged, IEquipmentSlot<T>
    {
        if (!frame.Has<T>(entity)) return default;
        var item = T.ItemOf(ref frame.Ref<T>(entity));
        if (!item.IsNull()) item.Type = type;
        return item;
    }

    static bool IsFree<T>(EquipmentSlotType type, ref EquipmentSlotType slot) where T : unmanaged, IEquipmentSlot<T>
    {
        if (!Q.IsRunning || !Q.FP.Has<T>(Q.Me) || !T.ItemOf(ref Q.FP.Ref<T>(Q.Me)).IsNull()) return false;
        slot = type;
        return true;
    }

    static void Renew(ref InventoryItem item)
    {
        if (!item.IsNull()) item.InstanceID = ItemRecord.NextId();
    }
}
