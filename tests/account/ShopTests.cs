/*
 * Follows the shop from its empty start through filling, selling, refilling and saving. Opening
 * the shop's building puts the first offers on the shelves, and from then on they are replaced
 * when four hours are up or when RefreshShop is called. Most tests therefore open the building
 * first, pick an offer by kind and price, and then look at gold, stash and the state of that
 * offer.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public class ShopTests
{
    private readonly HomePlayer _player = new(gold: 1000);

    /// <summary>
    /// Reads the shop anew at each use, so it also shows the offers after a refill, a load or a
    /// restart.
    /// </summary>
    private IEnumerable<ItemSlotShop> Offers => _player.Shop.Inventories.SelectMany(shelf => shelf.ItemSlot);

    /// <summary>
    /// Copied into an array, so that the ids of earlier offers can still be compared after the
    /// shelves have changed.
    /// </summary>
    private static int[] Ids(Shop shop) => [.. shop.Inventories.SelectMany(shelf => shelf.ItemSlot).Select(slot => slot.Item.InstanceId)];

    /// <summary>
    /// The price tells offers of one kind apart: a free bandage among the daily deals costs 0 and
    /// is passed over when 40 is asked for. Throws if no offer fits.
    /// </summary>
    private ItemSlotShop OfferOf(ItemType type, int gold) =>
        Offers.First(slot => _player.Rules.ConfigOf(slot.Item)!.ItemType == type && _player.Shop.GetPriceShop(slot.Item).Amount == gold);

    [Fact]
    public void It_fills_once_when_it_opens_and_again_whenever_its_time_is_up()
    {
        var shop = _player.Shop;
        Assert.Empty(Offers);

        _player.Open(Buildings.BuildingShopId);
        Assert.Equal([4, 4, 6, 4, 4], shop.Inventories.Select(shelf => shelf.ItemSlot.Count));
        var first = Ids(shop);

        _player.Open(Buildings.BuildingShopId);
        // The time is 14,400 seconds. One second before that the offers are still the first ones,
        // and opening the building again has not replaced them; two seconds later all ids are new.
        _player.Wait(14399);
        Assert.Equal(first, Ids(shop));

        _player.Wait(2);
        Assert.Empty(first.Intersect(Ids(shop)));
    }

    [Fact]
    public void Nothing_lies_on_a_shelf_twice_as_long_as_there_is_something_else()
    {
        var table = _player.Rules.Only<ShopTable>();
        // The choice differs from call to call, so one filling would prove little.
        for (var i = 0; i < 200; i++)
        {
            foreach (var shelf in table.Categories)
            {
                var things = table.GetItems(shelf.Category, _player.Rules).Select(item => _player.Rules.ConfigOf(item)!.ItemId).ToArray();
                // Distinct keeps the order and drops repeats, so the two lists are equal only if
                // no item comes twice.
                Assert.Equal(things.Distinct(), things);
            }
        }

        // There are only five kinds of armor, so some of the seven offers are the same.
        Assert.Equal(7, table.GetItems(7, ShopCategory.Armor, [ItemType.Armor], _player.Rules).Length);
    }

    [Fact]
    public void What_is_bought_is_paid_once_and_lies_in_the_stash()
    {
        _player.Open(Buildings.BuildingShopId);
        var shop = _player.Shop;
        var sold = new List<(int, bool)>();
        shop.OnItemBuy += (item, equipped) => sold.Add((item.InstanceId, equipped));
        var offer = OfferOf(ItemType.QuickActionItem, 40);
        var price = shop.GetPriceShop(offer.Item);
        // Exactly the price of one, so the sale must bring the gold to 0.
        _player.Gold.Set(40);

        Assert.True(shop.TryBuyItem(offer.Item, price));
        Assert.False(shop.TryBuyItem(offer.Item, price));

        Assert.Equal((0, ItemSlotShop.StateSlot.SoldOut, 1), (_player.Gold.Amount, offer.State, _player.Belongings.Stash.Items.Count));
        // One entry means that the refused second try raised no event; false says that the item
        // was not put on.
        Assert.Equal([(offer.Item.InstanceId, false)], sold);
    }

    /// <summary>
    /// The last case lacks both gold and room and expects NoSpace, so a full stash is reported
    /// ahead of missing money.
    /// </summary>
    [Theory]
    [InlineData(39, false, Shop.ReasonCantBuy.NoMoney)]
    [InlineData(1000, true, Shop.ReasonCantBuy.NoSpace)]
    [InlineData(0, true, Shop.ReasonCantBuy.NoSpace)]
    public void A_refused_sale_changes_nothing(int gold, bool isFull, Shop.ReasonCantBuy reason)
    {
        _player.Open(Buildings.BuildingShopId);
        var stash = _player.Belongings.Stash;
        // These 32 bandages leave no room for another item of their kind. They are added before
        // the stash is counted, so that the count can show whether the refused sale added
        // anything.
        if (isFull) stash.AddInventoryItems(Enumerable.Range(0, 32).Select(_ => GameData.Item("bandage")));
        _player.Gold.Set(gold);
        var offer = OfferOf(ItemType.QuickActionItem, 40);
        var had = stash.Items.Count;

        Assert.Equal(reason, _player.Shop.CanBuy(offer.Item, _player.Shop.GetPriceShop(offer.Item)));
        Assert.False(_player.Shop.TryBuyItem(offer.Item, _player.Shop.GetPriceShop(offer.Item)));

        Assert.Equal((gold, had, ItemSlotShop.StateSlot.Available), (_player.Gold.Amount, stash.Items.Count, offer.State));
    }

    /// <summary>The shop gets new offers forty times, so that each free item comes at least once.</summary>
    [Fact]
    public void The_first_daily_deal_is_free_and_the_others_cost_what_they_do_elsewhere()
    {
        _player.Open(Buildings.BuildingShopId);
        var shop = _player.Shop;
        var gifts = new HashSet<(string, int)>();
        for (var i = 0; i < 40; i++)
        {
            shop.RefreshShop();
            var deals = shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot;
            // The amount belongs to the gift: coins come as a stack of 50, the other two singly.
            gifts.Add((_player.Rules.ConfigOf(deals[0].Item)!.ItemId, deals[0].Item.StackSize));
            Assert.Equal(0, shop.GetPriceShop(deals[0].Item).Amount);
            Assert.Equal([ItemType.Weapon, ItemType.Armor, ItemType.QuickActionItem], deals.Skip(1).Select(slot => _player.Rules.ConfigOf(slot.Item)!.ItemType));
            Assert.DoesNotContain(Offers.Except([deals[0]]), slot => shop.GetPriceShop(slot.Item).Amount == 0);
        }

        Assert.Equal([("bandage", 1), ("coin", 50), ("grenade", 1)], gifts.Order());

        // With no gold at all, only a free offer can be bought. The loop below refreshes until the
        // gift is the coins, the only one whose stack isn't 1, and buying them raises the gold to
        // 50 instead of filling the stash.
        _player.Gold.Set(0);
        while (shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot[0].Item.StackSize == 1) shop.RefreshShop();
        var gift = shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot[0].Item;
        Assert.True(shop.TryBuyItem(gift, shop.GetPriceShop(gift)));
        Assert.Equal(50, _player.Gold.Amount);
    }

    /// <summary>
    /// Halves go to the even multiple: 75 is 1.5 fifties and becomes 2, 125 is 2.5 and also becomes
    /// 2, and 25 is 0.5 and becomes 0.
    /// </summary>
    [Theory]
    [InlineData(74, 50)]
    [InlineData(75, 100)]
    [InlineData(125, 100)]
    [InlineData(25, 0)]
    public void Coins_are_given_in_whole_fifties(int drawn, int given) => Assert.Equal(given, ShopTable.RoundRangeForCoins(drawn));

    [Fact]
    public void Whoever_closes_the_game_finds_the_same_offers_and_what_he_has_bought()
    {
        _player.Open(Buildings.BuildingShopId);
        var offer = OfferOf(ItemType.QuickActionItem, 40);
        _player.Shop.TryBuyItem(offer.Item, _player.Shop.GetPriceShop(offer.Item));
        var saved = _player.Shop.ToSave().ToJsonString();

        // A minute is far less than the four hours, so the offers must come back unchanged, with
        // the one that was bought still sold out.
        _player.Restart(secondsAway: 60);
        Assert.Equal(saved, _player.Shop.ToSave().ToJsonString());
        Assert.Single(Offers, slot => slot.State == ItemSlotShop.StateSlot.SoldOut);

        // With the minute from before, more than 14,400 seconds have now gone by, so new offers
        // replace the old ones and none is sold out.
        _player.Restart(secondsAway: 14400);
        _player.Wait(1);
        Assert.All(Offers, slot => Assert.Equal(ItemSlotShop.StateSlot.Available, slot.State));
    }

    [Fact]
    public void Whoever_has_lost_all_offers_with_a_part_of_his_save_gets_new_ones_at_once()
    {
        _player.Open(Buildings.BuildingShopId);
        // The four hours are still running here, so the new offers must come from the restart and
        // not from the end of that time.
        _player.Shop.FromSave(null);
        _player.Restart();
        Assert.NotEmpty(Offers);
    }

    [Fact]
    public void An_offer_of_another_version_is_sold_out_and_an_unknown_shelf_is_refused()
    {
        // The save calls the offer available, but no item has the id "wings". The slot is kept and
        // marked as sold out, so the rest of the save can still be read.
        _player.Shop.FromSave(JsonNode.Parse(
            """[{"Categorie":"Gear","ItemSlot":[{"Slot":0,"State":"Available","Item":{"id":"wings","stackSize":1},"isDiscount":false}]}]"""));

        Assert.Equal(ItemSlotShop.StateSlot.SoldOut, Assert.Single(Offers).State);
        // An unknown shelf fails even when it holds no offers.
        Assert.Throws<FormatException>(() => _player.Shop.FromSave(JsonNode.Parse("""[{"Categorie":"Outfit","ItemSlot":[]}]""")));
    }
}
