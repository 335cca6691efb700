/*
 * Turns orders for a slot that is known only by its type into calls on the right slot component.
 * All maps a slot type to a SlotOrders<TSlot, TConfig>, where TSlot supplies the component with
 * its rules and TConfig the kind of item it takes. Equip, Unequip, Drop and Remove ask MayChange,
 * which shows the player a reason if it refuses, and then leave the change to the slot itself.
 * EquipNew looks at the upgrades instead. The orders hold nothing but their unlock rule and read
 * the rest from the frame.
 */
namespace Draskel.Simulation;

/// <summary>What players can do with one slot. Callers that know only the slot's <c>EquipmentSlotType</c> find these orders in <c>All</c>.</summary>
internal abstract class SlotOrders
{
    /// <summary>
    /// A slot must be listed here to be found by its type. Two entries with the same SlotType would
    /// make ToDictionary throw when this property is set up. Higher levels include the lower ones:
    /// with GearSlotUnlock at 1 only the first passive slot is open, with 2 both are.
    /// </summary>
    public static IReadOnlyDictionary<EquipmentSlotType, SlotOrders> All { get; } = new SlotOrders[]
    {
        new SlotOrders<WeaponSlot, WeaponConfig>(static _ => true),
        new SlotOrders<ArmorSlot, ArmorConfig>(static stats => stats.ArmorSlotUnlock),
        new SlotOrders<DroneSlot, DroneConfig>(static _ => true),
        new SlotOrders<PassiveItemSlot1, PassiveItemConfig>(static stats => stats.GearSlotUnlock >= 1),
        new SlotOrders<PassiveItemSlot2, PassiveItemConfig>(static stats => stats.GearSlotUnlock >= 2),
        new SlotOrders<QuickActionItemSlot1, QuickActionItemConfig>(static stats => stats.QuickItemSlotUnlock >= 1),
        new SlotOrders<QuickActionItemSlot2, QuickActionItemConfig>(static stats => stats.QuickItemSlotUnlock >= 2),
        new SlotOrders<OutfitSlot, OutfitConfig>(static _ => true),
    }.ToDictionary(orders => orders.SlotType);

    public abstract EquipmentSlotType SlotType { get; }

    public abstract bool IsUnlocked(in UpgradeStats stats);

    /// <summary>Whether the item is of the kind that is worn in the slot.</summary>
    public abstract bool Takes(Frame frame, in InventoryItem item);

    /// <summary>What the character wears in the slot. The empty item if that is nothing.</summary>
    public abstract InventoryItem ItemOf(Frame frame, EntityHandle owner);

    /// <summary>Puts on an item from a grid. The character's skills aren't checked: it may wear whatever its backpack holds.</summary>
    public abstract void Equip(Frame frame, EntityHandle owner, EntityHandle source, int instanceId);

    /// <summary>Puts on an item from the player's stash, in place of the one that is worn.</summary>
    public abstract void EquipNew(Frame frame, EntityHandle owner, InventoryItem item);

    public abstract void Unequip(Frame frame, EntityHandle owner, EntityHandle target, int x, int y, bool wantRotation);

    public abstract void Drop(Frame frame, EntityHandle owner);

    public abstract void Remove(Frame frame, EntityHandle owner);
}

