namespace Draskel.Accounts;

// Between the player's own grids and the session. His grids change at once, the session a tick or more later.
public sealed partial class Belongings
{
    private readonly List<Order> _underWay = [];

    /// Told to the session.
    public event Action<Command>? Sent;

    /// Takes items out of the player's own grids, puts others in where they say, and tells the session its part, all in one step.
    /// False, and nothing has changed, while the session is still busy with something that this could collide with.
    public bool Carry(
        IEnumerable<(ClientInventory Grid, InventoryItem Item)> taken, IEnumerable<(ClientInventory Grid, InventoryItem Item)> put,
        params IReadOnlyList<Command> commands)
    {
        if (_game == null && commands.Count > 0) return false;
        Order[] orders = [.. commands.Select(command => new Order(command, _game!.Context.Game.Commands.Encode(command)))];
        if (orders.Any(order => order.Crosses && _underWay.Any(order.MeetsWith))) return false;

        foreach (var (grid, item) in taken) grid.RemoveItem(item);
        foreach (var (grid, item) in put)
        {
            if (!grid.TryAddItemAtPosition(item, new() { x = item.X, y = item.Y })) Stash.Keep([item]);
        }

        foreach (var order in orders)
        {
            _underWay.Add(order);
            Tell(order.Command);
        }

        return true;
    }

    /// What the player will wear there when everything under way has arrived.
    public InventoryItem Worn(EquipmentSlotType slot)
    {
        if (!IsInSession) return LoadoutInfo[slot];
        var loadout = new LoadoutInfo { [slot] = EquipmentSlots.ItemOf(Frame, Character, slot) };
        foreach (var order in _underWay) order.Foresee(loadout, []);
        return loadout[slot];
    }

    /// The free slot to which a new item would go.
    public bool CanEquipItem(in InventoryItem item, out EquipmentSlotType slot)
    {
        slot = EquipmentSlotType.All;
        if (!IsInSession || _rules.ConfigOf(item) is not { } config) return false;
        var type = config.ItemType == ItemType.Heal ? ItemType.QuickActionItem : config.ItemType;
        if (!LoadoutSlot.For(type).Any()) _rules.Complain($"doesn't manage auto equip for this item type : {type}");
        var skills = Frame.TryGet(Character, out PlayerCharacter character) ? character.UpgradeStats_data : default;
        foreach (var place in LoadoutSlot.For(type))
        {
            if (!EquipmentSlots.IsUnlocked(skills, place.Slot) || !Worn(place.Slot).IsNull()) continue;
            slot = place.Slot;
            return true;
        }

        return false;
    }

    /// Puts on something that was nowhere before. Whoever had it takes it out of its place.
    public bool TryEquip(InventoryItem item)
    {
        if (!CanEquipItem(item, out var slot)) return false;
        item.Type = _rules.ConfigOf(item)!.ItemType;
        return Carry([], [], new EquipNewInventoryItemCommand { Owner = Character, SlotType = slot, InventoryItem = item });
    }

    /// The session was replaced by somebody else's: nobody knows what it has done of all this.
    public void ForgetOrders() => _underWay.Clear();

    private void Tell(Command command)
    {
        _game!.Send(command);
        Sent?.Invoke(command);
    }

    /// The session does one thing a tick, in the order in which it was asked.
    private void TakeAnswer()
    {
        if (_underWay is not [var oldest, ..] || Frame.GetPlayerCommand(PlayerHandle.OfSlot(_game!.LocalSlots[0])) is not { } done) return;
        if (!_game.Context.Game.Commands.Encode(done).AsSpan().SequenceEqual(oldest.Sent)) return;
        _underWay.RemoveAt(0);

        // Refused: the slot was free, and it still is.
        if (oldest.Command is EquipNewInventoryItemCommand equip && IsInSession && EquipmentSlots.ItemOf(Frame, Character, equip.SlotType).IsNull())
            Stash.Keep([equip.InventoryItem]);
    }
}
