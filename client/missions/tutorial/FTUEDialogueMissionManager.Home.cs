using static Draskel.Accounts.Chapter;

namespace Draskel.Client;

// The lessons on the screens of the headquarters.
public sealed partial class FTUEDialogueMissionManager
{
    private const float ShopPatience = 15;

    private UiRect? _fingerTutorial;
    private SlotItemShopUI? _slotItem;

    public void StartDisplayTutorialOnWeapon() => PointInStash(ItemType.Weapon);
    public void StartDisplayTutorialOnArmor() => PointInStash(ItemType.Armor);

    public void TryShowDialogueFirstLoadout()
    {
        if (IsOff || Chapter != Loadout) return;
        if (!WearsBestWeapon) Check(Script.MissionWeaponEquip);
        else if (CanPutOnVest) Check(Script.MissionArmorEquip);
        else QuitLoadout();
    }

    /// <summary>Called when the player opens a tab for the first time with something in it.</summary>
    public void OnTabOpen(int itemType)
    {
        if (IsOff) return;
        switch ((ItemType)itemType)
        {
            case ItemType.Armor: Say(Script.DialogueFirstArmorLoadout, first: true); break;
            case ItemType.Passive: Say(Script.DialogueFirstGearLoadout, first: true); break;
            case ItemType.QuickActionItem: Say(Script.DialogueFirstItemLoadout, first: true); break;
        }
    }

    public void TryShopTutorial()
    {
        if (IsOff || Chapter != Shopping || ShopManager.Instance is not { Shop.PlayTutorialShop: true }) return;
        _slotItem = Deals?.GetFreeItem();
        if (_slotItem is not { Slot.State: ItemSlotShop.StateSlot.Available, Node.Active: true })
        {
            // Skips the lesson about the free item: the player has taken the item already, or there is none today.
            CollectFreeItem();
            return;
        }
        Say(Script.ShopDialogueEntry, first: true);
        ShowFreeItem(_slotItem);
        LockItems(true);
    }

