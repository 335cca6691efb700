/*
 * Two actions that change what a bot wears. One walks through the backpack and fills slots that
 * are unlocked and empty, but never replaces anything. The other compares a weapon on the ground
 * with the one in hand and replaces it only by a rarer one. Both leave the equipping itself to the
 * slot's TryEquip.
 */
namespace Draskel.Simulation;

/// <summary>Puts what lies in a bot's backpack into its empty slots.</summary>
public sealed class ManageEquipment : LeafAction
{
    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        if (!frame.Has<Inventory>(entity) || !frame.TryGet(entity, out PlayerCharacter bot)) return;

        var items = frame.Ref<Inventory>(entity).InventoryItems;
        var stats = bot.UpgradeStatsData;

        // The loop runs backwards, since an item that the bot puts on leaves the list.
        for (var i = frame.Heap.List(items).Count - 1; i >= 0; i--)
        {
            // Going from the end, the last fitting item gets the slot: of weapons at places 1 and
            // 4, the one at 4 is tried first, and the other then finds the slot taken.
            var item = frame.Heap.List(items)[i];
            switch (item.Config.Find(frame))
            {
                case WeaponConfig:
                    TryWear<WeaponSlot>(frame, entity, item);
                    break;
                // While the slot is locked, armor matches no case and stays in the backpack.
                case ArmorConfig when stats.ArmorSlotUnlock:
                    TryWear<ArmorSlot>(frame, entity, item);
                    break;
                case QuickActionItemConfig:
                    TryWearInTwo<QuickActionItemSlot1, QuickActionItemSlot2>(frame, entity, item, stats.QuickItemSlotUnlock);
                    break;
                case PassiveItemConfig:
                    TryWearInTwo<PassiveItemSlot1, PassiveItemSlot2>(frame, entity, item, stats.GearSlotUnlock);
                    break;
            }
        }
    }

    /// <summary>
    /// With 0 unlocked slots nothing is worn, with 1 only the first slot is tried. With 2 or more,
    /// the second is tried if the first is missing, full or refuses the item.
    /// </summary>
    private static void TryWearInTwo<T1, T2>(Frame frame, EntityHandle entity, InventoryItem item, int unlockedSlots)
        where T1 : unmanaged, IEquipmentSlot<T1> where T2 : unmanaged, IEquipmentSlot<T2>
    {
        if (unlockedSlots >= 1 && TryWear<T1>(frame, entity, item)) return;
        if (unlockedSlots >= 2) TryWear<T2>(frame, entity, item);
    }

    private static bool TryWear<T>(Frame frame, EntityHandle entity, InventoryItem item) where T : unmanaged, IEquipmentSlot<T>
    {
        // Has must come first, since the slot is read only if the entity has it.
        if (!frame.Has<T>(entity) || !T.ItemOf(ref frame.Ref<T>(entity)).IsNull()) return false;
        return frame.Ref<T>(entity).TryEquip(frame, item, entity);
    }
}

/// <summary>Takes the nearest weapon from the ground if it is of a higher rarity than the bot's own.</summary>
public sealed class TrySwapWeapon : LeafAction
{
    [WithoutConfig, Allowed(0, 1000)] public Param<Fixed> DistanceThreshold;

    public override void Run(Frame frame, EntityHandle entity, ref AgentContext context)
    {
        // Only the nearest match is judged: if its rarity is too low, a better weapon farther off
        // isn't looked at in this run.
        var found = Nearest.Find<Pickable>(frame, entity, DistanceThreshold.Resolve(null),
            static (frame, thing, bot) =>
                Loot.IsWeapon(frame, thing) && !OfferedPickableConfig.IsOfMate(frame, thing, bot));
        // A bot with empty hands takes nothing here, as there is no rarity to compare with.
        if (found.IsNone || !frame.TryGetWeapon(entity, out var own)) return;

        // A copy, because the event below still needs the data after the entity is destroyed.
        var pickable = frame.Ref<Pickable>(found);
        // Equal rarity isn't enough, so a bot doesn't swap between weapons of the same worth.
        if (pickable.InventoryItem.Config.Find(frame) is not WeaponConfig other || own.Rarity >= other.Rarity) return;
        frame.Ref<WeaponSlot>(entity).TryEquip(frame, pickable.InventoryItem, EntityHandle.None);
        frame.Destroy(found);
        frame.Events.OnPickablePickedUp(found, entity, true, false, pickable, true);
    }
}
