using Draskel.Trials.Arena;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Items;

/// <summary>Six players who share some boxes and the ground, and never stop moving, wearing, dropping and using things.</summary>
public sealed class ItemStressTrial : IDisposable
{
    private const int Players = 6;
    private const int MostGold = 1000;
    private const int TicksUntilCoinsFade = 25 * EmptyArena.TicksPerSecond;
    private static readonly string[] Boxes = ["box_crate", "box_small", "box_solo", "box_safe", "cash_machine"];
    private static readonly UpgradeStats Skills = new()
    {
        ArmorSlotUnlock = true, DashAvailable = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2, PocketSlotUnlock = 4,
        BackpackSlotModifier = 6,
    };

    private readonly Random _random;
    private readonly EmptyArena _floor;
    private readonly EntityHandle[] _players = new EntityHandle[Players];
    private readonly RandomItemCommands _orders;
    private readonly Command?[] _sent = new Command?[Players];
    private readonly List<Action> _toEnter = [];
    private readonly Dictionary<EntityHandle, (int Tick, InventoryItem Coins)> _coins = [];
    private readonly SortedDictionary<string, int> _counts = new(StringComparer.Ordinal);

    public ItemStressTrial(AssetDatabase content, int seed)
    {
        _random = new Random(seed);
        Ledger = new ItemLedger(content);
        _floor = new EmptyArena(content, seed, teamSize: 2, Players, new ConsumptionListener(used => Ledger.Enter("used up", used.Id, -1)));
        var rifle = content.Find<WeaponConfig>("rifle");
        for (var i = 0; i < Players; i++) _players[i] = _floor.Join(rifle, new FixedVector3(i, 0, 0), "vest", Skills);

        // Players die instead of going down, since the ledger doesn't know which commands the raid refuses to a player on the ground.
        foreach (var player in _players) Frame.Ref<LastStand>(player).CurrentCharges = 0;
        Frame.Global.RaidTimer = 36000;
        Frame.RuntimeConfig.IsLobby = true; // only there things come out of the stash

        ItemConfig[] items = [.. content.All.OfType<ItemConfig>().Where(IsForPlayers)];
        EntityHandle[] boxes = [.. Boxes.Select((name, place) => Frame.SpawnAt(AssetGuid.Of(name), new FixedVector3(place * 2, 0, 5), 0))];
        foreach (var box in boxes) Fill(box, items);
        _orders = new RandomItemCommands(Frame, _players, boxes, items, _random);
        Ledger.Begin(Frame);
    }

    public ItemLedger Ledger { get; }
    public Frame Frame => _floor.Frame;
    public int Sent { get; private set; }

    /// <summary>How many events of each counted kind have happened, by a name such as "picked up".</summary>
    public IReadOnlyDictionary<string, int> Counts => _counts;

    /// <summary>Runs one tick, in which about half of the players send a command. Returns what went wrong, or null.</summary>
    public string? Step()
    {
        _toEnter.Clear();
        for (var slot = 0; slot < Players; slot++)
        {
            MoveHands(slot);
            _sent[slot] = _random.Next(2) == 0 ? _orders.Draw(_players[slot]) : null;
            if (_sent[slot] is not { } order) continue;
            Sent++;
            _floor.Send(slot, order);
            Expect(_players[slot], order);
        }

        _floor.Step();
        foreach (var enter in _toEnter) enter();
        foreach (var raised in _floor.Raised<EventInventoryItemRemovedFromSlot>()) Ledger.Enter("taken out", raised.InventoryItem, -1);
        foreach (var raised in _floor.Raised<EventOnPickablePickedUp>())
        {
            if (raised.Pickable.InventoryItem.Config.Find(Frame) is HealConfig) Ledger.Enter("used up", raised.Pickable.InventoryItem, -1);
        }

        WatchCoins();
        foreach (var player in _players) Spend(ref Frame.Ref<PlayerLink>(player));
        Revive(_players[_random.Next(Players)]);
        Count();
        if (Ledger.FindFault(Frame) is not { } fault) return null;
        return $"Tick {Frame.Number}: {fault}, after {string.Join(", ", _sent.Select(order => order?.GetType().Name ?? "nothing"))}.";
    }

    public void Dispose() => _floor.Dispose();

    private static bool IsForPlayers(ItemConfig item) => item.ItemType != ItemType.Drone && (item.IsDroppable || item is not WeaponConfig);

