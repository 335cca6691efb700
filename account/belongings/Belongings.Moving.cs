namespace Draskel.Accounts;

// Between the player's own grids and the session. His grids change at once, the session a tick or more later.
public sealed partial class Belongings
{
    private readonly List<PendingCommand> _underWay = [];

    /// What the game has put on him, until he puts on something else. What is better in a kit that he gets back takes its place.
    private readonly LoadoutInfo _chosen = new();

    /// Told to the session.
    public event Action<Command>? Sent;

    /// Does what was decided, in one step. False, and nothing has changed, if it was refused, or while the session is still busy
    /// with something that it could collide with.
    public bool Carry(ItemMove move)
    {
        if (move.IsRefused || (_game == null && move.Commands.Count > 0)) return false;

        // It was decided on what has gone meanwhile, which would be there twice.
        if (!move.Out.All(static each => each.Grid.HasItem(each.Item))) return false;
        PendingCommand[] orders = [.. move.Commands.Select(command => new PendingCommand(command, _game!.Context.Game.Commands.Encode(command)))];
        if (!Array.TrueForAll(orders, CanAsk)) return false;

        foreach (var (grid, item) in move.Out) grid.RemoveItem(item);
        foreach (var (grid, item) in move.In)
        {
            if (!grid.TryAddItemAtPosition(item, new() { x = item.X, y = item.Y })) Stash.Keep([item]);
        }

        if (move.Gold > 0) _earn(move.Gold);
        foreach (var order in orders)
        {
            if (SlotOf(order) is var slot and not EquipmentSlotType.All) _chosen[slot] = default;

            // The raid is over for the player: what he puts on now, no session hears before he is at home.
            if (_stage == Stage.Won)
            {
                order.Foresee(_apart, []);
                continue;
            }

            _underWay.Add(order);
            Tell(order.Command);
        }

        return true;
    }

    /// Slots for which something is on its way.
    public IReadOnlyCollection<EquipmentSlotType> Awaited => [.. _underWay.Select(SlotOf)];

    private UpgradeStats Skills => Frame.TryGet(Character, out PlayerCharacter character) ? character.UpgradeStats_data : default;

    /// The free slot to which a new item would go.
    public bool CanEquipItem(in InventoryItem item, out EquipmentSlotType slot)
    {
        slot = EquipmentSlotType.All;
        if ((!IsInSession && _stage != Stage.Won) || _rules.ConfigOf(item) is not { } config) return false;
        var type = config.ItemType == ItemType.Heal ? ItemType.QuickActionItem : config.ItemType;
        if (!LoadoutSlot.For(type).Any()) _rules.Complain($"doesn't manage auto equip for this item type : {type}");
        foreach (var place in LoadoutSlot.For(type))
        {
            if (!EquipmentSlots.IsUnlocked(Skills, place.Slot) || !LoadoutInfo[place.Slot].IsNull()) continue;
            slot = place.Slot;
            return true;
        }

        return false;
    }

    /// Puts on something that was nowhere before. Whoever had it takes it out of its place.
    public bool TryEquip(InventoryItem item)
    {
        if (!CanEquipItem(item, out var slot)) return false;
        return Carry(new(MoveKind.Equipped) { Commands = [EquipNew(item, slot)] });
    }

    /// Fills free slots with the best that lies at home: the rarest, of these the gun with the most damage a second or the most upgraded armor,
    /// and the first among equals.
    /// What everybody has for nothing comes last among its kind, and makes room for anything else. Answers what was put on.
    public IReadOnlyList<InventoryItem> EquipBest(params IEnumerable<EquipmentSlotType> slots)
    {
        var found = new List<InventoryItem>();
        foreach (var slot in slots)
        {
            var type = LoadoutSlot.All.First(place => place.Slot == slot).ItemType;
            if (Stash.GetInventory(type) is not { InventoryItems.Count: > 0 } grid) continue;
            var best = grid.InventoryItems.MaxBy(Worth);
            var isReplaced = IsFree(LoadoutInfo[slot]) && !IsFree(best);
            if (!isReplaced && (!CanEquipItem(best, out var free) || free != slot)) continue;
            var move = new MovingRules(_rules, Frame, Character, Skills) { Won = Won }.Equip(best, ItemPlace.In(grid, best.X, best.Y), slot, isAnywhere: true);
            if (!Carry(move)) continue;
            found.Add(best);
            _chosen[slot] = best;
        }

        return found;

        bool IsFree(in InventoryItem item) => _rules.ConfigOf(item) is { isFree: true };
    }

