/*
 * Buys in the shop with keys, clicks and raised button events, then compares the gold, the slots,
 * the save and the reported events. The constructor gives each test 5000 gold, draws new offers
 * and opens the shop, so a test begins on the open screen and expects 5000 less the price. The
 * offers change with each draw, so tests read a weapon's price from the shop before they buy it.
 * Tests that need the shop closed leave it with Escape first.
 */
using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>Uses the shop's screen mostly with keys, like a player without a mouse.</summary>
public sealed class ShopScreenTests : MenuTest
{
    private static ShopUI Screen => Ui.GetScreen<ShopUI>()!;
    private static Shop Shop => ShopManager.Instance!.Shop;
    private static int Gold => ResourceManager.Instance!.Gold.Amount;
    private static ItemSlotShop[] Deals => [.. Shop.GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot];

    public ShopScreenTests()
    {
        ResourceManager.Instance!.Gold.Set(5000);
        // Draws at least once, and again until the first daily deal is a stack of more than one.
        // The first test relies on this: its gift is gold, and takes the player from 5000 to 5050.
        do Shop.RefreshShop();
        while (Deals[0].Item.StackSize == 1);
        Open<ShopUI>();
    }

    [Fact]
    public void Keys_alone_take_the_gift_buy_from_another_shelf_and_lead_out_again()
    {
        Strike(Key.F);
        Assert.Equal((5050, ItemSlotShop.StateSlot.SoldOut), (Gold, Deals[0].State));

        Strike(Key.Right);
        for (var i = 0; i < 3; i++) Strike(Key.Right);
        var before = Gold;
        Strike(Key.Enter);
        Assert.True(Gold < before);

        Strike(Key.Escape);
        Assert.False(Screen.IsOpen);
        // The gift is reported as a purchase, too, so there are two purchases but only one free
        // item.
        Assert.Equal(2, Events("HQ_Shop_Item_Purchased").Length);
        Assert.Single(Events("HQ_Shop_free_item_got"));
    }

    [Fact]
    public void A_bought_offer_is_sold_out_and_saved_with_its_price()
    {
        var offer = Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots[1];
        var price = Shop.GetPriceShop(offer.Slot!.Item).Amount;
        // Both clicks come within one frame, and the check below allows for one price only.
        offer.BuyButton.Clicked.Raise();
        offer.BuyButton.Clicked.Raise();
        Frame(150);

        Assert.Equal(5000 - price, Gold);
        Assert.True(offer.Node.Get<OfferCard>()!.IsSold);
        var saved = SaveManager.SaveObject.Save;
        Assert.Equal(Gold, (int)saved["gold"]!["amount"]!);
        Assert.Contains("SoldOut", saved["Shop"]!.ToJsonString());
    }

    /// <summary>Two quick presses buy an offer of the other shelves, so players press twice here, too. Gems are rare.</summary>
    [Fact]
    public void A_double_click_exchanges_gems_once()
    {
        ResourceManager.Instance!.HardCurrency.Set(100);
        var button = Screen.Node.AllInChildren<ProductView>().Single(static view => view.Product.Name == "gold_for_gems").Node.InChildren<JuicyButton>()!;
        for (var bought = 1; bought <= 2; bought++)
        {
            // The second click, 10 frames after the first, must be ignored, while one that comes
            // 40 frames later counts again. So each round costs 10 gems, not 20: 100, 90, 80.
            button.Clicked.Raise();
            Frame(10);
            button.Clicked.Raise();
            Frame(40);
            Assert.Equal(100 - bought * 10, ResourceManager.Instance.HardCurrency.Amount);
        }
    }

    [Fact]
    public void Whoever_has_too_little_is_told_how_much_is_missing()
    {
        var offer = Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots[0];
        // 20 gold short of the price: the slot must stay available, and the refusal must be
        // reported.
        ResourceManager.Instance!.Gold.Set(Shop.GetPriceShop(offer.Slot!.Item).Amount - 20);
        offer.BuyButton.Clicked.Raise();
        Frame(2);

        Assert.Equal(ItemSlotShop.StateSlot.Available, offer.Slot.State);
        Assert.Single(Events("HQ_Shop_item_not_enough_gold"));
    }

