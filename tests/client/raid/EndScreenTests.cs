using Draskel.Engine.Themes;

namespace Draskel.Client.Tests;

public sealed class EndScreenTests : HudTest
{
    private static LevelManager Levels => LevelManager.Instance!;

    [Fact]
    public void A_death_lists_what_was_lost_pays_its_experience_and_leads_home()
    {
        StartRaid();
        Carry("ring", "smg", "plate");

        // The player also loses armour that he had brought in his backpack, and has put on. He can buy back what he wore before, though that lies in his backpack now.
        RaidEndManager.Instance!.Open!.Kit!.PutOn(new(Q.Me, Q.FP));
        var plate = Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems)[2].InstanceId;
        MultiplayerManager.Send(new EquipInventoryItemCommand { Owner = Q.Me, SourceInventory = Q.Me, SlotType = EquipmentSlotType.Armor, InstanceId = plate });
        Q.FP.Ref<PlayerLink>(Q.Me).Gold = 70;
        Earn(120, 30);
        Frame(5);
        var over = Screen<HUDGameOver>();
        Until(() =>
        {
            if (Clock.Frame % 30 == 0) MultiplayerManager.Send(new UnaliveCommand { Entity = Q.Me });
            return over.IsOpen;
        }, "The end");
        Frame();
        Assert.Contains(over.Node.AllInChildren<Text>(), text => text.Value.Contains("get back", StringComparison.Ordinal));
        Assert.Equal((3, 70, 0, false), (over.ScreenLoot.ItemCount, over.ScreenLoot.Gold, Levels.CurrentXP, over.FinalButton.Active));

        // A new level has the screen to itself. The rest of the experience is counted after it.
        var levelUp = Screen<LevelUpScreen>();
        Until(() => levelUp.CanContinue, "The new level");
        Assert.Equal((120, "New skill: second gear slot", false), (Levels.CurrentXP, levelUp.Info, over.FinalButton.Active));
        Strike(Key.Enter);
        Until(() => over.FinalButton.Active, "The last button");
        Assert.Equal((150, 0), (Levels.CurrentXP, Levels.GetXPBonus().Count));

        Strike(Key.Enter);
        Until(() => IsAtHome, "The way home");
        Assert.False(over.IsOpen);