    /// The session was replaced by somebody else's: nobody knows what it has done of all this.
    public void ForgetOrders() => _underWay.Clear();

    /// Each where he had worn it `before`, unless something stands there that he has put on himself. Answers what he doesn't wear, also what has made room.
    private List<InventoryItem> PutOn(IEnumerable<InventoryItem> items, LoadoutInfo before)
    {
        List<InventoryItem> left = [.. items];
        foreach (var slot in LoadoutSlot.All.Select(static known => known.Slot))
        {
            var (place, worn) = (left.FindIndex(item => item.Config == before[slot].Config), LoadoutInfo[slot]);
            if (place < 0 || !(worn.IsNull() || (worn.Config == _chosen[slot].Config && Worth(left[place]).CompareTo(Worth(worn)) > 0))) continue;
            if (!TryWear(left[place], slot)) continue;
            left.RemoveAt(place);
            if (!worn.IsNull()) left.Add(worn);
        }

        return left;
    }

    private (Rarity, bool, Fixed) Worth(InventoryItem item)
    {
        var config = _rules.ConfigOf(item)!;
        return (config.Rarity, !config.isFree, config is WeaponConfig weapon ? weapon.GetDamagesPerSecond(item.Data.Weapon.Level) : ItemLevels.LevelOf(item, config) ?? 0);
    }

    /// None: `All`.
    private static EquipmentSlotType SlotOf(PendingCommand order) => order.Command switch
    {
        EquipNewInventoryItemCommand equip => equip.SlotType,
        EquipInventoryItemCommand equip => equip.SlotType,
        _ => EquipmentSlotType.All,
    };

    /// Puts a thing that lay nowhere yet into this slot, in a session and between two. What the player wore there is the caller's from then on.
    public bool TryWear(InventoryItem item, EquipmentSlotType slot)
    {
        if (_stage is Stage.SettingOut or Stage.There)
        {
            var remove = new RemoveEquippedItemCommand { Owner = Character, SlotType = slot };
            return Carry(new(MoveKind.Equipped) { Commands = LoadoutInfo[slot].IsNull() ? [EquipNew(item, slot)] : [remove, EquipNew(item, slot)] });
        }

        _apart[slot] = item;
        return true;
    }

    private EquipNewInventoryItemCommand EquipNew(InventoryItem item, EquipmentSlotType slot) =>
        new() { Owner = Character, SlotType = slot, InventoryItem = item with { Type = _rules.ConfigOf(item)!.ItemType } };

    /// It would be done, and comes in nobody's way.
    private bool CanAsk(PendingCommand order) => _stage == Stage.Won ? order.IsAboutSlots : Counts(order.Command) && !(order.IsDelicate && _underWay.Any(order.MeetsWith));

    /// Raids with others let nothing in that wasn't there when they began, and nobody changes clothes in any.
    private bool Counts(Command command) => (_stay != Stay.Raid || !ChangesClothes(command))
        && _game!.Context.Game.Accepts(Frame, Player, command);

    private static bool ChangesClothes(Command command) => command is DropSlotInventoryItemCommand { SlotType: EquipmentSlotType.Outfit }
        or EquipInventoryItemCommand { SlotType: EquipmentSlotType.Outfit } or UnequipInventoryItemCommand { SlotType: EquipmentSlotType.Outfit }
        or RemoveEquippedItemCommand { SlotType: EquipmentSlotType.Outfit };

    private void Tell(Command command)
    {
        _game!.Send(command);
        Sent?.Invoke(command);
    }

    /// The session does one thing a tick, in the order in which it was asked.
    private void TakeAnswer()
    {
        if (_underWay is not [var oldest, ..] || Frame.GetPlayerCommand(Player) is not { } done) return;
        if (!_game!.Context.Game.Commands.Encode(done).AsSpan().SequenceEqual(oldest.Sent)) return;
        _underWay.RemoveAt(0);

        // Refused: the slot was free, and it still is.
        if (oldest.Command is EquipNewInventoryItemCommand equip && IsInSession && EquipmentSlots.ItemOf(Frame, Character, equip.SlotType).IsNull())
            Stash.Keep([equip.InventoryItem]);
    }
}
