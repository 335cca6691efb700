namespace Draskel.Simulation;

/// <summary>Gives a new character what its player brought.</summary>
internal static class PlayerEquipment
{
    public static void Equip(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        Wear<WeaponSlot>(frame, character, data.weapon);
        Wear<ArmorSlot>(frame, character, data.armor);
        Wear<PassiveItemSlot_1>(frame, character, data.passive_1);
        Wear<PassiveItemSlot_2>(frame, character, data.passive_2);
        Wear<QuickActionItemSlot_1>(frame, character, data.quickAction_1);
        Wear<QuickActionItemSlot_2>(frame, character, data.quickAction_2);
        Wear<OutfitSlot>(frame, character, data.outfit);
        if (frame.Has<Dash>(character)) frame.Ref<Dash>(character).Init(frame, character); // with the charges that the armour adds

        // Skills come before the backpack is filled: they may give it the rows that its items need.
        if (frame.Has<PlayerCharacter>(character)) TakeLooksAndSkills(frame, character, data);
        if (frame.Has<Inventory>(character)) FillBackpack(frame, character, data.backpack);
    }

    /// <summary>Gives a new character what the fallen one wore, so that its player can fight on. What the fallen one carried lies where it fell.</summary>
    public static void TakeOver(Frame frame, EntityHandle character, EntityHandle fallen)
    {
        _ = frame.TryGet(fallen, out PlayerCharacter past);
        var weapon = Worn(EquipmentSlotType.Weapon);

        // The weapon is loaded again. Otherwise, the character would begin in the middle of a reload that nobody sees.
        if (weapon.Data.Kind == ItemData.WEAPON) weapon.Data.Weapon = new Weapon { Level = weapon.Data.Weapon.Level };
        Equip(frame, character, new RuntimePlayer
        {
            weapon = weapon, armor = Worn(EquipmentSlotType.Armor), outfit = Worn(EquipmentSlotType.Outfit),
            passive_1 = Worn(EquipmentSlotType.Passive1), passive_2 = Worn(EquipmentSlotType.Passive2),
            quickAction_1 = Worn(EquipmentSlotType.Action1), quickAction_2 = Worn(EquipmentSlotType.Action2),
            Gender = past.Gender, HideHelmet = past.HideHelmet,
            SkinToneIndex = past.SkinToneIndex, HairColorIndex = past.HairColorIndex, HairStyleIndex = past.HairStyleIndex,
            statsUpgrade = past.UpgradeStats_data,
        });

        InventoryItem Worn(EquipmentSlotType slot) => EquipmentSlots.ItemOf(frame, fallen, slot);
    }

    private static void Wear<T>(Frame frame, EntityHandle character, InventoryItem brought) where T : unmanaged, IEquipmentSlot<T>
    {
        var item = PlayerDataCheck.AdmitGoods(frame, brought);
        if (!SlotOrders.All[T.SlotType].Takes(frame, item) || !frame.Has<T>(character)) return;
        item.InstanceID = frame.NextItemId();
        frame.Ref<T>(character).Set(frame, ref item, sendEvent: false);
    }

    private static void TakeLooksAndSkills(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        ref var player = ref frame.Ref<PlayerCharacter>(character);
        player.UpgradeStats_data = PlayerDataCheck.Admit(frame, data.statsUpgrade);
        player.ApplyUpgradeSkillTree(frame, character);
        player.Gender = data.Gender;
        player.HideHelmet = data.HideHelmet;
        player.SkinToneIndex = data.SkinToneIndex;
        player.HairColorIndex = data.HairColorIndex;
        player.HairStyleIndex = data.HairStyleIndex;
    }

    private static void FillBackpack(Frame frame, EntityHandle character, List<InventoryItem> backpack)
    {
        ref var inventory = ref frame.Ref<Inventory>(character);
        foreach (var brought in backpack)
        {
            var item = PlayerDataCheck.AdmitGoods(frame, brought);
            if (item.IsNull()) continue;
            item.InstanceID = frame.NextItemId();
            if (inventory.TryAddItemAtPosition(frame, ref item, item.X, item.Y)) continue;

            // The backpack may lack the cells where the item lay, since skills were lost or the client made them up. The item goes wherever there is room.
            if (inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true)) continue;
            item.IsRotated = !item.IsRotated;
            if (!inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true))
                frame.Context.Log.Warning($"{item.Config.Find(frame)} has no room in the backpack. It is left behind.");
        }
    }
}
