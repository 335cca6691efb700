using Draskel.Accounts;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Moves;

// All that the player does with his items. His moves go through the same rules as drags and clicks on the screen.
public sealed partial class ItemMoveTrial
{
    private static readonly EquipmentSlotType[] Slots = [.. LoadoutSlot.All.Select(slot => slot.Slot)];

    private Stash Stash => _account.Belongings.Stash;

    private MovingRules Rules => new(_account.Rules, _account.Belongings.FrameAhead, _account.Character, _account.Skills)
    {
        Won = _account.Belongings.Won, IsInRaid = _stay == Stay.Raid,
    };

    private string MoveAtHome() => _random.Next(100) switch
    {
        < 50 => Drag(),
        < 62 => DoubleClick(),
        < 66 => SendAway(),
        < 70 => Equip(),
        < 72 => EquipBest(),
        < 78 => Scrap(),
        < 84 => Upgrade(),
        < 90 => Buy(),
        < 93 => Do("was rewarded", () => Receive(New(One(_items)))),
        < 95 => BuyBack(),
        < 96 => MakeRoom(),
        < 97 => Learn(),
        _ => Do("went into a raid", GoIntoRaid),
    };

    /// <summary>What the player does between the end of a raid and his home. Only a player who got out has items to move.</summary>
    private string MoveOnTheWayHome() => _random.Next(_account.Belongings.Won == null ? 1 : 10) switch
    {
        0 => Do("went home", GoHome),
        < 4 => Drag(),
        < 7 => DoubleClick(),
        7 => Equip(),
        8 => Scrap(),
        _ => EquipBest(),
    };

    private string MoveInRaid() => _stay == Stay.Decided ? MoveOnTheWayHome() : _random.Next(200) switch
    {
        < 90 => Drag(),
        < 130 => DoubleClick(),
        < 140 => SendAway(),
        < 150 => Equip(),
        < 170 => Do("used a box", () => _account.Send(new InteractCommand { Interactable = One(_raidBoxes) })),
        < 174 => Do("left a box", () => _account.Send(new StopInteractingCommand { Interactable = One(_raidBoxes) })),
        < 176 => LoseConnection(),
        < 194 => PickUp(),
        < 195 => _random.Next(2) == 0 ? Die() : Do("left the raid", LeaveRaid),
        _ => Do("got out", Extract),
    };

    private static string Do(string name, Action move)
    {
        move();
        return name;
    }

    private string Drag()
    {
        var (item, from) = AnyItem();
        if (item.IsNull()) return "found nothing";
        var isTurned = _random.Next(3) == 0 && _account.Rules.ConfigOf(item) is { } config && config.SizeX != config.SizeY;
        var held = isTurned ? item with { IsRotated = !item.IsRotated } : item;
        return Carry("dragged", Rules.Release(held, from, AnyTarget(), isTurned, canDrop: _stay != Stay.Home || _random.Next(10) == 0));
    }

    private string DoubleClick()
    {
        var (item, from) = AnyItem();
        return item.IsNull() ? "found nothing" : Carry("double-clicked", Rules.Transfer(item, from, Slots, AnyGrids()));
    }

    private string SendAway()
    {
        var (item, from) = AnyItem();
        return item.IsNull() || from.Slot != null ? "found nothing" : Carry("sent away", Rules.Send(item, from, AnyGrids()));
    }

    private string Equip()
    {
        var (item, from) = AnyItem();
        var canBeWorn = from.Slot == null && LoadoutSlot.For(item.Type).Any();
        return canBeWorn ? Carry("put on", Rules.EquipFree(item, from)) : "found nothing";
    }

    private string EquipBest() => _account.Belongings.EquipBest(Slots).Count > 0 ? "put on the best" : "had everything on";

    private string Scrap()
    {
        var (item, from) = AnyItem();
        if (item.IsNull()) return "found nothing";
        var move = Rules.Scrap(item, from);
        if (!_account.Belongings.Execute(move)) return "scrapping refused";
        _ledger.Enter(item, -1);
        Earn(_account.Wallet.Scraps, "scraps", _account.Rules.Catalogue.GetScrapPrice(item).Amount);
        return "scrapped";
    }

    private string Upgrade()
    {
        var (item, from) = AnyItem();
        if (_account.Rules.Catalogue.GetUpgradePrice(item) is not { } price) return "nothing to improve";
        if (!_account.Wallet.CanBuy(price) || !_account.Belongings.Execute(Rules.Upgrade(item, from))) return "improving refused";
        _account.Wallet.Buy(price);
        _ledger.Enter("scraps", -price.Amount);
        _ledger.Enter("levels", 1);
        return "improved";
    }