internal sealed class SlotOrders<TSlot, TConfig>(Func<UpgradeStats, bool> isUnlocked) : SlotOrders
    where TSlot : unmanaged, IEquipmentSlot<TSlot> where TConfig : ItemConfig
{
    public override EquipmentSlotType SlotType => TSlot.SlotType;

    public override bool IsUnlocked(in UpgradeStats stats) => isUnlocked(stats);

    /// <summary>
    /// A config that isn't found fits no slot, while one of a subclass of TConfig fits.
    /// </summary>
    public override bool Takes(Frame frame, in InventoryItem item) => item.Config.Find(frame) is TConfig;

    public override InventoryItem ItemOf(Frame frame, EntityHandle owner) =>
        frame.Has<TSlot>(owner) ? TSlot.ItemOf(ref frame.Ref<TSlot>(owner)) : default;

    public override void Equip(Frame frame, EntityHandle owner, EntityHandle source, int instanceId)
    {
        var item = frame.Ref<Inventory>(source).GetItem(frame, instanceId);
        // With nothing to put on, or no such slot on the owner, the order ends without any event.
        if (item.IsNull() || !frame.Has<TSlot>(owner)) return;

        // The order of the checks matters. TryEquip changes things, so it comes last, and
        // MayChange may show a reason, so it is asked only about an item of the right kind. If it
        // refuses, the failure event below is sent as well.
        var fits = Takes(frame, item) && MayChange(frame, owner, item) && frame.Ref<TSlot>(owner).TryEquip(frame, item, source);
        if (fits) frame.Events.InventoryItemEquipped(frame.Ref<Inventory>(source), instanceId, SlotType);
        else frame.Events.InventoryItemEquippedFailed(frame.Ref<Inventory>(source), instanceId, SlotType);
    }

    public override void EquipNew(Frame frame, EntityHandle owner, InventoryItem item)
    {
        if (!frame.Has<TSlot>(owner)) return;
        // An owner who is no PlayerCharacter gets default stats, with the unlocks at zero. Slots
        // without a condition, such as the weapon's, still take the item, but the armor, passive
        // and quick slots refuse it.
        var stats = frame.TryGet(owner, out PlayerCharacter character) ? character.UpgradeStatsData : default;
        if (!Takes(frame, item) || !isUnlocked(stats))
        {
            // The event carries 0 instead of the item's instance id, and an owner without an
            // inventory gets no event.
            if (frame.TryGet(owner, out Inventory inventory)) frame.Events.InventoryItemEquippedFailed(inventory, 0, SlotType);
        }
        else if (SlotType == EquipmentSlotType.Weapon)
        {
            frame.Ref<TSlot>(owner).TryEquip(frame, item, EntityHandle.None);
        }
        else
        {
            frame.Ref<TSlot>(owner).Set(frame, ref item, sendEvent: true);
        }
    }

    public override void Unequip(Frame frame, EntityHandle owner, EntityHandle target, int x, int y, bool wantRotation)
    {
        // This also covers an owner without the slot component, for whom ItemOf gives the empty
        // item, so the Ref calls below find their component.
        if (ItemOf(frame, owner).IsNull()) return;
        if (MayChange(frame, owner)) frame.Ref<TSlot>(owner).TryUnequip(frame, target, x, y, wantRotation);
        else TellKept(frame, owner, target, x, y);
    }

    public override void Drop(Frame frame, EntityHandle owner)
    {
        if (!frame.Has<TSlot>(owner)) return;
        if (MayChange(frame, owner)) frame.Ref<TSlot>(owner).Drop(frame);
        else TellKept(frame, owner, owner, TSlot.Position, TSlot.Position);
    }

    public override void Remove(Frame frame, EntityHandle owner)
    {
        if (!frame.Has<TSlot>(owner)) return;
        if (MayChange(frame, owner)) frame.Ref<TSlot>(owner).Remove(frame);
        else TellKept(frame, owner, owner, TSlot.Position, TSlot.Position);
    }

    /// <summary>Whether the owner may change what is in the slot. If not, the player is shown why.</summary>
    private static bool MayChange(Frame frame, EntityHandle owner, in InventoryItem next = default)
    {
        var isBusy = frame.IsDown(owner) || frame.IsExecuting(owner);
        // Being down or executing hides the slot's own reason: a player on the ground in a raid
        // who tries to change clothes reads "Can't use this now", not the text about clothes.
        var reason = isBusy ? "Can't use this now" : TSlot.WhyKept(frame, owner, next);
        if (reason == null) return true;
        // Without a Transform3D there is no position for the event, so no reason is shown, but the
        // answer is still no.
        if (frame.TryGet(owner, out Transform3D here)) frame.Events.CantInteract(reason, here.Position, owner);
        return false;
    }

    /// <summary>
    /// The event names the target's grid, or the owner's if the target has none. If neither has an
    /// Inventory, nothing is sent.
    /// </summary>
    private static void TellKept(Frame frame, EntityHandle owner, EntityHandle target, int x, int y)
    {
        if (frame.TryGet(frame.Has<Inventory>(target) ? target : owner, out Inventory grid))
            frame.Events.InventoryItemUnequippedToInventoryFailed(grid, (ushort)x, (ushort)y, TSlot.SlotType);
    }
}