    /// <summary>Whether the player wears the best weapon that he owns. He may do so before the lesson: he has brought the weapon home from a raid, or closed
    /// the game in the middle of the lesson.</summary>
    private static bool WearsBestWeapon => Q.IsRunning && Worth(EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon)) is > 0 and var worn
        && PlayerDataManager.Instance!.Stash.WeaponInventory.InventoryItems.All(weapon => Worth(weapon) <= worn);

    private static bool CanPutOnVest => EquipmentSlots.IsUnlocked(SkillTreeManager.Instance!.UpgradeStats, EquipmentSlotType.Armor)
        && EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Armor).IsNull()
        && PlayerDataManager.Instance!.Stash.ArmorInventory.InventoryItems.Count > 0;

    private static int Worth(in InventoryItem item) =>
        ItemConfigs.ConfigOf(item) is { } config ? GameAssets.Rules.Balancing.GetPriceShop(config) : 0;

    public void EndTutorialShop() => ShopManager.Instance?.Shop.PlayTutorialShop = false;

    private static CategoryShopUI? Deals => Screens.GetScreen<ShopUI>()?.GetCategoryUI(ShopCategory.DailyDeal);

    private void OnScreenOpened(UIScreen screen)
    {
        // These lessons start a moment later, since a screen that opens ends all lines of dialogue first.
        if (screen is PlayerStashScreen) Invoke(TryShowDialogueFirstLoadout, 0);
        else if (screen is ShopUI) Invoke(TryShopTutorial, 0);

        // The player has pressed "Play", so he needn't be asked to. If he closes this screen, he is asked again.
        else if (screen is HelperScreen) EndSteps();
        else if (screen is RaidSelectionScreen maps && !IsOff) Invoke(() => PointAtNextMap(maps), 0);
        else if (screen is InventoryScreen { OtherInventory.IsNone: false } && !IsOff) Check(Script.FirstBoxLesson);
    }

    /// <summary>Equips a player who has left his first raid: he comes home with empty hands, and can press nothing but "Play".</summary>
    private static IEnumerator<Wait> EquipEmptyHanded()
    {
        yield return Wait.Until(static () => IsInHeadquarters && Q.IsRunning && Q.FP.Exists(Q.Me));
        if (EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon).IsNull())
            PlayerDataManager.Instance!.Belongings.EquipBest(EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action1);
    }

    private void PointInStash(ItemType type)
    {
        Screens.GetScreen<PlayerStashScreen>()?.StashView.OpenInventory(type);
        Stop(_waiting);
        _waiting = Run(PointAtBest(type));
    }

    private IEnumerator<Wait> PointAtBest(ItemType type)
    {
        InventoryItemView? best = null;
        yield return Wait.Until(() => (best = FindBest(type)) != null);
        PointAt(best!.Node, At.Full());
        InventoryHandler.OnInventoryItemViewAutoTransfer.Subscribe(this, HideTutorialOnWeapon);
        InventoryHandler.OnInventoryItemViewEquipped.Subscribe(this, HideTutorialOnWeapon);
    }

    private static InventoryItemView? FindBest(ItemType type) => Screens.GetScreen<PlayerStashScreen>() is { IsOpen: true } stash
        ? stash.StashView.ViewOf(type)?.InventoryItemViews.MaxBy(static tile => Worth(tile.InventoryItem))
        : null;

    private void HideTutorialOnWeapon(InventoryItemView moved)
    {
        InventoryHandler.OnInventoryItemViewAutoTransfer.Unsubscribe(HideTutorialOnWeapon);
        InventoryHandler.OnInventoryItemViewEquipped.Unsubscribe(HideTutorialOnWeapon);
        HideFinger();
    }

    private void ShowFreeItem(SlotItemShopUI slot)
    {
        PointAt(slot.BuyButton.Node, At.Full());
        ShopManager.OnItemBuy.Unsubscribe(CollectFreeItemEvent);
        ShopManager.OnItemBuy.Subscribe(this, CollectFreeItemEvent);
    }

    /// <summary>Locks all daily deals except the free one, and the ways to other screens.</summary>
    private void LockItems(bool locked)
    {
        foreach (var slot in Deals?.Slots.Skip(1) ?? [])
            slot.IsLocked = locked && slot.Slot?.Item.Config != _slotItem?.Slot?.Item.Config;
        Screens.GetScreen<ShopUI>()?.HideForTutorial(locked);
    }

    private void CollectFreeItemEvent(InventoryItem item, bool equipped)
    {
        if (_slotItem?.Slot is not { } free)
        {
            Log.Error("SlotItem is null");
            return;
        }
        if (item.Config != free.Item.Config) return;
        ShopManager.OnItemBuy.Unsubscribe(CollectFreeItemEvent);
        CollectFreeItem();
    }

    private void CollectFreeItem()
    {
        HideFinger();
        LockItems(false);
        Check(Script.ShopDialogueLeave);
    }

    /// <summary>Waits for the shop, which opens with the player's second level. If it stays shut, the story goes on without it.</summary>
    private IEnumerator<Wait> AskIntoShop()
    {
        var until = Clock.Time + ShopPatience;
        yield return Wait.Until(() => IsCalm && (IsShopOpen || Clock.Time > until));
        if (IsOff || Chapter != Shopping) yield break;
        if (IsShopOpen) Check(Script.ShopDialogueOpen);
        else SetIndexStory((int)Over);
    }

    private static bool IsShopOpen => HUDManager.Instance?.TutorialButton(HUDManager.ButtonType.ShopButton) is { Node.ActiveInTree: true };

    private static bool IsMissionBoardOpen => BuildingsManager.Instance is { HasBuildingToFocus: false, Buildings: { } buildings }
        && buildings.IsOpen(BuildingsManager.BuildingMissionBoardId);

    private IEnumerator<Wait> AskToBattlePass()
    {
        yield return Wait.Seconds(1);
        yield return Wait.Until(static () => IsInHeadquarters && IsCalm && BattlePassManager.Instance != null && IsMissionBoardOpen);
        if (!IsOff && !BattlePassManager.Instance!.BattlePassTutorialDone) Check(Script.OpenBattlePassMission);
    }

    /// <summary>Points at the first reward that can be collected, if there is one.</summary>
    public void SelectFirstRewardAvailable()
    {
        if (Screens.GetScreen<BattlePassScreen>() is not { IsOpen: true } pass) return;
        if (pass.Track?.SelectFirstAvailableRewardTutorial() != null) pass.SelectFirstRewardAvailable();
    }

    /// <summary>The lesson ends even if the player has collected nothing: the rewards wait for him.</summary>
    private void EndLessonOfPass()
    {
        BattlePassManager.Instance!.BattlePassTutorialDone = true;
        Task?.CancelMission();
    }

    /// <summary>Lets a hand point at the next map in <c>maps</c>, the open list of raids. Null: the list isn't open, and the hand points at the button that
    /// opens it.</summary>
    private void PointAtNextMap(RaidSelectionScreen? maps)
    {
        if (Chapter != NextMap || IsTakenAlong) return;
        var place = maps == null ? Scenes.Find<SelectedPlayDataDisplay>()?.Node
            : maps.RaidCards.LastOrDefault(static card => card.Status == RaidCard.CardStatus.Unlocked)?.Node;

        // At home, the hand is moved aside. Otherwise, its palm would lie on "Play".
        if (place != null) PointAt(place, At.Full(), maps == null ? new(130, 30) : default);
    }

    private void PointAt(Node thing, At at, Vector2 tip = default)
    {
        HideFinger();
        _fingerTutorial = Spotlight.Hand(at, tip);

        // The layer on which the hand is drawn. In the headquarters' HUD, the hand lies below every screen.
        var order = thing.InParents<UIScreen>() == null ? SortingOrders.Hud + SortingOrders.Lifted : SortingOrders.Badges;
        _fingerTutorial.Add(new Canvas { OverrideSorting = true, SortingOrder = order, TakesHits = false });
        thing.Add(_fingerTutorial);
    }

    private void HideFinger()
    {
        _fingerTutorial?.Destroy();
        _fingerTutorial = null;
    }
}