    private string Buy()
    {
        var shop = _account.Shop;
        if (_random.Next(10) == 0) shop.RefreshShop();
        ItemSlotShop[] offers = [.. shop.Inventories.SelectMany(shelf => shelf.ItemSlot)];
        if (offers.Length == 0) return "found nothing to buy";
        var item = One(offers).Item;
        var price = shop.GetPriceShop(item);
        if (!shop.TryBuyItem(item, price)) return "buying refused";
        _ledger.Enter("gold", -price.Amount);
        Bring(item);
        Save();
        return "bought";
    }

    private string BuyBack()
    {
        LoadoutRetrieval[] all = [.. _account.Belongings.LostLoadouts.All];
        if (all.Length == 0) return "nothing to buy back";
        var loadout = One(all);
        var gems = _account.Wallet.HardCurrency.Amount;
        if (!_account.Belongings.LostLoadouts.TryRetrieve(loadout, _account.Wallet.HardCurrency.TryRemove)) return "buying back refused";
        _ledger.Enter("gems", _account.Wallet.HardCurrency.Amount - gems);

        // Only what the player wore when he set out for this raid comes back, and only once.
        if (_ledger.Lost.Remove(loadout.NameMap, out var lost)) foreach (var item in lost) _ledger.Enter(item);
        return "bought back";
    }

    private string MakeRoom()
    {
        Stash.TryMakeRoom();
        return "made room";
    }

    /// <summary>Learns skills that unlock more slots, and a larger backpack from the next session on.</summary>
    private string Learn()
    {
        var skills = _account.Skills;
        skills.GearSlotUnlock = 2;
        skills.QuickItemSlotUnlock = 2;
        skills.PocketSlotUnlock = 3;
        skills.BackpackSlotModifier = 4;
        _account.Skills = skills;
        return "learnt";
    }

    private string PickUp()
    {
        var frame = _account.Frame;
        var seen = new List<EntityHandle>();
        foreach (var entity in frame.Each<Pickable>()) seen.Add(entity);
        if (seen.Count == 0) return "found nothing";
        var thing = One(seen);
        var me = _account.Character;
        frame.Ref<Pickable>(thing).TargetCharacter = me;
        _account.Send(_random.Next(2) == 0
            ? new TryPickUpAndLootCommand { PickableEntity = thing, PlayerEntity = me }
            : new TryPickUpAndEquipCommand { PickableEntity = thing, PlayerEntity = me });
        return "picked up";
    }

    private string Carry(string name, ItemMoveResult move) =>
        move.Kind == MoveKind.None ? "put back" : !_account.Belongings.Execute(move) ? $"{name} in vain" : $"{name}: {move.Kind}";

    private ItemPlace[] AnyGrids() => [.. Enumerable.Range(0, 3).Select(_ => AnyGrid())];

    /// <summary>A random grid of those that the player's screens can show.</summary>
    private ItemPlace AnyGrid()
    {
        var mine = ItemPlace.In(_account.Character);
        var place = _random.Next(10);
        if (place < 3) return mine;
        if (place == 3 && !_account.Pocket.IsNone) return ItemPlace.In(_account.Pocket);
        if (_stay == Stay.Raid) return ItemPlace.In(One(_raidBoxes));
        return ItemPlace.In(place == 4 ? Stash.Overflow : One(Stash.Inventories));
    }

    private (InventoryItem Item, ItemPlace From) AnyItem()
    {
        if (_random.Next(5) == 0)
        {
            var slot = One(Slots);
            var worn = _account.Belongings.Won?[slot] ?? EquipmentSlots.ItemOf(_account.Frame, _account.Character, slot);
            return (worn, ItemPlace.Worn(_account.Character, slot));
        }

        var grid = AnyGrid();
        InventoryItem[] items = grid.Grid is { } own ? [.. own.InventoryItems] : [.. ItemCounter.In(_account.Frame, grid.Owner)];
        if (items.Length == 0) return default;
        var item = One(items);
        return (item, grid.At(item.X, item.Y));
    }

    /// <summary>A slot, a cell with or without something on it, or nothing at all.</summary>
    private ItemDropLocation AnyTarget()
    {
        var kind = _random.Next(20);
        if (kind == 0) return default;
        if (kind < 5) return new(One(Slots), null, null);
        var grid = AnyGrid();
        if (kind < 10 && AnyItem() is var (item, place) && !item.IsNull() && place.Slot == null) return new(null, place, place);
        return new(null, grid.At(_random.Next(4), _random.Next(_random.Next(12) + 1)), null);
    }
}
