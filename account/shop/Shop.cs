namespace Draskel.Accounts;

/// <summary>The shop of the headquarters. Its offers change all at once, also while the player looks at them.</summary>
public sealed partial class Shop(RuleContext rules, Wallet wallet, Belongings belongings, Timers timers)
{
    public const string TimerShopId = "ShopRefresh_TimerID";

    public enum ReasonCantBuy { None = 0, NoOffer = 1, NoSpace = 2, NoMoney = 3 }

    private readonly ShopTable _shopTable = rules.Only<ShopTable>();
    private Buildings? _buildings;

    /// <summary>All shelves, in the order in which they are filled, saved and searched.</summary>
    public static IReadOnlyList<ShopCategory> Shelves { get; } =
        [ShopCategory.Weapon, ShopCategory.Armor, ShopCategory.Items, ShopCategory.Gear, ShopCategory.DailyDeal];

    /// <summary>The player has bought an item. True: he wears it now.</summary>
    public event Action<InventoryItem, bool>? OnItemBuy;
    public event Action? OnRefresh;

    public IReadOnlyList<ShopInventory> Inventories { get; } = [.. Shelves.Select(category => new ShopInventory(category))];

    /// <summary>Runs until the next offers. Null before <c>Start</c>.</summary>
    public InternetTimer? Timer { get; private set; }

    /// <summary>Whether the lesson about the shop is still to come.</summary>
    public bool PlayTutorialShop { get; set; } = true;

    /// <summary>Null for kinds that have no shelf.</summary>
    public ShopInventory? GetShopInventory(ShopCategory category) => Inventories.FirstOrDefault(shelf => shelf.Category == category);

    public Price GetPriceShop(in InventoryItem item) =>
        new(wallet.Gold.ResourceData, IsGift(FindOffer(item)) ? 0 : rules.Balancing.GetPriceShop(rules.ConfigOf(item)));

    /// <summary>Call it after the save, the timers and the buildings were loaded. From then on, the shop gets new offers whenever their time is up. The first
    /// offers come when the shop opens, or at the latest when the game starts again.</summary>
    public void Start(Buildings buildings)
    {
        _buildings?.OnSetId -= WaitForOpening;
        _buildings = buildings;
        Timer = timers.Find(TimerShopId);
        if (Timer == null)
        {
            Timer = timers.Create(TimeSpan.FromSeconds(_shopTable.RefreshTime), TimerShopId);
            if (buildings.IsOpen(Buildings.BuildingShopId)) RefreshShop();
            else buildings.OnSetId += WaitForOpening;
        }
        else if (Timer.State != InternetTimer.StateTimer.OnGoing || Inventories.All(static shelf => shelf.ItemSlot.Count == 0))
        {
            // The offers' time is up, or there are none, perhaps because they couldn't be read: the shop gets new ones now. Otherwise, the player could find
            // empty shelves for hours.
            RefreshShop();
        }

        Timer.OnTimerEnd -= RefreshShop;
        Timer.OnTimerEnd += RefreshShop;
    }

    public void RefreshShop()
    {
        foreach (var shelf in Inventories) RefreshShopCategory(shelf.Category);
        Timer?.SetDuration(TimeSpan.FromSeconds(_shopTable.RefreshTime));
        Timer?.StartTimer();
        OnRefresh?.Invoke();
    }

    public void RefreshShopCategory(ShopCategory category)
    {
        if (GetShopInventory(category) is not { ItemSlot: var slots }) return;
        slots.Clear();
        foreach (var item in _shopTable.GetItems(category, rules))
            slots.Add(new() { Slot = slots.Count, Item = item with { InstanceId = ItemIdGenerator.Next() } });
    }

    public ReasonCantBuy CanBuy(InventoryItem item, Price price) =>
        FindOffer(item) is not { State: ItemSlotShop.StateSlot.Available } ? ReasonCantBuy.NoOffer
        : !belongings.Stash.CanAddItem(item) && !CanEquip(item) ? ReasonCantBuy.NoSpace
        : !wallet.CanBuy(price) ? ReasonCantBuy.NoMoney
        : ReasonCantBuy.None;

    /// <summary>Takes the price and gives the player the item, or does neither.</summary>
    public bool TryBuyItem(InventoryItem item, Price price)
    {
        if (CanBuy(item, price) != ReasonCantBuy.None || !wallet.Buy(price)) return false;
        FindOffer(item)!.State = ItemSlotShop.StateSlot.SoldOut;
        var equipped = CanEquip(item) && belongings.TryEquip(item);
        if (!equipped) belongings.Stash.Keep([item]);
        OnItemBuy?.Invoke(item, equipped);
        return true;
    }

    public ItemSlotShop? FindOffer(InventoryItem item) =>
        Inventories.SelectMany(shelf => shelf.ItemSlot).FirstOrDefault(slot => slot.Item.InstanceId == item.InstanceId);

    /// <summary>Whether the offer is the free one among the daily deals, whatever the same item costs on another shelf.</summary>
    private bool IsGift(ItemSlotShop? offer) => offer != null && GetShopInventory(ShopCategory.DailyDeal)!.ItemSlot.Contains(offer)
        && _shopTable.DailyDeals.ElementAtOrDefault(offer.Slot) == ShopCategory.FreeItem;

    /// <summary>False for items without a slot, such as those that are only worth money.</summary>
    private bool CanEquip(in InventoryItem item) =>
        rules.ConfigOf(item) is { } config && LoadoutSlot.For(config.ItemType).Any() && belongings.CanEquipItem(item, out _);

    private void WaitForOpening(Buildings.BuildingSaveData building)
    {
        if (building is not { Id: Buildings.BuildingShopId, State: Building.BuildingState.Open }) return;
        _buildings!.OnSetId -= WaitForOpening;
        RefreshShop();
    }
}