    private void Fill(EntityHandle box, ItemConfig[] items)
    {
        for (var i = 0; i < 5; i++)
        {
            var config = items[_random.Next(items.Length)];
            var item = InventoryItem.FromConfig(new AssetRefItemConfig(config.Id), config.ItemType, Frame.NextItemId(), 1);
            Frame.Ref<Inventory>(box).AddWhole(Frame, ref item);
        }
    }

    /// <summary>Players wander about the middle, try their gadgets and rarely shoot.</summary>
    private void MoveHands(int slot)
    {
        if (_random.Next(20) != 0) return;
        var home = -Frame.Ref<Transform3D>(_players[slot]).Position.XZ / 8;
        var wish = home + new FixedVector2(_random.Next(-1, 2), _random.Next(-1, 2));
        _floor.Hold(slot, new Input
        {
            MoveDirection = wish.Length > 1 ? wish.Normalized : wish, AimDirection = _random.Next(10) == 0 ? FixedVector2.Up : default,
            FireButton = new(_random.Next(10) == 0), DashButton = new(_random.Next(10) == 0),
            QuickActionButton1 = new(_random.Next(3) == 0), QuickActionButton2 = new(_random.Next(3) == 0),
        });
    }

    /// <summary>Enters into the ledger what a command brings into the raid or takes out of it. Most entries are made only after the tick, when it is known
    /// whether the raid has carried out the command.</summary>
    private void Expect(EntityHandle sender, Command order)
    {
        switch (order)
        {
            case AddNewInventoryItemCommand add when IsAlive(sender) && IsKnown(add.InventoryItem):
                // Whether the sender reaches the box is checked after the tick: he may have walked too far from it before his command was read.
                _toEnter.Add(() =>
                {
                    if (IsOpenTo(sender, add.Owner)) Bring(add.InventoryItem);
                });
                break;
            case DropNewInventoryItemCommand drop when IsAlive(sender) && drop.Owner == sender && IsKnown(drop.InventoryItem):
                Bring(drop.InventoryItem);
                break;
            case EquipNewInventoryItemCommand equip when equip.Owner == sender && (uint)equip.SlotType < 8:
                var replaced = equip.SlotType == EquipmentSlotType.Weapon ? default : Worn(sender, equip.SlotType);
                _toEnter.Add(() =>
                {
                    // The item counts only if the sender has put it on: he may have died in this tick.
                    var put = _floor.Raised<EventInventoryItemAddedToSlot>();
                    if (!put.Any(added => added.Owner == sender && added.InventoryItem.Config == equip.InventoryItem.Config)) return;
                    Bring(equip.InventoryItem);
                    Ledger.Enter("taken out", replaced, -1);
                });
                break;
            case RemoveInventoryItemCommand remove when Frame.Has<Inventory>(remove.Owner):
                // Another player may remove the item first, so only an item that the raid destroyed counts. Access is checked before and after the tick, since
                // a stun may end in between.
                var removed = Frame.Ref<Inventory>(remove.Owner).GetItem(Frame, remove.InstanceId);
                var wasOpen = IsOpenTo(sender, remove.Owner);
                _toEnter.Add(() =>
                {
                    if (!wasOpen && !IsOpenTo(sender, remove.Owner)) return;
                    var gone = _floor.Raised<EventInventoryItemDestroyed>();
                    if (gone.Any(item => item.InstanceId == remove.InstanceId && item.SourceInventory.Owner == remove.Owner))
                        Ledger.Enter("taken out", removed, -1);
                });
                break;
            case UnequipInventoryItemCommand { TargetInventory.IsNone: true } away when away.Owner == sender && (uint)away.SlotType < 8:
                var worn = Worn(sender, away.SlotType);

                // The raid refuses this command to a player who is down or is using a gadget. If the gadget is gone after such a refusal, it was used up, not
                // taken out.
                _toEnter.Add(() =>
                {
                    var refusals = _floor.Raised<EventInventoryItemUnequippedToInventoryFailed>();
                    var kept = refusals.Any(refused => refused.TargetInventory.Owner == sender);
                    Ledger.Enter("taken out", kept || !Worn(sender, away.SlotType).IsNull() ? default : worn, -1);
                });
                break;
        }
    }

    /// <summary>Whether the raid will carry out the player's next command. It refuses those of dead players, but a player who is revived in the coming tick is
    /// alive before his command is read.</summary>
    private bool IsAlive(EntityHandle player)
    {
        ref var health = ref Frame.Ref<Health>(player);
        return !health.IsDead || (health.IsReviving && health.ReviveTimer <= 0);
    }

    /// <summary>Whether the grid is the player's backpack or pocket, or a box that he has open.</summary>
    private bool IsOpenTo(EntityHandle player, EntityHandle grid) =>
        grid == player || grid == Frame.Ref<PlayerCharacter>(player).PocketSlots || Frame.IsLookingInto(player, grid);

