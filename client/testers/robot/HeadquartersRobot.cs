namespace Draskel.Client;

/// <summary>Plays an experienced player at home between two raids, with the mouse: takes rewards, buys back what was lost, shops, learns skills, equips the best, and
/// chooses the next raid.</summary>
public sealed class HeadquartersRobot(WindowInput input, OwnershipAudit ledger)
{
    private const float Opens = .6f, SecondsOfAd = 6;
    private const int SparedRaids = 3, MostTurns = 40, MostBuys = 3;

    /// <summary>What no player should set out without.</summary>
    private static readonly ItemType[] Necessities = [ItemType.Weapon, ItemType.Armor, ItemType.QuickActionItem];

    private readonly RobotHand _hand = new(input);

    private static UIManager Ui => UIManager.Instance!;
    private static PlayerDataManager Player => PlayerDataManager.Instance!;
    private static int Gold => ResourceManager.Instance!.Gold.Amount;

    /// <summary>How much gold may be spent on things that the player doesn't need. The price of the next raids is kept.</summary>
    private static int ToSpend => Gold - SparedRaids * NextRaid.Cost;

    /// <summary>The last raid that isn't locked.</summary>
    private static PlayData NextRaid =>
        GameManager.Instance!.PlayDataInfo.AvailablePlayData.Last(static raid => !GameManager.Instance.IsWorldLock(raid.RaidId));

    /// <summary>Does all that the player does at home between two raids. The results are the seconds to wait between two steps.</summary>
    public IEnumerable<float> Evening() =>
        new Func<IEnumerable<float>>[] { TakeRewards, BuyBack, Shop, Learn, Dress, ChooseRaid }.SelectMany(static part => part());

    private IEnumerable<float> TakeRewards()
    {
        var missions = Scenes.FindAll<MissionDisplayer>();
        foreach (var row in missions.Where(static row => row.MissionLink is { State: Mission.MissionState.Completed }))
            foreach (var wait in _hand.Click(row.Node)) yield return wait;
        if (Scenes.Find<BattlePassButton>()?.NotifDot.NotificationCount is null or 0) yield break;
        foreach (var wait in Open<BattlePassScreen>(ScreenType.BattlePassScreen)) yield return wait;
        if (Ui.GetScreen<BattlePassScreen>() is not { IsOpen: true } pass) yield break;
        if (BattlePassMissionUI.CountCompleted() > 0)
        {
            foreach (var wait in _hand.Click(RobotHand.Button(pass, "Missions"))) yield return wait;
            foreach (var wait in CollectAll(pass)) yield return wait;
            foreach (var wait in _hand.Click(RobotHand.Button(pass, "Rewards"))) yield return wait;
        }
        foreach (var wait in CollectAll(pass)) yield return wait;
        foreach (var wait in Leave(pass)) yield return wait;
    }

    private IEnumerable<float> CollectAll(UIScreen screen)
    {
        for (var i = 0; i < MostTurns && RobotHand.Button(screen, "Collect") is { } next; i++)
            foreach (var wait in _hand.Click(next)) yield return wait;
    }

    /// <summary>Learns the cheapest skill on each tab. Opening the screen also finishes skills whose time is over.</summary>
    private IEnumerable<float> Learn()
    {
        foreach (var wait in Open<SkillTreeScreen>(ScreenType.SkillTreeScreen)) yield return wait;
        if (Ui.GetScreen<SkillTreeScreen>() is not { IsOpen: true } skills) yield break;
        foreach (var tab in skills.Node.AllInChildren<TabControllerButton>().ToArray())
        {
            foreach (var wait in _hand.Click(tab.Node)) yield return wait;
            var card = skills.Shown?.Cards
                .Where(static card => card.CurrentUpgrade.CanUpgrade(out _) && PriceOf(card) <= Math.Max(0, ToSpend))
                .MinBy(PriceOf);
            if (card == null) continue;
            foreach (var wait in _hand.Click(card.Node)) yield return wait;
            if (skills.Details.CurrentUpgrade != card.CurrentUpgrade) continue;
            foreach (var wait in _hand.Click(skills.Details.UpgradeButton.Node)) yield return wait;
            foreach (var wait in _hand.Strike(Key.Escape)) yield return wait;
        }
        foreach (var wait in Leave(skills)) yield return wait;
    }

