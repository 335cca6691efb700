namespace Draskel.Accounts;

// What leaves the player's hands for others, whichever way he asked for it.
public sealed partial class Belongings
{
    /// Others can have something of his now, or can't after all. That has to be saved at once: else it could be there twice, or he would lose it.
    public event Action? GaveAway;

    /// Before the session is asked for anything that `Carry` doesn't: who takes a gun from the ground may leave his own there.
    public void Expect(Command command)
    {
        if (!IsInSession || GivenAway(command) is not { Length: > 0 } given || !Counts(command)) return;
        _underWay.Add(new Order(command, _game!.Context.Game.Commands.Encode(command), given));
        LetOthersHave();
    }

    private void LetOthersHave()
    {
        if (!_isAlone) GaveAway?.Invoke();
    }

    /// The session has done it. If somebody was quicker, or he couldn't take it off, it's still his, and the last save doesn't know that.
    private void KeepRefused(Order order)
    {
        if (!_isAlone && IsInSession && order.GivenAway.Any(item => !ItemIn(Character, item).IsNull())) GaveAway?.Invoke();
    }

    /// The numbers of his things that others can have once the session has done this. At home, what lies on the ground is still his.
    /// Nobody loses his outfit.
    private int[] GivenAway(Command command)
    {
        if (_stay == Stay.Home) return [];
        var item = command switch
        {
            DropInventoryItemCommand drop => ItemIn(drop.SourceInventory, drop.InstanceID),
            DropSlotInventoryItemCommand drop => ItemOn(drop.SlotType),
            MoveInventoryItemCommand move when !IsMine(move.TargetInventory) => ItemIn(move.SourceInventory, move.InstanceID),
            MoveInventoryItemCommand move when !IsMine(move.SourceInventory) && ItemMoves.CanMove(Frame, move, out var swapped) => swapped,
            UnequipInventoryItemCommand unequip when !unequip.TargetInventory.IsNone && !IsMine(unequip.TargetInventory) => ItemOn(unequip.SlotType),
            EquipInventoryItemCommand equip => WithoutRoom(equip),
            TryPickUpAndEquipCommand equip => ReplacedBy(equip.pickableEntity),
            PickableItemEncounteredActionResultCommand { Equip: true } equip => ReplacedBy(equip.Pickable),
            _ => default,
        };
        return item.IsNull() ? [] : [item.InstanceID];
    }

    private bool IsMine(EntityHandle grid) =>
        grid == Character || (Frame.TryGet(Character, out PlayerCharacter me) && me.PocketSlots == grid);

    /// Also what is still on its way there from another place of his.
    private InventoryItem ItemIn(EntityHandle grid, int instanceID) =>
        IsMine(grid) ? new LoadoutInfo(Character, Frame).Items.Concat(InPocket).FirstOrDefault(item => item.InstanceID == instanceID) : default;

    /// What he has just put on takes the place of what the session still sees there.
    private InventoryItem ItemOn(EquipmentSlotType slot)
    {
        if (slot == EquipmentSlotType.Outfit) return default;
        var next = _underWay.FindLast(order => order.Command is EquipInventoryItemCommand equip && equip.SlotType == slot);
        return next.Command is EquipInventoryItemCommand { SourceInventory: var source, InstanceID: var item } ? ItemIn(source, item)
            : EquipmentSlots.ItemOf(Frame, Character, slot);
    }

    /// A weapon that finds no room in the backpack falls to the ground. Everything else stays on then.
    private InventoryItem WithoutRoom(EquipInventoryItemCommand equip)
    {
        var old = ItemOn(equip.SlotType);
        if (equip.SlotType != EquipmentSlotType.Weapon || old.IsNull() || !Frame.TryGet(Character, out Inventory backpack)) return default;
        var next = ItemIn(equip.SourceInventory, equip.InstanceID);
        return backpack.CanAddItem(Frame, old, out _, out _, next) || backpack.CanAddItem(Frame, old.Turned(), out _, out _, next) ? default : old;
    }

    /// Only a free slot takes a thing from the ground and leaves nothing there.
    private InventoryItem ReplacedBy(EntityHandle thing)
    {
        if (!Frame.TryGet(thing, out Pickable pickable) || _rules.ConfigOf(pickable.InventoryItem) is not { } config) return default;
        var slot = new MovingRules(_rules, Frame, Character, Skills).SlotFor(config.ItemType, LoadoutSlot.All.Select(static known => known.Slot));
        return slot is { } taken ? ItemOn(taken) : default;
    }
}
