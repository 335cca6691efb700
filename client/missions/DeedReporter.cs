namespace Draskel.Client;

/// Reports to the missions what the player does at home.
public sealed partial class DeedReporter : Component
{
    protected override void OnCreated()
    {
        UIScreen.OnOpen.Subscribe(this, static screen => Tell(new ScreenOpened(screen.TypeScreen)));
        UIScreen.OnClose.Subscribe(this, static screen => Tell(new ScreenClosed(screen.TypeScreen)));
        StashView.OnTabClicked.Subscribe(this, static type => Tell(new TabChosen(type)));
        BuildingsManager.OnStaticStateChange.Subscribe(this, static (building, before, now) =>
        {
            if ((before, now) == (Building.State.NextBuilding, Building.State.Open)) Tell(new BuildingOpened(building.Id));
        });
        SocialManager.Notices.OnRemoteFriendRequestAccepted.Subscribe(this, static _ =>
        {
            Tell(new FriendWon());

            // Saved at once: no other change saves this one soon, and the same friend can't be won again.
            SaveManager.Instance?.TrySave();
        });
        SelectedPlayDataDisplay.OnChoice.Subscribe(this, static raid => Tell(new RaidSelected(raid.id)));
        HearItems();
        HearProgress();
        HearRaid();
    }

    void HearItems()
    {
        ShopManager.OnItemBuy.Subscribe(this, static (item, _) => Tell(new ItemBought(TypeOf(item))));
        InventoryHandler.OnInventoryItemViewSell.Subscribe(this, static _ => Tell(new ItemScrapped()));
        InventoryHandler.OnInventoryItemViewAutoTransfer.Subscribe(this, static _ => Tell(new ItemSentAcross()));
        InventoryItemView.OnItemUpgradedStatic.Subscribe(this, static tile => Tell(new ItemUpgraded(TypeOf(tile.InventoryItem))));
    }

    void HearProgress()
    {
        PlayerCosmeticManager.OnPlayerCustomized.Subscribe(this, static () => Tell(new LookChanged()));
        LevelManager.OnLevelUpPlayer.Subscribe(this, static () => Tell(new LevelGained()));
        SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, static upgrade =>
            Tell(new SkillUpgraded(SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All).First(owner => owner.UpgradeLink == upgrade).IDUpgrade)));
        BattlePassManager.OnStaticCollectReward.Subscribe(this, static reward =>
            Tell(new RewardCollected(reward.GetID(ItemManager.GetItem(reward.Reward.Item.Id)?.Name))));
        ResourceManager.onStaticResourceChanged.Subscribe(this, static (currency, change) =>
        {
            if (change < 0) Tell(new MoneySpent(currency.resourceType, -change));
        });
    }

    static ItemType TypeOf(in InventoryItem item) => ItemConfigs.ConfigOf(item)?.ItemType ?? ItemType.None;

    // There are no missions before the first frame.
    static void Tell(Deed deed) => MissionManager.Instance?.Missions?.Tell(deed);
}