    private static int PriceOf(SkillTreeUpgradeUI card) =>
        card.CurrentUpgrade.UpgradeLink.GetNextStep()?.Price.Sum(static cost => cost.Amount) ?? 0;

    /// <summary>Buys lost equipment back, for an advertisement, or for gems if there are enough.</summary>
    private IEnumerable<float> BuyBack()
    {
        var lost = LoadoutRetrievalManager.Instance!.Loadouts;
        if (Scenes.Find<LostLoadoutCard>()?.Node.Children[0] is not { ActiveInTree: true } reminder) yield break;
        foreach (var wait in _hand.Click(reminder)) yield return wait;
        yield return Opens;
        if (Ui.GetScreen<LoadoutRetrievalScreen>() is not { IsOpen: true } screen) yield break;
        foreach (var (loadout, card) in lost.All.ToArray().Zip(screen.Node.AllInChildren<LoadoutRetrievalUIElement>().ToArray()))
        {
            var (type, gems) = lost.GetOffer(loadout);
            if (loadout.IsRetrieved || loadout.GetItems().Length == 0 || gems > ResourceManager.Instance!.HardCurrency.Amount) continue;
            loadout.OnRetrieve += TakeBack;
            var price = card.Node.AllInChildren<JuicyButton>().First(static button => button.Caption is not ("Loadout" or "Backpack"));
            foreach (var wait in _hand.Click(price.Node)) yield return wait;
            if (type == LoadoutRetrieval.TypeCollect.Reward) yield return SecondsOfAd;
            loadout.OnRetrieve -= TakeBack;

            void TakeBack()
            {
                ledger.Note("bought back", ResourceType.HardCurrency, -gems);
                foreach (var item in loadout.GetItems()) ledger.Note("bought back", item);
            }
        }
        foreach (var wait in Leave(screen)) yield return wait;
    }

    /// <summary>Takes what is free, then buys necessities that are missing, and something better if it is cheap for the player.</summary>
    private IEnumerable<float> Shop()
    {
        foreach (var wait in Open<ShopUI>(ScreenType.ShopScreen)) yield return wait;
        if (Ui.GetScreen<ShopUI>() is not { IsOpen: true } shop) yield break;
        for (var i = 0; i < MostBuys && Wanted(shop) is { } offer; i++)
            foreach (var wait in _hand.Click(offer.BuyButton.Node)) yield return wait;
        var products = shop.Node.AllInChildren<ProductView>();
        foreach (var ad in products.Where(static view => view.Product.PriceType == Product.PriceKind.Rewarded).ToArray())
        {
            if (ShopManager.Instance!.Products.TimeBeforeEnable(ad.Product) > TimeSpan.Zero) continue;
            foreach (var wait in _hand.Click(ad.Node.InChildren<JuicyButton>()!.Node)) yield return wait;
            yield return SecondsOfAd;
        }
        foreach (var wait in Leave(shop)) yield return wait;
    }

    private static SlotItemShopUI? Wanted(ShopUI shop)
    {
        var offers = shop.Node.AllInChildren<SlotItemShopUI>()
            .Where(static offer => offer.Slot is { State: ItemSlotShop.StateSlot.Available } slot && Player.Stash.CanAddItem(slot.Item))
            .ToArray();
        return Array.Find(offers, static offer => ShopManager.Instance!.Shop.GetPriceShop(offer.Slot!.Item).Amount == 0)
            ?? Necessities.Where(static type => !Has(type)).Select(CheapestOf).FirstOrDefault(static offer => offer != null)
            ?? offers.Where(IsTreat).MinBy(PriceOf);

        SlotItemShopUI? CheapestOf(ItemType type) => offers.Where(offer => TypeOf(offer) == type && PriceOf(offer) <= Gold).MinBy(PriceOf);
    }

    private static bool Has(ItemType type) => Best(type) > 0;

    private static bool IsTreat(SlotItemShopUI offer) =>
        PriceOf(offer) * 4 <= ToSpend && TypeOf(offer) is ItemType.Weapon or ItemType.Armor && PriceOf(offer) > Best(TypeOf(offer));

