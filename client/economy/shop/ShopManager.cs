namespace Draskel.Client;

/// <summary>Saves the shop, and notifies screens of what was sold.</summary>
public sealed class ShopManager : Manager<ShopManager>
{
    private bool _hasBegun;

    /// <summary>The item that was bought, and whether the player wears it now.</summary>
    public static Notice<InventoryItem, bool> OnItemBuy { get; } = new();
    public static Notice OnRefresh { get; } = new();

    /// <summary>The player has bought a product with a currency. Not raised for one that he got for an advertisement.</summary>
    public static Notice<Product> OnPurchased { get; } = new();

    /// <summary>Null before the first frame.</summary>
    public Shop Shop { get; private set; } = null!;
    public Products Products { get; private set; } = null!;

    /// <summary>Buys the item: it is paid and delivered in one save, or neither.</summary>
    public bool TryBuyItem(InventoryItem item, out Shop.ReasonCantBuy reason)
    {
        var price = Shop.GetPriceShop(item);
        reason = Shop.CanBuy(item, price);
        if (Shop.TryBuyItem(item, price))
        {
            SaveManager.Instance?.TrySave();
            return true;
        }

        if (Shop.FindOffer(item) == null) Log.Error("Item not found in any shop inventory");
        if (reason != Shop.ReasonCantBuy.NoMoney) return false;
        ResourceManager.Instance!.Refuse(price);
        Tracking.TrackEvent("HQ_Shop_item_not_enough_gold", new() { ["item_name"] = NameOf(item), ["item_price"] = price.Amount });
        return false;
    }

    public bool TryPurchase(Product product)
    {
        if (!Products.TryPurchase(product))
        {
            if (product.PriceType == Product.PriceKind.Resource) Refuse(Products.PriceOf(product));
            return false;
        }
        SaveManager.Instance?.TrySave();
        return true;
    }

    private static void Refuse(Price price)
    {
        if (price.ResourceData?.ResourceType == ResourceType.HardCurrency) ResourceManager.Instance!.RefuseGems(price.Amount);
        else ResourceManager.Instance!.Refuse(price);
    }

    /// <summary>Creates the shop. Not in <c>OnCreated</c>, because it needs other managers, which exist only now.</summary>
    protected override void OnStarted()
    {
        var rules = GameAssets.Rules;
        var wallet = ResourceManager.Instance!.Wallet;
        var timers = TimerManager.Instance!.Timers;
        Shop = new(rules, wallet, PlayerDataManager.Instance!.Belongings, timers);
        Products = new(rules, wallet, timers, static seen => Monetization.TryShowRewardedAd("rewarded_product", () =>
        {
            seen();
            SaveManager.Instance?.TrySave();
        }, null));
        Shop.OnItemBuy += Sold;
        Shop.OnRefresh += () =>
        {
            Prepare();
            OnRefresh.Raise();
        };
        Products.OnPurchased += product =>
        {
            Tracking.TrackEvent("Product_Purchased", new() { ["product_id"] = product.Name });
            OnPurchased.Raise(product);
        };
        SaveManager.Keep(this, "Shop", Shop.ToSave, saved =>
        {
            Shop.FromSave(saved);
            _hasBegun = false;
        });
        SaveManager.Keep(this, "Products", Products.ToSave, Products.FromSave);
        SaveManager.Keep(this, "ShopTutorial", () => Shop.PlayTutorialShop ? 1 : 0, saved =>
            Shop.PlayTutorialShop = saved == null ? Prefs.Get("ShopTutorial", 0) == 0 : (int)saved == 1);
    }

    protected override void OnFrame()
    {
        if (_hasBegun || TimerManager.Instance is not { IsInit: true } || BuildingsManager.Instance is not { IsInit: true } headquarters) return;
        _hasBegun = true;
        Shop.Start(headquarters.Buildings);
        Prepare();
    }

    private static void Prepare() => UIManager.Instance?.GetScreen<ShopUI>()?.Bind();

    private static string NameOf(in InventoryItem item) => ItemManager.GetItem(item.Config.Id)?.Name ?? "";

    private void Sold(InventoryItem item, bool equipped)
    {
        var config = GameAssets.Rules.ConfigOf(item)!;
        var price = Shop.GetPriceShop(item).Amount;
        OnItemBuy.Raise(item, equipped);
        var shelf = Shop.Inventories.First(each => each.ItemSlot.Exists(slot => slot.Item.InstanceId == item.InstanceId));
        Tracking.TrackEvent("HQ_Shop_Item_Purchased", new()
        {
            ["item_name"] = NameOf(item), ["item_price"] = price, ["item_rarity"] = $"{config.Rarity}",
            ["item_category"] = $"{shelf.Category}",
        });
        if (price == 0) Tracking.TrackEvent("HQ_Shop_free_item_got", new() { ["Gold_amount"] = config.MaxStackSize });
    }
}