        // Shows the page again without any losses, as after a lost deathmatch. It must not list those of the last raid.
        over.Show();
        Frame(2);
        Assert.False(over.HasLoot);
    }

    [Theory]
    [InlineData("Intro", false, 0, "This lesson starts over and pays at its end")]
    [InlineData("Intro", true, 2, "")]
    [InlineData("desert", false, 2, "")]    // a friend has taken the player along
    public void A_first_lesson_that_begins_anew_lists_no_experience_and_says_why(string raid, bool hasMadeItOut, int lines, string note)
    {
        StartAtHome();
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData(raid);
        PlayerDataManager.Instance!.PlayedFTUE = hasMadeItOut;
        Earn(30, 20);
        var over = Screen<HUDGameOver>();
        over.Show();
        Until(() => over.FinalButton.Active, "The last button");
        Assert.Equal((lines, note, lines > 0 ? 50 : 0), (over.ScreenLevelUp.Sum().Lines.Length, over.ScreenLevelUp.Note, Levels.CurrentXP));
    }

    [Fact]
    public void Who_falls_with_the_settings_open_doesnt_find_them_open_at_home()
    {
        StartSafeRaid("desert");
        var (settings, over) = (Screen<SettingsScreen>(), Screen<HUDGameOver>());
        Strike(Key.Escape);
        Frame(40);
        Assert.True(settings.IsOpen);
        over.Show();
        Frame(40);
        Assert.Equal((false, over), (settings.IsOpen, UIManager.Instance!.GetVisibleScreen()));
    }

    [Fact]
    public void A_success_shows_the_raids_figures_and_can_be_hurried()
    {
        StartSafeRaid("desert");
        Carry("ring", "smg", "pills");
        Q.FP.Ref<PlayerLink>(Q.Me).Gold = 70;
        Board();
        Earn(60, 30);
        var success = Screen<ExploreSuccessPopup>();
        success.Show();
        Frame(2);
        Assert.Equal((3, 70, "+20 ELO"), (success.ScreenLoot.ItemCount, success.ScreenLoot.Gold, success.EloText.Value));
        Assert.Equal(0, Hud.InRaidHUD.Alpha);

        // The page comes by itself, so a press that was meant for the raid doesn't hurry it.
        Strike(Key.F);
        Frame(5);
        Assert.Equal((false, 0), (success.FinalButton.Active, Levels.CurrentXP));
        Frame(30);
        Strike(Key.F);
        Frame(5);
        Assert.Equal((true, 90), (success.FinalButton.Active, Levels.CurrentXP));

        success.Present([], 0, new(Kills: 4, DamageDealt: 99, 0, 0, Duration: (61 * 60) + 5.5f));
        Assert.Equal(("4", "99", "01:05"), (success.KillText.Value, success.DamagesText.Value, success.DurationText.Value));

        // The page doesn't depend on the raid that the player has chosen since then.
        GameManager.Instance!.PlayDataInfo.SetCurrentPlayData("Intro");
        success.Present([], 0, default);
        Assert.True(success.EloText.Rectangle.Active);
    }

    [Fact]
    public void Who_skips_the_counting_reads_what_all_his_new_levels_have_brought()
    {
        StartSafeRaid();
        Earn(120, 180, 250, 300);
        var (success, levelUp) = (Screen<ExploreSuccessPopup>(), Screen<LevelUpScreen>());
        success.Show();
        Frame(30);
        Strike(Key.F);
        Until(() => levelUp.CanContinue, "The new levels");
        Assert.Equal("New skill: second gear slot\nNew skill: bigger bag\nNew skill: second quick item", levelUp.Info);
        Strike(Key.Enter);
        Until(() => success.FinalButton.Active, "The last button");

        // Each new skill is shown only once.
        Pass(1);
        Levels.AddXPDirect(1400 - Levels.CurrentXP);
        Until(() => levelUp.CanContinue, "One more level");
        Assert.Equal("New skill: faster dash", levelUp.Info);
    }

    [Theory]
    [InlineData("smg", "To the stash")]
    [InlineData("keycard", "To the stash. Keycard: new map")]
    public void Who_has_carried_out_a_keycard_reads_that_it_opens_a_map(string carried, string destination)
    {
        StartSafeRaid("desert");
        Carry(carried);
        Board();
        var success = Screen<ExploreSuccessPopup>();
        success.Show();
        Until(() => success.FinalButton.Active, "The end of the counting");
        success.Continue();
        Frame(30);
        Assert.Equal(destination, success.Node.InChildren<KeptItemsPage>()!.Destination);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_has_made_room_in_a_full_stash_goes_home_with_what_he_has_put_on_and_reads_no_more_of_what_he_has_scrapped(bool putsOn)
    {
        StartSafeRaid("desert");
        var stash = PlayerDataManager.Instance!.Stash;
        for (var pistol = New("pistol"); stash.CanAddItem(pistol); pistol = New("pistol")) stash.Keep([pistol]);
        Carry("arc_gun");
        Board();
        var (success, room) = (Screen<ExploreSuccessPopup>(), UIManager.Instance!.GetScreen(ScreenType.StashScreen)!);
        success.Show();
        Until(() =>
        {
            if (success.FinalButton.Active && Clock.Frame % 30 == 0) success.Continue();
            return room.IsOpen;
        }, "The question what to do with it");
        Frame(2);
        Assert.Single(stash.Overflow.InventoryItems);
        Assert.Equal("Stash full: make room next", success.Node.InChildren<KeptItemsPage>()!.Destination);
        Assert.DoesNotContain(room.Node.AllInChildren<JuicyButton>(), static way => way is not TabControllerButton && way.Icon == Icon.Outfit);
        var (old, weapon) = (Worn(), putsOn ? "arc_gun" : Worn());
        if (putsOn) InventoryHandler.Instance!.Equip(Scenes.FindAll<InventoryItemView>().Single(static tile => tile.Config.ItemId == "arc_gun"));
        Frame(2);
        Assert.Equal(putsOn ? old : "arc_gun", ItemConfigs.ConfigOf(Assert.Single(stash.Overflow.InventoryItems))!.ItemId);

        Scenes.FindAll<StashViewNoSpace>().Single().SellItems();
        Frame(2);
        Assert.DoesNotContain(room.Node.AllInChildren<JuicyButton>(), static way => way.Caption == "Open backpack");
        room.Hide();
        Until(() => IsAtHome, "The way home");
        Assert.Equal((weapon, false), (Worn(), success.IsOpen));

        static string Worn() => ItemConfigs.ConfigOf(PlayerDataManager.Worn(EquipmentSlotType.Weapon))!.ItemId;

        static InventoryItem New(string id) => Item(id) with { InstanceId = ItemIdGenerator.Next() };
    }

    [Theory]
    [InlineData(0, 0, "At level 2", "New skill: second gear slot")]
    [InlineData(20_000, 0, "At a rating of 100", "Rank: Silver")]
    [InlineData(20_000, 2000, "At 100 points", "Battle pass: step 2")]
    public void There_is_always_something_to_play_for(int xp, int rating, string when, string what)
    {
        StartSafeRaid();
        Levels.AddXPDirect(xp);
        MainThread.Forget(SocialManager.Instance!.Rating.AddOrRemoveELO(rating), "Rating");
        Frame(10);
        Assert.Equal((when, what), Screen<ExploreSuccessPopup>().ScreenLevelUp.Sum().Next);
    }

    [Fact]
    public void Who_leaves_while_experience_is_counted_keeps_the_rest_and_is_paid_nothing_twice()
    {
        StartSafeRaid();
        Earn(120, 30);
        Screen<ExploreSuccessPopup>().Show();
        Until(() => Levels.CurrentXP > 0, "The first line");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Pass(1);
        Assert.Equal((120, 30, false), (Levels.CurrentXP, Levels.GetTotalXpBonus(), Screen<ExploreSuccessPopup>().IsOpen));
    }

    [Theory]
    [InlineData(5, 4, true)]
    [InlineData(4, 4, false)]   // the rival is listed first
    public void A_deathmatch_ends_on_the_screen_that_the_scores_call_for_and_not_with_a_death(int own, int rival, bool hasWon)
    {
        StartSafeRaid("arena");
        var scores = Q.FV.Heap.List(Q.FV.Global.ListDeathmatchScores);
        scores.Clear();
        scores.Add(new() { TeamId = MyTeam + 1, Score = rival });
        scores.Add(new() { TeamId = MyTeam, Score = own });
        Q.FV.Ref<Health>(Q.Me).IsDead = true;
        Frame();
        Assert.False(RaidEndManager.Instance!.IsOver);

        Q.FV.Global.Playing = false;
        Frame(2);
        Assert.Equal((hasWon, !hasWon), (Screen<ExploreSuccessPopup>().IsOpen, Screen<HUDGameOver>().IsOpen));
    }

    [Fact]
    public void More_loot_than_a_backpack_holds_gets_a_finer_grid_without_overlaps()
    {
        var shelf = new TilePacker([(2, 2), (2, 2), (3, 1), (3, 1), (1, 1), (1, 1)]);
        Assert.Equal((6, 4), (shelf.Columns, shelf.Rows));
        foreach (var place in shelf.Places) Assert.Single(shelf.Places, other => other.Contains(place.Centre));
    }

    /// <summary>Takes the player out of the raid, without the experience that this pays.</summary>
    private void Board()
    {
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        Frame();
        Levels.CleanBonus();
    }

    private static void Earn(params int[] lines)
    {
        foreach (var xp in lines) Levels.AddXpBonus($"line {xp}", XPType.Kills, xp);
    }
}