    /// <summary>How much the best item of this type is worth that the player wears or owns.</summary>
    private static int Best(ItemType type) => (Player.Stash.GetInventory(type)?.InventoryItems ?? [])
        .Concat(LoadoutSlot.For(type).Select(static slot => EquipmentSlots.ItemOf(Q.FP, Q.Me, slot.Slot))).Max(static item => Worth(item));

    private static ItemType TypeOf(SlotItemShopUI offer) => ItemConfigs.ConfigOf(offer.Slot!.Item)!.ItemType;
    private static int PriceOf(SlotItemShopUI offer) => Worth(offer.Slot!.Item);

    private static int Worth(in InventoryItem item) =>
        ItemConfigs.ConfigOf(item) is { } config and not CoinConfig ? GameAssets.Rules.Balancing.GetPriceShop(config) : 0;

    /// <summary>Equips the best items that the player owns. Items for which the stash has no room are scrapped first.</summary>
    private IEnumerable<float> Dress()
    {
        foreach (var wait in Open<PlayerStashScreen>(ScreenType.StashScreen)) yield return wait;
        if (Ui.GetScreen<PlayerStashScreen>() is not { IsOpen: true } stash) yield break;
        if (Player.Stash.Overflow.InventoryItems.Count > 0)
        {
            foreach (var wait in _hand.Click(RobotHand.Button(stash, "Scrap all"))) yield return wait;
            yield return Opens;
            foreach (var wait in _hand.Click(RobotHand.Button(Ui.GetScreen<DialogScreen>()!, "Scrap all"))) yield return wait;
        }
        foreach (var wait in _hand.Click(RobotHand.Button(stash, "Auto-equip"))) yield return wait;
        foreach (var slot in LoadoutSlot.All.Where(static slot => slot.CanBeLost))
        {
            if (!EquipmentSlots.IsUnlocked(SkillTreeManager.Instance!.UpgradeStats, slot.Slot)) continue;
            if (Player.Stash.GetInventory(slot.ItemType) is not { InventoryItems: [_, ..] owned }) continue;
            var best = owned.Max(static item => Worth(item));
            if (best <= Worth(EquipmentSlots.ItemOf(Q.FP, Q.Me, slot.Slot))) continue;
            var tab = stash.StashView.TabController.GetTabButton(slot.ItemType);
            foreach (var wait in _hand.Click(tab?.Node)) yield return wait;
            var tile = stash.StashView.ViewOf(slot.ItemType)!.InventoryItemViews.FirstOrDefault(tile => Worth(tile.InventoryItem) == best);
            foreach (var wait in _hand.Click(tile?.Node, taps: 2)) yield return wait;
        }
        foreach (var wait in Leave(stash)) yield return wait;
    }

    /// <summary>Chooses the newest map, or the first one while there isn't enough gold.</summary>
    private IEnumerable<float> ChooseRaid()
    {
        var game = GameManager.Instance!;
        var wanted = NextRaid;
        if (wanted.Cost > Gold) wanted = game.PlayDataInfo.AvailablePlayData[0];
        if (game.PlayData == wanted) yield break;
        foreach (var wait in _hand.Click(Scenes.Find<SelectedPlayDataDisplay>()?.Node)) yield return wait;
        yield return Opens;
        if (Ui.GetScreen<RaidSelectionScreen>() is not { IsOpen: true } maps) yield break;
        foreach (var wait in _hand.Click(maps.RaidCards.First(card => card.PlayData == wanted).Node)) yield return wait;
        foreach (var wait in Leave(maps)) yield return wait;
    }

    private IEnumerable<float> Open<T>(ScreenType type) where T : UIScreen
    {
        foreach (var wait in _hand.Click(HUDManager.Instance!.TutorialButton(HUDManager.WayTo(type))?.Node)) yield return wait;
        yield return Opens;
    }

    private IEnumerable<float> Leave(UIScreen screen)
    {
        for (var i = 0; i < 3 && screen.IsOpen; i++)
        {
            foreach (var wait in _hand.Strike(Key.Escape)) yield return wait;
            yield return Opens;
        }
    }
}
