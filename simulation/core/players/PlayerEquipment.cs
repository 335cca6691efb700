namespace Draskel.Simulation;

/// <summary>Gives a new character what its player brought.</summary>
internal static class PlayerEquipment
{
    public static void Equip(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        Wear<WeaponSlot>(frame, character, data.Weapon);
        Wear<ArmorSlot>(frame, character, data.Armor);
        Wear<PassiveItemSlot1>(frame, character, data.Passive1);
        Wear<PassiveItemSlot2>(frame, character, data.Passive2);
        Wear<QuickActionItemSlot1>(frame, character, data.QuickAction1);
        Wear<QuickActionItemSlot2>(frame, character, data.QuickAction2);
        Wear<OutfitSlot>(frame, character, data.Outfit);
        if (frame.Has<Dash>(character)) frame.Ref<Dash>(character).Init(frame, character); // with the charges that the armour adds

        // Skills come before the backpack is filled: they may give it the rows that its items need.
        if (frame.Has<PlayerCharacter>(character)) TakeLooksAndSkills(frame, character, data);
        if (frame.Has<Inventory>(character)) FillBackpack(frame, character, data.Backpack);
    }

    /// <summary>Gives a new character what the fallen one wore, so that its player can fight on. What the fallen one carried lies where it fell.</summary>
    public static void TakeOver(Frame frame, EntityHandle character, EntityHandle fallen)
    {
        _ = frame.TryGet(fallen, out PlayerCharacter past);
        var weapon = Worn(EquipmentSlotType.Weapon);

        // The weapon is loaded again. Otherwise, the character would begin in the middle of a reload that nobody sees.
        if (weapon.Data.Kind == ItemData.WeaponKind) weapon.Data.Weapon = new Weapon { Level = weapon.Data.Weapon.Level };
        Equip(frame, character, new RuntimePlayer
        {
            Weapon = weapon, Armor = Worn(EquipmentSlotType.Armor), Outfit = Worn(EquipmentSlotType.Outfit),
            Passive1 = Worn(EquipmentSlotType.Passive1), Passive2 = Worn(EquipmentSlotType.Passive2),
            QuickAction1 = Worn(EquipmentSlotType.Action1), QuickAction2 = Worn(EquipmentSlotType.Action2),
            Gender = past.Gender, HideHelmet = past.HideHelmet,
            SkinToneIndex = past.SkinToneIndex, HairColorIndex = past.HairColorIndex, HairStyleIndex = past.HairStyleIndex,
            StatsUpgrade = past.UpgradeStatsData,
        });

        InventoryItem Worn(EquipmentSlotType slot) => EquipmentSlots.ItemOf(frame, fallen, slot);
    }

    private static void Wear<T>(Frame frame, EntityHandle character, InventoryItem brought) where T : unmanaged, IEquipmentSlot<T>
    {
        var item = PlayerDataCheck.AdmitGoods(frame, brought);
        if (!SlotOrders.All[T.SlotType].Takes(frame, item) || !frame.Has<T>(character)) return;
        item.InstanceId = frame.NextItemId();
        frame.Ref<T>(character).Set(frame, ref item, sendEvent: false);
    }

    private static void TakeLooksAndSkills(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        ref var player = ref frame.Ref<PlayerCharacter>(character);
        player.UpgradeStatsData = PlayerDataCheck.Admit(frame, data.StatsUpgrade);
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
            item.InstanceId = frame.NextItemId();
            if (inventory.TryAddItemAtPosition(frame, ref item, item.X, item.Y)) continue;

            // The backpack may lack the cells where the item lay, since skills were lost or the client made them up. The item goes wherever there is room.
            if (inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true)) continue;
            item.IsRotated = !item.IsRotated;
            if (!inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true))
                frame.Context.Log.Warning($"{item.Config.Find(frame)} has no room in the backpack. It is left behind.");
        }
    }
}
