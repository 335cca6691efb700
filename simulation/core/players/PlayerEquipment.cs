namespace Draskel.Simulation;

/// Dresses a new character with what its player brought.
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

        // Before the backpack is filled: the skills may give it the rows that its items need.
        if (frame.Has<PlayerCharacter>(character)) TakeLooksAndSkills(frame, character, data);
        if (frame.Has<Inventory>(character)) FillBackpack(frame, character, data.backpack);
    }

    private static void Wear<T>(Frame frame, EntityHandle character, InventoryItem brought) where T : unmanaged, IEquipmentSlot<T>
    {
        var item = Luggage.Admit(frame, brought);
        if (item.IsNull() || !frame.Has<T>(character)) return;
        item.InstanceID = frame.NextItemId();
        frame.Ref<T>(character).Set(frame, ref item, sendEvent: false);
    }

    private static void TakeLooksAndSkills(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        ref var player = ref frame.Ref<PlayerCharacter>(character);
        player.UpgradeStats_data = Luggage.Admit(frame, data.statsUpgrade);
        player.ApplyUpgradeSkillTree(frame, character);
        player.Gender = data.Gender;
        player.HideHelmet = data.HideHelmet;
        player.SkinToneIndex = data.SkinToneIndex;
        player.HairColorIndex = data.HairColorIndex;
        player.HairStyleIndex = data.HairStyleIndex;
    }

    private static void FillBackpack(Frame frame, EntityHandle character, List<InventoryItem> backpack)
    {
        foreach (var brought in backpack)
        {
            var item = Luggage.Admit(frame, brought);
            if (item.IsNull()) continue;
            item.InstanceID = frame.NextItemId();

            // How an item lay doesn't travel, so it may have to be turned back, or to lie elsewhere.
            ref var inventory = ref frame.Ref<Inventory>(character);
            if (inventory.TryAddItemAtPosition(frame, ref item, item.X, item.Y)) continue;
            item.IsRotated = true;
            if (inventory.TryAddItemAtPosition(frame, ref item, item.X, item.Y)) continue;
            item.IsRotated = false;
            if (!inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true))
                frame.Context.Log.Warning($"{item.Config.Find(frame)} has no room in the backpack. It is left behind.");
        }
    }
}
