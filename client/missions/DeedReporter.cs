namespace Draskel.Client;

/// <summary>Reports to the missions what the player does, at home and in raids.</summary>
public sealed partial class DeedReporter : Component
{
    protected override void OnCreated()
    {
        UIScreen.OnOpen.Subscribe(this, static screen => Report(new ScreenOpened(screen.TypeScreen)));
        UIScreen.OnClose.Subscribe(this, static screen => Report(new ScreenClosed(screen.TypeScreen)));
        StashView.OnTabClicked.Subscribe(this, static type => Report(new TabChosen(type)));
        BuildingsManager.OnStaticStateChange.Subscribe(this, static (building, before, now) =>
        {
            if ((before, now) == (Building.BuildingState.NextBuilding, Building.BuildingState.Open)) Report(new BuildingOpened(building.Id));
        });
        SocialManager.Notices.OnRemoteFriendRequestAccepted.Subscribe(this, static _ =>
        {
            Report(new FriendAdded());

            // Saves at once: the same friend can't count a second time, and no other change may cause a save soon.
            SaveManager.Instance?.TrySave();
        });
        SelectedPlayDataDisplay.OnChoice.Subscribe(this, static raid => Report(new RaidSelected(raid.RaidId)));
        SubscribeToItems();
        SubscribeToProgress();
        SubscribeToRaid();
    }

    private void SubscribeToItems()
    {
        ShopManager.OnItemBuy.Subscribe(this, static (item, _) => Report(new ItemBought(TypeOf(item))));
        InventoryHandler.OnInventoryItemViewSell.Subscribe(this, static _ => Report(new ItemScrapped()));
        InventoryHandler.OnInventoryItemViewAutoTransfer.Subscribe(this, static _ => Report(new ItemAutoTransferred()));
        InventoryItemView.OnItemUpgradedStatic.Subscribe(this, static tile => Report(new ItemUpgraded(TypeOf(tile.InventoryItem))));
    }

    private void SubscribeToProgress()
    {
        PlayerCosmeticManager.OnPlayerCustomized.Subscribe(this, static () => Report(new AppearanceChanged()));
        LevelManager.OnLevelUpPlayer.Subscribe(this, static () => Report(new LevelGained()));
        SkillTreeManager.OnApplyUpgradeStatic.Subscribe(this, static upgrade =>
        {
            var skills = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All);
            Report(new SkillUpgraded(skills.First(skill => skill.UpgradeLink == upgrade).IdUpgrade));
        });
        BattlePassManager.OnStaticCollectReward.Subscribe(this, static reward =>
            Report(new RewardCollected(reward.GetId(ItemManager.GetItem(reward.Reward.Item.Id)?.Name))));
        ResourceManager.OnStaticResourceChanged.Subscribe(this, static (currency, change) =>
        {
            if (change < 0) Report(new MoneySpent(currency.ResourceType, -change));
        });
    }

    private static ItemType TypeOf(in InventoryItem item) => ItemConfigs.ConfigOf(item)?.ItemType ?? ItemType.None;

    // Reports a deed to the missions, unless the game is still starting and has none.
    private static void Report(Deed deed) => MissionManager.Instance?.Missions?.Tell(deed);
}
