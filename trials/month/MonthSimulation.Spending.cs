using Draskel.Accounts;
using Draskel.Simulation;

namespace Draskel.Trials.Month;

// At home the player takes all gifts, learns skills and buys equipment.
public sealed partial class MonthSimulation
{
    /// <summary>How much gold the player may spend. He always keeps what the next raids cost.</summary>
    private int ToSpend => _account.Wallet.Gold.Amount - 3 * Map.Cost;

    private void Visit()
    {
        _account.Buildings.Enter();
        foreach (var tree in _account.Skills.All)
        {
            tree.Open();
            tree.Close();
        }

        EnlargeStash();
        MakeRoom();
        TakeGifts();
        var isShopOpen = _account.Buildings.IsOpen(Buildings.BuildingShopId);
        if (isShopOpen) Supply(ItemType.Weapon);
        Learn();
        if (!isShopOpen) return;
        foreach (var type in new[] { ItemType.Armor, ItemType.QuickActionItem, ItemType.Passive }) Supply(type);
        Treat();
    }

    private void EnlargeStash()
    {
        foreach (var grid in _account.Stash.Inventories)
        {
            var cells = _account.Skills.GetStashCells(grid.Type);
            if (cells > 0) _account.Stash.ResizeInventory(grid.Type, grid.BasicCountSlots() + cells);
        }
    }

    /// <summary>Scraps the items that found no room in the stash. Each grid of the stash keeps its eight most valuable items, and the grid of the outfits keeps
    /// all.</summary>
    private void MakeRoom()
    {
        foreach (var item in _account.Stash.Overflow.InventoryItems.ToArray()) Scrap(_account.Stash.Overflow, item);
        foreach (var grid in _account.Stash.Inventories.Where(grid => grid.Type != ClientInventory.TypeInventory.Outfit))
            while (grid.InventoryItems.Count > 8) Scrap(grid, grid.InventoryItems.MinBy(ValueOf));
    }

    private void Scrap(ClientInventory grid, InventoryItem item)
    {
        grid.RemoveItem(item);
        _account.Wallet.Scraps.Add(_account.Rules.Catalogue.GetScrapPrice(item).Amount);
    }

    private void TakeGifts()
    {
        _source = "pass";
        foreach (var mission in _account.Missions.GetBattlePassMission()) mission.CollectMission();
        foreach (var reward in _account.Passes.Current.ListStep.SelectMany(step => step.Rewards)) _account.Passes.Collect(reward);
        _source = "free";
        var dailyDeals = _account.Shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot;
        if (dailyDeals is [{ State: ItemSlotShop.StateSlot.Available } gift, ..]) Buy(gift);
        foreach (var product in _account.Products.All) _account.Products.TryPurchase(product);
        _source = null;
    }

    /// <summary>Learns the next step of each skill that the player can pay for, the cheapest first.</summary>
    private void Learn()
    {
        var upgrades = _account.Skills.All.SelectMany(tree => tree.All)
            .OrderBy(upgrade => upgrade.UpgradeLink.GetNextStep()?.Price.Sum(cost => cost.Amount) ?? 0);
        foreach (var upgrade in upgrades.ToArray())
        {
            if (!upgrade.CanUpgrade(out _)) continue;
            var gold = _account.Wallet.Gold.Amount;
            var price = upgrade.UpgradeLink.GetNextStep()!.Price.Sum(cost => cost.Amount);
            if (price > 0 && price > ToSpend) continue;
            upgrade.StartNextStepUpgrade();
            if (_account.Wallet.Gold.Amount != gold - price || !(upgrade.IsInProcess() || price == 0)) _unpaid++;
            _couldBuy = true;
            _account.Missions.Tell(new SkillUpgraded(upgrade.IdUpgrade));
            _account.Missions.Tell(new MoneySpent(ResourceType.Gold, price));
            _bought.Add(upgrade.UpgradeLink.Name);
        }
    }

    /// <summary>Buys the cheapest item of this type if the player has none in his stash, so that he has something to put on after a death. A weapon may cost
    /// all that he can spend, and other items an eighth of that.</summary>
    private void Supply(ItemType type)
    {
        var owned = _account.Stash.GetInventory(type)!.InventoryItems.Count;
        foreach (var offer in Offers(type).OrderBy(offer => ValueOf(offer.Item)))
        {
            _couldBuy |= owned == 0 && ValueOf(offer.Item) <= ToSpend;
            if (owned > 0 || ValueOf(offer.Item) > ToSpend / (type == ItemType.Weapon ? 1 : 8)) return;
            Buy(offer);
            owned++;
        }
    }

    /// <summary>Buys items at least as good as the player's best of their type, if they cost at most a quarter of what he can spend.</summary>
    private void Treat()
    {
        foreach (var offer in Offers(ItemType.Weapon).Concat(Offers(ItemType.Armor)).Concat(Offers(ItemType.Passive)).ToArray())
        {
            var type = _account.Rules.ConfigOf(offer.Item)!.ItemType;
            var best = _account.Stash.GetInventory(type)!.InventoryItems.Select(ValueOf).DefaultIfEmpty().Max();
            if (ValueOf(offer.Item) < best || ValueOf(offer.Item) > ToSpend) continue;
            _couldBuy = true;
            if (4 * ValueOf(offer.Item) <= ToSpend) Buy(offer);
        }
    }

    private IEnumerable<ItemSlotShop> Offers(ItemType type) => _account.Shop.Inventories.SelectMany(shelf => shelf.ItemSlot)
        .Where(offer => offer.State == ItemSlotShop.StateSlot.Available && _account.Rules.ConfigOf(offer.Item)?.ItemType == type);

    private int ValueOf(InventoryItem item) => _account.Rules.Balancing.GetPriceShop(_account.Rules.ConfigOf(item));

    private void Buy(ItemSlotShop offer)
    {
        var config = _account.Rules.ConfigOf(offer.Item)!;
        var gold = _account.Wallet.Gold.Amount;
        var things = _account.Stash.Items.Count;

        // The price is 0 for the day's gift, even if the shop also sells the same item.
        var price = _account.Shop.GetPriceShop(offer.Item);
        if (!_account.Shop.TryBuyItem(offer.Item, price)) return;
        var isMoney = config is CoinConfig;
        if (_account.Wallet.Gold.Amount != gold - price.Amount + (isMoney ? offer.Item.StackSize : 0)) _unpaid++;
        if (_account.Stash.Items.Count != things + (isMoney ? 0 : 1)) _lost++;
        if (isMoney) return;
        _couldBuy |= price.Amount > 0;
        _account.Missions.Tell(new ItemBought(config.ItemType));
        _account.Missions.Tell(new MoneySpent(ResourceType.Gold, price.Amount));
        _bought.Add(config.ItemId);
    }
}
