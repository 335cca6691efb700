using System.Numerics;
using Draskel.Engine.Widgets;

namespace Draskel.Client.Tests;

/// <summary>The player moves, equips, upgrades and scraps the items in his stash, and buys lost ones back.</summary>
public sealed class StashScreenTests : InventoryTest
{
    private static readonly Vector2 Cell = new(150 * 1280f / 1920, 0);

    private static LostLoadouts Loadouts => LoadoutRetrievalManager.Instance!.Loadouts;

    [Fact]
    public void A_weapon_dropped_on_the_worn_one_changes_places_with_it()
    {
        OpenStash("shotgun", "pistol");
        var (before, place) = (Worn(EquipmentSlotType.Weapon)!, Tile("shotgun").InventoryItem);
        Drag(Tile("shotgun"), At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!));

        Assert.Equal("shotgun", Worn(EquipmentSlotType.Weapon));
        Assert.Equal(["pistol", before], NamesIn(Stash.WeaponInventory));
        Assert.Equal((place.X, place.Y), (Tile(before).InventoryItem.X, Tile(before).InventoryItem.Y));
    }

    [Fact]
    public void A_held_tile_is_under_the_mouse_in_the_same_frame_turns_with_the_right_button_and_goes_back_with_escape()
    {
        OpenStash("pistol");
        var tile = Tile("pistol");
        var (home, grip) = (At(tile), new Vector2(20, -10));
        Hold(home + grip, home + grip + new Vector2(-200, -100));
        Assert.Equal(home + new Vector2(-200, -100), At(tile), (one, other) => Vector2.Distance(one, other) < 1);

        Input.RightButton = true;
        Frame(20);
        Assert.True(tile.InventoryItem.IsRotated);
        Strike(Key.Escape);
        Frame(30);
        Assert.Equal((false, home, true), ((bool)tile.InventoryItem.IsRotated, At(tile), Screen<PlayerStashScreen>().IsOpen));
    }

    [Fact]
    public void Things_lie_where_they_are_put_turned_as_they_were_held()
    {
        OpenStash("pistol", "smg");
        Hold(At(Tile("smg")), At(Tile("smg")) - new Vector2(0, 3 * Cell.X));
        Strike(Key.Q);
        Frame(20);
        LetGo();
        var smg = Stash.WeaponInventory.InventoryItems.Single(item => ItemConfigs.ConfigOf(item)!.ItemId == "smg");
        Assert.True(smg.IsRotated);
        Assert.True(smg.Y >= 2);

        // The pistol is dropped on the other gun, but can't change places with it. So the pistol goes back to where it was.
        Drag(Tile("pistol"), At(Tile("smg")));
        Assert.Equal((0, 0), (Tile("pistol").InventoryItem.X, Tile("pistol").InventoryItem.Y));
    }

    /// <summary>Where items fill the list, a finger has nothing else to swipe.</summary>
    [Theory]
    [InlineData(1, 0, 200, false)]
    [InlineData(20, 0, 200, true)]
    [InlineData(1, -200, 60, true)]
    public void A_finger_scrolls_a_full_stash_and_takes_what_it_rests_on_or_pulls_sideways(int framesOfRest, float x, float y, bool takes)
    {
        OpenStash([.. Enumerable.Repeat("pistol", 14)]);
        var tile = Tile("pistol");
        var list = tile.Node.Parent!.InParents<ScrollArea>()!;
        var from = At(tile);
        for (var step = 0; step <= 4; step++)
        {
            Input.Touches.Clear();
            Input.Touches.Add(new(0, from + new Vector2(x, y) * step / 4));
            Frame(step == 0 ? framesOfRest : 1);
        }
        Assert.Equal((takes, takes), (tile.Held, list.Normalized.Y == 1));
        Input.Touches.Clear();
        Frame(60);
    }

    /// <summary>The tile is dropped with its left end outside the grid. The item is moved inside, to the first column.</summary>
    [Fact]
    public void What_hangs_over_the_left_edge_comes_to_lie_at_it()
    {
        OpenStash("shotgun");
        Drag(Tile("shotgun"), At(Tile("shotgun")) + new Vector2(-1.2f, -2) * InventoryView.UnitSize);
        var item = Tile("shotgun").InventoryItem;
        Assert.Equal((0, 2), (item.X, item.Y));
    }

    [Fact]
    public void A_double_click_puts_on_and_takes_off_but_never_the_only_weapon()
    {
        OpenStash("vest", "pistol");
        Click(At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Armor)!));
        var before = Worn(EquipmentSlotType.Armor);
        Click(At(Tiles("vest").First(tile => tile.InventoryView != null)), times: 2);
        Assert.Equal("vest", Worn(EquipmentSlotType.Armor));
        Assert.Equal(before == null ? [] : [before], NamesIn(Stash.ArmorInventory));

        Click(At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Armor)!), times: 2);
        Assert.Null(Worn(EquipmentSlotType.Armor));

        var weapon = Worn(EquipmentSlotType.Weapon);
        Click(At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!), times: 2);
        Assert.Equal(weapon, Worn(EquipmentSlotType.Weapon));
    }

    [Fact]
    public void Who_uses_keys_finds_the_ring_on_auto_equip()
    {
        OpenStash("smg");
        Strike(Key.Tab);
        Strike(Key.Enter);
        Frame(60);
        Assert.Equal("smg", Worn(EquipmentSlotType.Weapon));
    }

    [Fact]
    public void What_was_refused_and_goes_elsewhere_in_the_same_moment_is_seen_where_it_lies()
    {
        OpenStash("shotgun", "smg");
        InventoryHandler.Instance!.Equip(Tile("shotgun"));
        Frame(60);
        Assert.False(InventoryHandler.Instance.TryAutoTransfer(Tile("shotgun"))); // nobody goes without a weapon
        Frame(20);
        InventoryHandler.Instance.Equip(Tile("smg"));
        Frame(90);
        var (tile, item) = (Tile("shotgun"), Stash.WeaponInventory.InventoryItems.Single(static item => ItemConfigs.ConfigOf(item)!.ItemId == "shotgun"));
        Assert.Equal(new Vector2((item.X + 1.5f) * 150, -(item.Y + .5f) * 150), tile.Rectangle.Anchored);
    }

    [Fact]
    public void What_is_dropped_on_the_scrapper_pays_its_worth_once_the_shopkeeper_is_there()
    {
        OpenStash("smg");
        Assert.Null(Scenes.Find<SellButton>());
        Screen<PlayerStashScreen>().Hide();
        Frame(20);
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingShopId, Building.BuildingState.Open);
        OpenStash("smg");
        var (before, worth) = (ResourceManager.Instance!.Scraps.Amount, 14);
        Drag(Tile("smg"), At(Scenes.Find<SellButton>()!));
        Assert.Empty(Stash.WeaponInventory.InventoryItems);
        Assert.InRange(ResourceManager.Instance.Scraps.Amount - before, 1, worth);

        // Clothes can't be scrapped, since the player couldn't get them again.
        var outfit = Worn(EquipmentSlotType.Outfit);
        Drag(Scenes.FindAll<EquipmentSlotView>().Single(slot => slot.SlotType == EquipmentSlotType.Outfit), At(Scenes.Find<SellButton>()!));
        Assert.Equal((outfit, true), (Worn(EquipmentSlotType.Outfit), Words().Contains("You can't scrap clothes")));
    }

    /// <summary>Before a valuable item is scrapped, the game asks the player. With the answer "Keep", the item goes back to its place.</summary>
    [Theory]
    [InlineData("lmg", 0)]
    [InlineData("smg", 1)]
    public void What_is_rare_or_has_stars_is_scrapped_only_after_a_question(string gun, int stars)
    {
        StartAtHome();
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingShopId, Building.BuildingState.Open);
        OpenStash();
        Stash.Keep([stars > 0 ? Make(gun).Improved() : Make(gun)]);
        Frame(5);
        var (home, before) = (At(Tile(gun)), ResourceManager.Instance!.Scraps.Amount);
        foreach (var answer in (string[])["Keep", "Scrap"])
        {
            Drag(Tile(gun), At(Scenes.Find<SellButton>()!));
            Assert.Equal((home, before), (At(Tile(gun)), ResourceManager.Instance.Scraps.Amount));
            Click(At(Screen<DialogScreen>().Node.AllInChildren<JuicyButton>().Single(button => button.Caption == answer)));
        }

        Assert.Empty(Stash.WeaponInventory.InventoryItems);
        Assert.True(ResourceManager.Instance.Scraps.Amount > before);
    }

    /// <summary>The tiles show items that the player has lost in a raid. He has them again only once he has bought them back.</summary>
    [Fact]
    public void Lost_things_can_be_looked_at_but_neither_taken_nor_scrapped()
    {
        OpenStash();
        Lose("smg");
        Screen<LoadoutRetrievalScreen>().Show();
        Frame(30);
        var weapon = Worn(EquipmentSlotType.Weapon);

        Click(At(Tile("smg")));
        var details = InventoryHandler.Instance!.Details!;
        Assert.Equal("smg", details.Tile!.Config.ItemId);
        Assert.Empty(details.Node.AllInChildren<JuicyButton>());

        Click(At(Tile("smg")), times: 2);
        Input.Keys.Add(Key.Shift);
        Click(At(Tile("smg")));
        Input.Keys.Clear();
        Drag(Tile("smg"), At(Tile("smg")) + new Vector2(100, 0));
        Assert.Equal(weapon, Worn(EquipmentSlotType.Weapon));
        Assert.All(Stash.Inventories, grid => Assert.Empty(grid.InventoryItems));
    }

    [Fact]
    public void Who_cant_buy_back_what_he_lost_is_told_what_is_missing()
    {
        OpenStash();
        Lose("arc_gun");
        var gems = Loadouts.GetOffer(Loadouts.All.Single()).Gems;
        ResourceManager.Instance!.HardCurrency.Set(gems - 2);
        Screen<LoadoutRetrievalScreen>().Show();
        Frame(30);
        Assert.Single(Scenes.FindAll<LoadoutRetrievalUIElement>()).TryRetrieve();
        Frame(5);
        Assert.StartsWith("2 ", Assert.Single(Scenes.FindAll<NotificationTextUI>()).Node.InChildren<Text>()!.Value);
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]   // "No more space" shows the items instead
    public void What_was_bought_back_is_told_to_be_in_the_stash_only_if_it_is(bool isFull, int told)
    {
        OpenStash();
        ResourceManager.Instance!.HardCurrency.Add(100);
        for (var pistol = Make("pistol"); isFull && Stash.CanAddItem(pistol); pistol = Make("pistol")) Stash.Keep([pistol]);
        Lose("arc_gun");
        Screen<LoadoutRetrievalScreen>().Show();
        Frame(30);
        Assert.Single(Scenes.FindAll<LoadoutRetrievalUIElement>()).TryRetrieve();
        Frame(5);
        Assert.Equal((told, isFull ? 1 : 0), (Scenes.FindAll<NotificationTextUI>().Length, Stash.Overflow.InventoryItems.Count));
    }

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void Quick_clicks_on_what_was_lost_buy_it_back_once_and_never_scrap_it(int clicks)
    {
        OpenStash();
        ResourceManager.Instance!.HardCurrency.Add(100);
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingShopId, Building.BuildingState.Open);
        for (var pistol = Make("pistol"); Stash.CanAddItem(pistol); pistol = Make("pistol")) Stash.Keep([pistol]);
        for (var i = 0; i < 3; i++)
        {
            Lose("arc_gun");
        }
        Screen<PlayerStashScreen>().Hide();
        Frame(30);
        Screen<LoadoutRetrievalScreen>().Show();
        Frame(30);
        Click(At(Scenes.FindAll<JuicyButton>().Where(static one => one.Caption.StartsWith("Get back", StringComparison.Ordinal)).MinBy(static one => At(one).X)!), clicks);
        Assert.Equal(1, Loadouts.All.Count(static one => one.IsRetrieved));
        Assert.Equal("arc_gun", Assert.Single(NamesIn(Stash.Overflow)));
    }

    [Fact]
    public void What_was_left_over_can_be_worn_instead_or_goes_into_its_own_tab_with_a_double_click()
    {
        OpenStash();
        var before = Worn(EquipmentSlotType.Weapon);
        foreach (var item in (string[])["smg", "plate"]) Assert.True(Stash.Overflow.TryAddItem(Make(item), out _));
        Screen<PlayerStashScreen>().ShowNoMoreSpace();
        Frame(10);

        InventoryHandler.Instance!.Equip(Tile("smg"));
        Frame(20);
        Assert.Equal("smg", Worn(EquipmentSlotType.Weapon));
        Assert.Equal(new[] { before, "plate" }.Order(), NamesIn(Stash.Overflow).Order());

        Click(At(Tile("plate")), times: 2);
        Assert.Equal(["plate"], NamesIn(Stash.ArmorInventory));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_was_left_over_shows_the_tab_that_is_too_full_for_it(bool isOpen)
    {
        OpenStash("smg");
        if (!isOpen)
        {
            Screen<PlayerStashScreen>().Hide();
            Stash.Keep([Make("pistol")]);
        }
        Assert.True(Stash.Overflow.TryAddItem(Make("plate"), out _));
        Screen<PlayerStashScreen>().ShowNoMoreSpace();
        Frame(10);
        var tabs = Screen<PlayerStashScreen>().StashView.TabController;
        Assert.Equal(ItemType.Armor, Assert.IsType<StashTab>(tabs.CurrentTabObject).ItemType);

        // The pistol still counts as new, since the weapons' tab hasn't been shown.
        Assert.Equal(!isOpen, Stash.NewItems.Exists(static item => ItemConfigs.ConfigOf(item)!.ItemId == "pistol"));
    }

    [Fact]
    public void A_double_click_puts_on_what_the_stash_has_no_room_for()
    {
        OpenStash();
        for (var pistol = Make("pistol"); Stash.CanAddItem(pistol); pistol = Make("pistol")) Stash.Keep([pistol]);
        Assert.True(Stash.Overflow.TryAddItem(Make("smg"), out _));
        Screen<PlayerStashScreen>().ShowNoMoreSpace();
        Frame(10);

        Click(At(Tile("smg")), times: 2);
        Frame(20);
        Assert.Equal("smg", Worn(EquipmentSlotType.Weapon));
    }

    [Fact]
    public void A_double_click_never_sends_anything_out_of_the_stash_to_what_is_scrapped()
    {
        OpenStash();
        Stash.Keep([Make("smg")]);
        Assert.True(Stash.Overflow.TryAddItem(Make("rifle"), out _));
        Screen<PlayerStashScreen>().ShowNoMoreSpace();
        Frame(10);

        Click(At(Tile("smg")), times: 2);
        Frame(20);
        Assert.Equal(("smg", "rifle"), (Worn(EquipmentSlotType.Weapon), Assert.Single(NamesIn(Stash.Overflow))));
    }

    [Fact]
    public void What_was_left_over_is_seen_however_far_its_list_was_scrolled_the_last_time()
    {
        OpenStash();
        var place = LeaveOver();
        Input.Mouse = place;
        Input.Wheel = -20;
        Frame();
        Input.Wheel = 0;
        Frame(60);
        Assert.NotEqual(place, At(Tile("arc_gun")));

        // Legendary items aren't scrapped with a single click.
        ScrapAll(Screen<PlayerStashScreen>());
        Frame(30);
        Assert.Equal(["arc_gun"], NamesIn(Stash.Overflow));
        ScrapAll(Screen<DialogScreen>());
        Assert.Empty(NamesIn(Stash.Overflow));
        Assert.Equal(place, LeaveOver());

        void ScrapAll(UIScreen screen) =>
            Click(At(screen.Node.AllInChildren<JuicyButton>().Single(static button => button.Caption.StartsWith("Scrap all", StringComparison.Ordinal))));

        Vector2 LeaveOver()
        {
            Assert.True(Stash.Overflow.TryAddItem(Make("arc_gun"), out _));
            Screen<PlayerStashScreen>().ShowNoMoreSpace();
            Frame(30);
            return At(Tile("arc_gun"));
        }
    }

    [Fact]
    public void New_things_are_marked_until_the_player_takes_hold_of_them()
    {
        OpenStash("smg", "pistol", "vest");
        Assert.True(Tile("smg").IsNew);
        Drag(Tile("smg"), At(Tile("smg")) - new Vector2(0, 3 * Cell.X));
        Assert.Equal((false, true), (Tile("smg").IsNew, Tile("pistol").IsNew));
        Assert.Equal(["pistol", "vest"], Stash.NewItems.Select(item => ItemConfigs.ConfigOf(item)!.ItemId));

        InventoryHandler.Instance!.Equip(Tile("pistol"));
        Frame(60);
        Assert.False(Tile("pistol").IsNew);

        // Items that were shown count as seen once the next tab opens.
        Screen<PlayerStashScreen>().StashView.OpenInventory(EquipmentSlotType.Armor);
        Frame(2);
        Assert.Equal(["vest"], Stash.NewItems.Select(item => ItemConfigs.ConfigOf(item)!.ItemId));
    }

    [Fact]
    public void Home_counts_what_is_new_in_the_stash_which_always_opens_on_the_weapons_and_what_is_worn()
    {
        OpenStash("smg", "vest");
        var (stash, badge) = (Screen<PlayerStashScreen>(), Scenes.Find<NewItemsBadge>()!.Notification);
        Assert.Equal(2, badge.TotalNotificationCount);
        stash.StashView.OpenInventory(EquipmentSlotType.Armor);
        stash.SwitchBetweenLoadoutAndBackpack();
        stash.Hide();
        Frame(10);
        Assert.Equal(0, badge.TotalNotificationCount);

        // Adds a new vest, which belongs on the tab that was open last.
        Stash.AddInventoryItems([ItemConfigs.Make(GameAssets.Find<ItemConfig>("vest"))]);
        stash.Show();
        Frame(10);
        Assert.Equal((ItemType.Weapon, 1), (((StashTab)stash.StashView.TabController.CurrentTabObject!).ItemType, badge.TotalNotificationCount));
        Assert.True(stash.PlayerLoadoutView.Node.ActiveInTree);
    }

    [Fact]
    public void The_right_button_and_a_long_press_tell_what_can_be_done_with_an_item()
    {
        OpenStash("smg", "pistol");
        Assert.Equal(["Inspect", "Equip", "Upgrade", "Rotate"], Offered(() => ClickRight(At(Tile("smg")))));
        Strike(Key.Q);
        Frame(30);
        Assert.True(Tile("smg").InventoryItem.IsRotated);

        // Escape closes the menu first, and the screen only then.
        Assert.Equal(["Inspect", "Upgrade"], Offered(() => ClickRight(At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!))));
        Strike(Key.Escape);
        Assert.Equal((true, 0), (Screen<PlayerStashScreen>().IsOpen, Scenes.FindAll<InventoryItemContextMenu>().Length));

        Offered(() =>
        {
            Input.Mouse = At(Tile("pistol"));
            Input.LeftButton = true;
            Frame(64);
            LetGo();
        });
        Strike(Key.E);
        Frame(30);
        Assert.Equal("pistol", Worn(EquipmentSlotType.Weapon));

        string[] Offered(Action act)
        {
            act();
            return [.. Assert.Single(Scenes.FindAll<InventoryItemContextMenu>()).Node.AllInChildren<JuicyButton>().Select(static button => button.Caption)];
        }
    }

    /// <summary>The player clicks "Equip" in a gun's menu several times. The first click closes the menu, and another gun lies under it.</summary>
    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void Quick_clicks_on_equip_put_on_that_gun_and_not_the_one_below(int clicks)
    {
        OpenStash("smg", "shotgun", "pistol");
        ClickRight(At(Tile("smg")));
        var equip = At(Scenes.FindAll<JuicyButton>().Single(static button => button.Caption == "Equip"));
        Tile("pistol").Rectangle.Position += UiCamera.ToWorld(equip, 0) - UiCamera.ToWorld(At(Tile("pistol")), 0);
        Click(equip, clicks);
        Frame(30);
        Assert.Equal("smg", Worn(EquipmentSlotType.Weapon));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    [InlineData(false, "shotgun", 7)]
    public void The_upgrade_screen_takes_scraps_for_a_level_and_shows_what_it_brings(bool isWorn, string gun = "smg", int pellets = 1)
    {
        OpenStash(gun);
        var weapon = isWorn ? Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!.InventoryItemView! : Tile(gun);
        ClickRight(At(weapon));
        Strike(Key.U);
        Frame(30);
        var (screen, config) = (Screen<UpgradeScreen>(), (WeaponConfig)weapon.Config);
        Assert.Equal($"Damage {Shot(0)} > {Shot(1)}", screen.BonusText);
        Strike(Key.F);
        Assert.Equal(0, weapon.InventoryItem.Data.Weapon.Level);

        ResourceManager.Instance!.Scraps.Set(10);
        Strike(Key.F);
        Until(() => weapon.InventoryItem.Data.Weapon.Level == 1, "The next level");
        Assert.Equal((0, $"Damage {Shot(1)} > {Shot(2)}"), (ResourceManager.Instance.Scraps.Amount, screen.BonusText));
        Strike(Key.Escape);
        Frame(30);
        Assert.Equal((false, true), (screen.IsOpen, Screen<PlayerStashScreen>().IsOpen));
        Assert.Equal(weapon, Keys.Pointed);

        int Shot(int level) => pellets * config.GetDamagesAtLevel(level);
    }

    [Fact]
    public void After_the_last_level_the_upgrade_screen_promises_nothing_more()
    {
        OpenStash("smg");
        var (weapon, screen) = (Tile("smg"), Screen<UpgradeScreen>());
        ResourceManager.Instance!.Scraps.Set(100_000);
        ClickRight(At(weapon));
        Strike(Key.U);
        Frame(30);
        var button = screen.Node.AllInChildren<JuicyButton>().Single(static one => one.Caption.StartsWith("Upgrade", StringComparison.Ordinal));
        for (var level = 1; button.Interactable; level++)
        {
            Strike(Key.F);
            Until(() => weapon.InventoryItem.Data.Weapon.Level == level, "The next level");
        }
        var damage = ((WeaponConfig)weapon.Config).GetDamagesAtLevel(weapon.InventoryItem.Data.Weapon.Level);
        Assert.Equal(($"Damage {damage}", Key.None), (screen.BonusText, button.Key));
    }

    [Theory]
    [InlineData(0, "You have quick items in your stash but none equipped")]
    [InlineData(1, "You can equip another quick item from your stash")]
    [InlineData(2, "")]
    public void Home_says_truly_whether_quick_items_are_missing(int worn, string words)
    {
        StartAtHome();
        var all = SkillTreeManager.Instance!.Skills.All.SelectMany(static tree => tree.All).Select(static upgrade => upgrade.UpgradeLink);
        foreach (var skill in all.OfType<SkillTreeUpgradeQuickItemActionUnlock>()) skill.SetLevelUpgrade(1);
        OpenStash("bandage", "pills", "heal_kit");
        foreach (var slot in new[] { EquipmentSlotType.Action1, EquipmentSlotType.Action2 })
            if (Worn(slot) != null) Click(At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(slot)!), times: 2);
        Screen<PlayerStashScreen>().StashView.OpenInventory(ItemType.QuickActionItem);
        Frame(2);
        foreach (var id in new[] { "bandage", "pills" }.Take(worn))
        {
            InventoryHandler.Instance!.Equip(Tile(id));
            Frame(20);
        }
        Screen<PlayerStashScreen>().Hide();
        var warning = Scenes.Find<InfoWarningStash>()!.Node.Children[0];
        Frame(60);
        Assert.Equal((words != "", words), (warning.Active, warning.Active ? warning.InChildren<Text>()!.Value : ""));
    }

    [Fact]
    public void The_stash_leads_to_the_shop_and_to_its_skills_and_both_lead_back()
    {
        StartAtHome();
        BuildingsManager.Instance!.Buildings.SetStateBuilding(BuildingsManager.BuildingShopId, Building.BuildingState.Open);
        OpenStash("smg");
        var stash = Screen<PlayerStashScreen>();
        stash.DisplaySkillTree();
        Frame(10);
        Assert.Equal((false, UpgradeTree.TypeSkillTree.StashPlayer), (stash.IsOpen, Screen<SkillTreeScreen>().Shown!.Type));
        Strike(Key.Escape);
        Frame(10);
        stash.DisplayShop();
        Frame(10);
        Assert.Equal((false, true), (stash.IsOpen, Screen<ShopUI>().IsOpen));
        Strike(Key.Escape);
        Frame(10);
        Assert.True(stash.IsOpen);
        Strike(Key.Escape);
        Frame(10);
        Assert.False(UIManager.Instance!.IsUIOpen());
    }

    [Fact]
    public void Whoever_came_from_the_shop_gets_to_his_looks_and_back_the_same_way()
    {
        StartAtHome();
        var (shop, stash, looks) = (Screen<ShopUI>(), Screen<PlayerStashScreen>(), Screen<PlayerCustomizationScreen>());
        shop.Show();
        shop.ShowStash();
        stash.DisplayLooks();
        foreach (var expected in new UIScreen[] { looks, stash, shop })
        {
            Frame(10);
            Assert.Equal([expected], UIManager.Instance!.Screens.Where(static screen => screen is { IsOpen: true, IsInFront: true }));
            expected.Hide();
        }
    }

    private void ClickRight(Vector2 at)
    {
        Input.Mouse = at;
        Frame(2);
        Input.RightButton = true;
        Frame(2);
        Input.RightButton = false;
        Frame(10);
    }

    /// <summary>Nothing can be sold here, so each item must still exist once after all moves.</summary>
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void However_wildly_things_are_dragged_and_clicked_none_is_lost_or_doubled(int seed)
    {
        OpenStash("smg", "pistol", "sniper", "launcher", "vest", "plate", "exo", "grenade", "bandage", "heal_kit", "turret_kit", "runner", "scouter");
        var (random, screen) = (new Random(seed), Screen<PlayerStashScreen>());
        var (owned, moves) = (Owned(), 0);
        InventoryHandler.OnInventoryItemViewPlaced.Subscribe(this, _ => moves++);
        for (var i = 0; i < 120; i++)
        {
            if (random.Next(6) == 0) screen.SwitchBetweenLoadoutAndBackpack();
            if (random.Next(3) == 0) screen.StashView.TabController.SelectTab(random.Next(5));
            Frame(random.Next(4));
            var places = Scenes.FindAll<ItemHolderView>();
            var (from, to) = (places[random.Next(places.Length)], places[random.Next(places.Length)]);
            if (from.InventoryItemViews is { Count: > 0 } tiles && random.Next(4) == 0) Click(At(tiles[random.Next(tiles.Count)]), random.Next(1, 4));
            else if (from.InventoryItemViews.Count > 0)
            {
                Hold(At(from.InventoryItemViews[random.Next(from.InventoryItemViews.Count)]), Within(to));
                Input.RightButton = random.Next(2) == 0;
                Frame(random.Next(3));
                Input.LeftButton = false;
                Input.RightButton = false;
                Frame(random.Next(1, 12));
            }
            if (i % 10 == 9) Frame(40);
            if (i % 10 == 9) Assert.Equal(owned, Owned());
        }

        Assert.True(moves > 10, $"Only {moves} things moved.");

        Vector2 Within(ItemHolderView place)
        {
            var corners = ((UiRect)place.Node).Corners();
            var (from, to) = (UiCamera.ToScreen(corners[0]), UiCamera.ToScreen(corners[2]));
            return Vector2.Lerp(from, to, .5f) + (to - from) * new Vector2(random.NextSingle() - .5f, random.NextSingle() - .5f) * .9f;
        }

        static string Owned()
        {
            var here = new LoadoutInfo(Q.Me, Q.FP);
            var worn = LoadoutSlot.All.Select(slot => here[slot.Slot]).Where(static item => !item.IsNull());
            return string.Join(' ', Stash.Items.Concat(worn).Concat(here.Backpack).Select(static item => ItemConfigs.ConfigOf(item)!.ItemId).Order());
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Upgrades_are_paid_in_scraps_at_home_and_on_the_body_and_outlive_the_program(bool isWorn)
    {
        OpenStash("shotgun");
        if (isWorn) Drag(Tile("shotgun"), At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!));
        var scraps = ResourceManager.Instance!.Scraps;
        var cost = GameAssets.Rules.Catalogue.GetUpgradePrice(Tile("shotgun").InventoryItem)!.Value.Amount;
        scraps.Set(cost);
        for (var i = 0; i < 2; i++)
        {
            Click(At(Tile("shotgun")));
            Click(At(Scenes.FindAll<JuicyButton>().Single(static button => button.Caption.StartsWith("Upgrade", StringComparison.Ordinal))));
        }
        Assert.Equal((0, 1), (scraps.Amount, Tile("shotgun").Look.Level));
        Assert.Equal(1, Tile("shotgun").InventoryItem.Data.Weapon.Level);

        // Restarts the program as after a crash, without another save.
        Engine.Engine.Reset();
        StartAtHome();
        var all = Stash.Items.Append(EquipmentSlots.ItemOf(Q.FP, Q.Me, EquipmentSlotType.Weapon));
        var shotgun = all.Single(static item => ItemConfigs.ConfigOf(item)!.ItemId == "shotgun");
        Assert.Equal((0, 1), (ResourceManager.Instance!.Scraps.Amount, (int)shotgun.Data.Weapon.Level));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Quick_clicks_on_Upgrade_buy_a_level_each(bool isWorn)
    {
        OpenStash("shotgun");
        if (isWorn) Drag(Tile("shotgun"), At(Screen<PlayerStashScreen>().PlayerLoadoutView.GetSlot(EquipmentSlotType.Weapon)!));
        var scraps = ResourceManager.Instance!.Scraps;
        var item = Tile("shotgun").InventoryItem;
        var price = 0;
        for (; item.Data.Weapon.Level < 3; item.Data.Weapon.Level++) price += GameAssets.Rules.Catalogue.GetUpgradePrice(item)!.Value.Amount;
        scraps.Set(price);
        Click(At(Tile("shotgun")));
        Click(At(Scenes.FindAll<JuicyButton>().Single(static button => button.Caption.StartsWith("Upgrade", StringComparison.Ordinal))), times: 3);
        Assert.Equal((0, 3), (scraps.Amount, Tile("shotgun").Look.Level));
    }

    [Theory]
    [InlineData("smg", "Damage")]
    [InlineData("vest", "HP")]
    public void What_the_next_level_adds_stands_beside_the_value_before_it_is_paid(string thing, string value)
    {
        OpenStash(thing);
        ResourceManager.Instance!.Scraps.Set(1000);
        Screen<PlayerStashScreen>().StashView.OpenInventory(Tile(thing).Config.ItemType);
        Frame(20);
        Click(At(Tile(thing)));
        var before = Shown();
        Assert.True(before.Gain > 0);
        Click(At(Scenes.FindAll<JuicyButton>().Single(static button => button.Caption.StartsWith("Upgrade", StringComparison.Ordinal))));
        Assert.Equal(before.Value + before.Gain, Shown().Value);

        Stat Shown() => InventoryHandler.Instance!.Details!.Stats.Single(stat => stat.Gain > 0 && stat.Name == value);
    }

    [Fact]
    public void What_is_looked_at_closes_when_its_list_is_scrolled()
    {
        OpenStash([.. Enumerable.Repeat("shotgun", 12)]);
        Click(At(Tile("shotgun")));
        Assert.NotNull(InventoryHandler.Instance!.Details);
        Input.Wheel = -3;
        Frame();
        Input.Wheel = 0;
        Frame(5);
        Assert.Null(InventoryHandler.Instance.Details);
    }

    [Fact]
    public void Escape_closes_what_is_looked_at_then_the_backpack_and_then_the_stash()
    {
        OpenStash("smg");
        Screen<PlayerStashScreen>().SwitchBetweenLoadoutAndBackpack();
        Click(At(Tile("smg")));
        Assert.NotNull(InventoryHandler.Instance!.Details);
        Strike(Key.Escape);
        Assert.Equal((null, false), (InventoryHandler.Instance.Details, Screen<PlayerStashScreen>().PlayerLoadoutView.Node.ActiveInTree));
        Strike(Key.Escape);
        Frame(10);
        Assert.True(Screen<PlayerStashScreen>().PlayerLoadoutView.Node.ActiveInTree);
        Strike(Key.Escape);
        Frame(10);
        Assert.False(Screen<PlayerStashScreen>().IsOpen);
    }

    [Fact]
    public void However_large_the_backpack_grows_it_stays_on_its_panel()
    {
        OpenStash();
        SkillTreeManager.Instance!.Skills.UnlockAllPlayer();
        Frame(20);
        Screen<PlayerStashScreen>().SwitchBetweenLoadoutAndBackpack();
        Frame(20);
        var cells = Array.Find(Scenes.FindAll<InventoryView>(), static view => view.Shows(Q.Me))!;
        var (grid, panel) = (((UiRect)cells.Node).Corners(), cells.Node.InParents<ScrollArea>()!.Viewport.Corners());
        Assert.Equal(20, cells.Slots);
        Assert.True(grid[0].Y >= panel[0].Y && grid[2].Y <= panel[2].Y, $"{grid[0]} to {grid[2]} in {panel[0]} to {panel[2]}");
    }

    [Fact]
    public void Keys_alone_find_a_thing_and_put_it_on()
    {
        OpenStash("shotgun");
        for (var i = 0; i < 40 && Keys.Pointed != Tile("shotgun"); i++) Strike(Key.Tab);
        Assert.Equal(Tile("shotgun"), Keys.Pointed);
        Strike(Key.Enter);
        Frame(20);
        Strike(Key.E);
        Frame(60);
        Assert.Equal("shotgun", Worn(EquipmentSlotType.Weapon));
    }

    [Fact]
    public void An_open_stash_leaves_no_garbage_while_nothing_happens()
    {
        OpenStash("smg", "shotgun", "vest", "grenade");
        Frame(120);
        var bytes = new long[31];
        for (var i = 0; i < bytes.Length; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Frame();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        Array.Sort(bytes);
        Assert.Equal(0, bytes[15]);
    }

    private static InventoryItem Make(string id) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id)) with { InstanceId = ItemIdGenerator.Next() };

    /// <summary>Records this weapon as lost in a raid, with nothing else.</summary>
    private static void Lose(string weapon)
    {
        Loadouts.Add(new((EquipmentSlotType.Weapon, Make(weapon))), "Desert", DateTime.Now);
    }
}