    [Fact]
    public void A_tap_tells_what_an_offer_can_do_and_a_second_one_buys_it()
    {
        var offer = Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots[0];
        var (place, price) = (UiCamera.ToScreen(offer.Node.Position), Shop.GetPriceShop(offer.Slot!.Item).Amount);
        Click(place);
        Assert.Equal(offer.Face, Scenes.Find<ItemDetailView>()!.Subject);
        Assert.Equal(5000, Gold);

        // The button is down in rounds 0 and 2 and up in 1 and 3, which makes two more taps on the
        // same place. The price may be taken only once, and no details may be left open over the
        // sold offer.
        for (var i = 0; i < 4; i++)
        {
            Input.LeftButton = i % 2 == 0;
            Frame(4);
        }
        Assert.Equal((5000 - price, ItemSlotShop.StateSlot.SoldOut), (Gold, offer.Slot.State));
        Assert.Null(Scenes.Find<ItemDetailView>());
    }

    /// <summary>An offer appears under a mouse that doesn't move. Its details must stay closed: they would cover the next offer before the player has seen
    /// it.</summary>
    [Fact]
    public void An_offer_that_comes_under_a_mouse_at_rest_tells_nothing_until_it_is_pointed_at()
    {
        Strike(Key.Escape);
        var place = UiCamera.ToScreen(Screen.GetCategoryUI(ShopCategory.DailyDeal)!.Slots[1].Node.Position);
        // The shop is closed, so this click reaches no offer. It only leaves the mouse where the
        // second daily deal will appear.
        Click(place);
        Open<ShopUI>();
        Frame(120);
        Assert.Null(Scenes.Find<ItemDetailView>());

        // A move of a few pixels within the same offer is enough to count as pointing, and opens
        // the details as a mere peek.
        Input.Mouse = place + new Vector2(5, 0);
        Frame(60);
        Assert.True(Scenes.Find<ItemDetailView>()!.IsPeek);
    }

    [Fact]
    public void New_offers_come_before_the_players_eyes_and_nobody_buys_what_he_hasnt_seen()
    {
        var offer = Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots[0];
        var before = offer.Slot;
        Click(UiCamera.ToScreen(offer.Node.Position));
        // The timer's end replaces the offers, and the click follows before a frame has been
        // drawn. It must buy neither the old offer nor the new one, and the details of the old one
        // must close.
        Shop.Timer!.EndTimer();
        offer.BuyButton.Clicked.Raise();
        Frame();
        Assert.NotEqual(before, offer.Slot);
        Assert.Equal((5000, null), (Gold, Scenes.Find<ItemDetailView>()));

        // By now the new offer has been in view long enough, so the same click buys it.
        Frame(64);
        offer.BuyButton.Clicked.Raise();
        Assert.NotEqual(5000, Gold);
    }

    /// <summary>The saved shop offers an item that this version doesn't know, and for which it has no picture. The attempt to draw it would end the game at
    /// each start.</summary>
    [Fact]
    public void An_offer_of_another_version_leaves_its_place_empty()
    {
        // The first saved shelf is the one with the weapons, and its second offer gets the unknown
        // item. Bind is needed because the screen is already open with the old offers.
        var saved = Shop.ToSave();
        saved[0]!["ItemSlot"]![1]!["Item"]!["id"] = "wings";
        Shop.FromSave(saved);
        Screen.Bind();
        Assert.Equal([true, false, true, true], Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots.Select(static offer => offer.Node.Active));
    }

    [Fact]
    public void Escape_closes_an_offer_first_and_then_the_shop()
    {
        Click(UiCamera.ToScreen(Screen.GetCategoryUI(ShopCategory.Weapon)!.Slots[0].Node.Position));
        Strike(Key.Escape);
        Assert.True(Screen.IsOpen);
        // The mouse still rests on the offer, so a peek may be open. Only details that were opened
        // by a click would be wrong here.
        Assert.DoesNotContain(Scenes.FindAll<ItemDetailView>(), static card => !card.IsPeek);
        Strike(Key.Escape);
        Assert.False(Screen.IsOpen);
    }

    [Fact]
    public void It_is_told_who_goes_shopping_from_his_stash()
    {
        Strike(Key.Escape);
        // The constructor's visit has already been reported as "HQ", so this one must come second,
        // with a context of its own.
        Open<PlayerStashScreen>().DisplayShop();
        Frame(20);
        Assert.Equal(["HQ", "prep"], Events("HQ_Shop_Opened").Select(static line => (string?)line["properties"]!["context"]));
    }

    [Fact]
    public void Scrolling_leaves_no_garbage() => ScrollWithoutGarbage(Screen);
}
