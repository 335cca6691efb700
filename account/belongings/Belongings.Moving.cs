namespace Draskel.Accounts;

// Moves items between the player's own grids and the session. His grids change at once, the session a tick or more later.
public sealed partial class Belongings
{
    private readonly List<PendingCommand> _pending = [];

    /// <summary>Items that the game has put on the player and that he hasn't changed since then. Better ones replace them when he gets back a kit.</summary>
    private readonly LoadoutInfo _chosen = new();

    /// <summary>A command was sent to the session.</summary>
    public event Action<Command>? Sent;

    /// <summary>Carries out a move in one step. False: the move isn't possible now, and nothing has changed.</summary>
    public bool Execute(ItemMoveResult move)
    {
        if (move.IsRefused || (_game == null && move.Commands.Count > 0)) return false;

        // An item may have left its grid since the move was decided. If the move were still carried out, the item would exist twice.
        if (!move.Out.All(static each => each.Grid.HasItem(each.Item))) return false;
        PendingCommand[] commands =
            [.. move.Commands.Select(command => new PendingCommand(command, _game!.Context.Definition.Commands.Encode(command)))];
        if (!Array.TrueForAll(commands, CanSend)) return false;

        foreach (var (grid, item) in move.Out) grid.RemoveItem(item);
        foreach (var (grid, item) in move.In)
        {
            if (!grid.TryAddItemAtPosition(item, new() { X = item.X, Y = item.Y })) Stash.Keep([item]);
        }

        if (move.Gold > 0) _earn(move.Gold);
        foreach (var pending in commands)
        {
            if (SlotOf(pending.Command) is var slot and not EquipmentSlotType.All) _chosen[slot] = default;

            // The player is on his way home from a raid: what he puts on now changes `_storedLoadout`, and reaches a session only at home.
            if (_stage == Stage.Won)
            {
                pending.ApplyTo(_storedLoadout, []);
                continue;
            }

            _pending.Add(pending);
            Send(pending.Command);
        }

        return true;
    }

    /// <summary>The session's newest frame, as it will be once all pending commands are done. Moves are decided on it: on a slow connection, the player gives the
    /// next order while he still sees the last item where it was.</summary>
    public Frame FrameAhead => _pending.Count == 0 ? _game!.Predicted : _game!.Foresee(frame =>
    {
        var character = Character;
        foreach (var pending in _pending) InventoryOrders.Apply(frame, character, pending.Command);
    });

    private UpgradeStats Skills => Frame.TryGet(Character, out PlayerCharacter character) ? character.UpgradeStatsData : default;

    /// <summary>Whether there is a free slot for a new item, and which.</summary>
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

    /// <summary>Equips an item that lies in no grid. A caller that takes the item from a grid has to remove it there itself.</summary>
    public bool TryEquip(InventoryItem item)
    {
        if (!CanEquipItem(item, out var slot)) return false;
        return Execute(new(MoveKind.Equipped) { Commands = [EquipNew(item, slot)] });
    }

