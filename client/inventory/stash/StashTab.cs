namespace Draskel.Client;

/// <summary>A tab of the stash. It shows the player's items of one kind, such as weapons.</summary>
public class StashTab : Tab
{
    public ItemType ItemType { get; init; }

    /// <summary>Starts the tab's lesson when the player first opens the tab with an item in it. An empty tab has nothing to explain.</summary>
    public override void OnChosen()
    {
        if (PlayerDataManager.Instance is not { } player || !player.IsFirstTimeOpen(ItemType)) return;
        if (player.Stash.GetInventory(ItemType) is not { InventoryItems.Count: > 0 }) return;
        player.SetTabOpen(ItemType);
        FTUEDialogueMissionManager.Instance?.OnTabOpen((int)ItemType);
    }
}

public static class StashTabs
{
    public static TabControllerButton? GetTabButton(this TabController tabs, ItemType tabType) =>
        Array.Find(tabs.TabButtonPairs, pair => pair.Tab is StashTab stash && stash.ItemType == tabType)?.Button;
}