    /// <summary>Revives the player if he is dead: otherwise he would take no part any more.</summary>
    private void Revive(EntityHandle player)
    {
        ref var health = ref Frame.Ref<Health>(player);
        if (health.IsDead && !health.IsReviving) (health.IsReviving, health.ReviveTimer) = (true, health.ReviveDuration);
    }

    /// <summary>Takes all gold of a player who has more than <c>MostGold</c>: if he died with so much, he would drop many coins.</summary>
    private void Spend(ref PlayerLink purse)
    {
        if (purse.Gold <= MostGold) return;
        Ledger.Enter("taken out", AssetGuid.Of("coin"), -purse.Gold);
        purse.Gold = 0;
    }

    private void WatchCoins()
    {
        foreach (var entity in Frame.Each<Pickable>())
        {
            var item = Frame.Ref<Pickable>(entity).InventoryItem;
            if (item.Config.Find(Frame) is CoinConfig) _coins.TryAdd(entity, (Frame.Number, item));
        }

        foreach (var (entity, (tick, coins)) in _coins)
        {
            if (Frame.Exists(entity)) continue;
            _coins.Remove(entity);
            if (Frame.Number - tick >= TicksUntilCoinsFade && !WasPickedUp(entity)) Ledger.Enter("faded", coins, -1);
        }
    }

    private bool WasPickedUp(EntityHandle pickable) =>
        _floor.Raised<EventOnPickablePickedUp>().Any(taken => taken.PickableEntity == pickable);

    /// <summary>Enters an item that comes into the raid. A stack of 0 counts as one.</summary>
    private void Bring(in InventoryItem item) => Ledger.Enter("brought in", item.Config.Id, Math.Max((int)item.StackSize, 1));

    private bool IsKnown(in InventoryItem item) => item.Config.Find(Frame) != null;

    private InventoryItem Worn(EntityHandle owner, EquipmentSlotType slot) => slot switch
    {
        EquipmentSlotType.Weapon => Frame.Ref<WeaponSlot>(owner).WeaponInventoryItem,
        EquipmentSlotType.Armor => Frame.Ref<ArmorSlot>(owner).ArmorInventoryItem,
        EquipmentSlotType.Drone => Frame.Ref<DroneSlot>(owner).DroneInventoryItem,
        EquipmentSlotType.Passive1 => Frame.Ref<PassiveItemSlot1>(owner).PassiveInventoryItem,
        EquipmentSlotType.Passive2 => Frame.Ref<PassiveItemSlot2>(owner).PassiveInventoryItem,
        EquipmentSlotType.Action1 => Frame.Ref<QuickActionItemSlot1>(owner).QuickActionInventoryItem,
        EquipmentSlotType.Action2 => Frame.Ref<QuickActionItemSlot2>(owner).QuickActionInventoryItem,
        _ => Frame.Ref<OutfitSlot>(owner).OutfitInventoryItem,
    };

    private void Count()
    {
        Count<EventInventoryItemMoved>("moved");
        Count<EventInventoryItemSwapped>("changed places");
        Count<EventInventoryItemStackTransferred>("stacked");
        Count<EventInventoryItemMovedFailed>("move refused");
        Count<EventInventoryItemEquipped>("put on");
        Count<EventInventoryItemEquippedFailed>("putting on refused");
        Count<EventInventoryItemUnequippedToInventory>("taken off");
        Count<EventInventoryItemUnequippedToInventoryFailed>("taking off refused");
        Count<EventInventoryItemDropped>("dropped");
        Count<EventInventoryItemDroppedFromSlot>("dropped from a slot");
        Count<EventOnPickablePickedUp>("picked up");
        Count<EventPickablePickUpAttemptFailed>("picking up refused");
        Count<EventQuickActionItemUsed>("gadgets used");
        Count<EventKilled>("killed");
        Count<EventRevived>("revived");
    }

    private void Count<T>(string name) where T : EventBase => _counts[name] = _counts.GetValueOrDefault(name) + _floor.Raised<T>().Count();

    /// <summary>Calls <c>heard</c> for every item whose last charge was used.</summary>
    private sealed class ConsumptionListener(Action<ItemConfig> heard) : SignalSystem, ISignalOnQuickActionItemConsumed
    {
        public void OnQuickActionItemConsumed(
            Frame frame, EntityHandle owner, QuickActionItemConfig config, QuickActionItem quickActionItem, int slotIndex) => heard(config);
    }
}