    /// <summary>Equips the best items of the stash in these slots if they are free, and returns the items that it has equipped. The rarest item is the best.
    /// Among equally rare items, the best gun has the most damage per second, and the best armor has the most upgrades.
    /// <para>Free items that every player has come last within their rarity. If the player wears a free item, the best item replaces it, unless the best item
    /// is free as well.</para></summary>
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
            var moving = new MovingRules(_rules, Frame, Character, Skills) { Won = Won };
            if (!Execute(moving.Equip(best, ItemPlace.In(grid, best.X, best.Y), slot, isAnywhere: true))) continue;
            found.Add(best);
            _chosen[slot] = best;
        }

        return found;

        bool IsFree(in InventoryItem item) => _rules.ConfigOf(item) is { IsFree: true };
    }

    /// <summary>Call it when the session continues from another machine's frame: nobody knows which of the pending commands that frame already
    /// contains.</summary>
    public void ForgetPendingCommands() => _pending.Clear();

    /// <summary>Puts each item back into the slot that held it in <c>before</c>, if that slot is free now, or holds a worse item that the game has chosen.
    /// Returns the items that aren't worn now, including those that were replaced.</summary>
    private List<InventoryItem> PutOn(IEnumerable<InventoryItem> items, LoadoutInfo before)
    {
        List<InventoryItem> left = [.. items];
        foreach (var slot in LoadoutSlot.All.Select(static known => known.Slot))
        {
            var place = left.FindIndex(item => item.Config == before[slot].Config);
            if (place < 0) continue;
            var worn = LoadoutInfo[slot];
            if (!worn.IsNull() && !MakesRoom(worn, slot, left[place])) continue;
            if (!TryWear(left[place], slot)) continue;
            left.RemoveAt(place);
            if (!worn.IsNull()) left.Add(worn);
        }

        return left;

        // Whether `other` may replace the worn item: only if `other` is better, and if the game has chosen the worn item, not the player.
        bool MakesRoom(in InventoryItem worn, EquipmentSlotType slot, in InventoryItem other) =>
            worn.Config == _chosen[slot].Config && Worth(other).CompareTo(Worth(worn)) > 0;
    }

    private (Rarity, bool, Fixed) Worth(InventoryItem item)
    {
        var config = _rules.ConfigOf(item)!;
        Fixed strength = config is WeaponConfig weapon ? weapon.GetDamagesPerSecond(item.Data.Weapon.Level) : ItemLevels.LevelOf(item, config) ?? 0;
        return (config.Rarity, !config.IsFree, strength);
    }

    /// <summary>The slot into which the command puts an item. <c>All</c>: it puts on nothing.</summary>
    private static EquipmentSlotType SlotOf(Command command) => command switch
    {
        EquipNewInventoryItemCommand equip => equip.SlotType,
        EquipInventoryItemCommand equip => equip.SlotType,
        _ => EquipmentSlotType.All,
    };

    /// <summary>Puts an item that lies in no grid into this slot, during a session or between two. The caller has to keep the item that the player wore there.</summary>
    public bool TryWear(InventoryItem item, EquipmentSlotType slot)
    {
        if (_stage is Stage.SettingOut or Stage.There)
        {
            var equip = EquipNew(item, slot);
            if (LoadoutInfo[slot].IsNull()) return Execute(new(MoveKind.Equipped) { Commands = [equip] });
            var remove = new RemoveEquippedItemCommand { Owner = Character, SlotType = slot };
            return Execute(new(MoveKind.Equipped) { Commands = [remove, equip] });
        }

        _storedLoadout[slot] = item;
        return true;
    }

    private EquipNewInventoryItemCommand EquipNew(InventoryItem item, EquipmentSlotType slot) =>
        new() { Owner = Character, SlotType = slot, InventoryItem = item with { Type = _rules.ConfigOf(item)!.ItemType } };

    /// <summary>Whether the command can be sent now. The session has to accept it, and a delicate command (see <c>PendingCommand.IsDelicate</c>) must not
    /// collide with a pending one. On the way home from a raid that the player has won, only commands about slots can be sent (see
    /// <c>PendingCommand.IsAboutSlots</c>).</summary>
    private bool CanSend(PendingCommand pending)
    {
        if (_stage == Stage.Won) return pending.IsAboutSlots;
        var isAccepted = IsAccepted(pending.Command);
        return isAccepted && !(pending.IsDelicate && _pending.Any(pending.CollidesWith));
    }

    /// <summary>Whether the session accepts the command. Raids with other players let in no new items, and in no raid can a player change clothes.</summary>
    private bool IsAccepted(Command command) => (_stay != SessionKind.Raid || !ChangesClothes(command))
        && _game!.Context.Definition.Accepts(Frame, Player, command);

    private static bool ChangesClothes(Command command) => command is DropSlotInventoryItemCommand { SlotType: EquipmentSlotType.Outfit }
        or EquipInventoryItemCommand { SlotType: EquipmentSlotType.Outfit } or UnequipInventoryItemCommand { SlotType: EquipmentSlotType.Outfit }
        or RemoveEquippedItemCommand { SlotType: EquipmentSlotType.Outfit };

    private void Send(Command command)
    {
        _game!.Send(command);
        Sent?.Invoke(command);
    }

    /// <summary>Notices when the session has run the oldest pending command. The session runs one command of the player a tick, in the order in which they were
    /// sent.</summary>
    private void CheckOldestCommand()
    {
        if (_pending is not [var oldest, ..] || Frame.GetPlayerCommand(Player) is not { } done) return;
        if (!_game!.Context.Definition.Commands.Encode(done).AsSpan().SequenceEqual(oldest.Sent)) return;
        _pending.RemoveAt(0);

        if (oldest.Command is not EquipNewInventoryItemCommand equip || !IsInSession) return;

        // If the slot is still empty, the session has refused the item. The item then goes back into the stash.
        if (EquipmentSlots.ItemOf(Frame, Character, equip.SlotType).IsNull()) Stash.Keep([equip.InventoryItem]);
    }
}
