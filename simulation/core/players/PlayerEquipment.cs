namespace Draskel.Simulation;

/// Dresses a new character with what its player brought.
internal static class PlayerEquipment
{
    /// Far more than any true backpack needs.
    private const int MostTries = 10_000;

    public static void Equip(Frame frame, EntityHandle character, RuntimePlayer data)
    {
        Wear<WeaponSlot>(frame, character, data.weapon);
        Wear<ArmorSlot>(frame, character, data.armor);
        Wear<PassiveItemSlot_1>(frame, character, data.passive_1);
        Wear<PassiveItemSlot_2>(frame, character, data.passive_2);
        Wear<QuickActionItemSlot_1>(frame, character, data.quickAction_1);
        Wear<QuickActionItemSlot_2>(frame, character, data.quickAction_2);
        Wear<OutfitSlot>(frame, character, data.outfit);
        if (frame.Has<Dash>(character)) frame.Ref<Dash>(character).Init(frame, character); // also with the leaps that his armour adds

        // Before the backpack is filled: the skills may give it the rows that its items need.
        if (frame.Has<PlayerCharacter>(character)) TakeLooksAndSkills(frame, character, data);
        if (frame.Has<Inventory>(character)) FillBackpack(frame, character, data.backpack);
    }

    /// For whoever comes back from the dead: in nothing but his skin he couldn't fight on. What he carried lies where he fell.
    public static void TakeOver(Frame frame, EntityHandle character, EntityHandle fallen)
    {
        _ = frame.TryGet(fallen, out PlayerCharacter past);
        var weapon = Worn(EquipmentSlotType.Weapon);

        // Loaded anew: else he'd begin in the middle of a reload that nobody sees.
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
        var item = Luggage.AdmitGoods(frame, brought);
        if (!SlotOrders.All[T.SlotType].Takes(frame, item) || !frame.Has<T>(character)) return;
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
        List<InventoryItem> items = [.. backpack.Select(brought => Luggage.AdmitGoods(frame, brought)).Where(item => !item.IsNull())];
        ref var inventory = ref frame.Ref<Inventory>(character);
        using (var cells = InventoryHelper.CreateInventoryItemGrid(frame, inventory))
        {
            var tries = MostTries;
            _ = TryLay(frame, cells, items, 0, ref tries);
        }

        foreach (var brought in items)
        {
            var item = brought with { InstanceID = frame.NextItemId() };
            if (inventory.TryAddItemAtPosition(frame, ref item, item.X, item.Y)) continue;

            // Skills may have been lost, or a client may say anything.
            if (inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true)) continue;
            item.IsRotated = !item.IsRotated;
            if (!inventory.TryAddItem(frame, ref item, out _, ignoreStackSize: true))
                frame.Context.Log.Warning($"{item.Config.Find(frame)} has no room in the backpack. It is left behind.");
        }
    }

    /// Where things began travels, but not how they lay: turns them until all fit, each in its place.
    private static bool TryLay(Frame frame, in ItemGrid cells, List<InventoryItem> items, int next, ref int tries)
    {
        if (next == items.Count) return true;
        for (var turn = 0; turn < 2 && tries-- > 0; turn++)
        {
            var item = items[next] with { IsRotated = turn == 1 };
            var (width, height) = (item.GetRotateSizeX(frame), item.GetRotateSizeY(frame));
            if (!cells.IsInside(item.X, item.Y, width, height) || !cells.IsFree(item.X, item.Y, width, height)) continue;

            items[next] = item;
            cells.Lay(next, item.X, item.Y, width, height);
            if (TryLay(frame, cells, items, next + 1, ref tries)) return true;
            cells.Lay(ItemGrid.Nothing, item.X, item.Y, width, height);
        }

        return false;
    }
}
