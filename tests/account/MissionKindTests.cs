/*
 * Tries each kind of mission against a table. A row holds a mission, the deeds to report, and the
 * progress and description expected afterwards; Names turns the rows into test cases, and the test
 * begins the mission, tells the deeds in order and compares. Reflection over the assembly makes
 * sure that no kind lacks a row. Two further tests cover what the table does not: kills that must
 * come close together in time, and goals that were met before the mission began.
 */
namespace Draskel.Accounts.Tests;

public class MissionKindTests
{
    /// <summary>A mission of ten steps. <c>Says</c>: the description that players read. <c>Counts</c>: how many steps are done once the player has done all
    /// these <c>Deeds</c>.</summary>
    private sealed record Row(Mission Mission, string Says, int Counts, params Deed[] Deeds);

    /// <summary>
    /// These ids must stand above Rows, because static fields are set from top to bottom. Below it,
    /// the rows would be built with default ids.
    /// </summary>
    private static readonly AssetGuid Rifle = AssetGuid.Of("rifle"), Bandage = AssetGuid.Of("bandage"), Dog = AssetGuid.Of("enemy_dog");
    private static readonly AssetGuid Brute = AssetGuid.Of("enemy_brute");

    /// <summary>
    /// Every target is 10 and no row gets that far, so no mission is completed by its count before
    /// it is read. Some deeds add nothing. Targets at (1, 1), (1, 1) and (2, 1) make 2, because the
    /// same one counts once. Of the items picked up, the second rifle, the vest and the player's
    /// own sniper are left out, which leaves rifle and smg. Gold counts by amount, 3 + 4 = 7. In a
    /// row, two extractions make 2, a death sets this back to 0, and the next extraction makes 1.
    /// </summary>
    private static readonly Row[] Rows =
    [
        // These missions are about fights.
        new(new MissionKillEnemies { TargetProgress = 10 }, "", 2, new EnemyKilled(Dog), new EnemyKilled(Brute), new EnemyKilledByBarrel()),
        new(new MissionKillEnemies { TargetProgress = 10, EnemyToKill = Dog }, "", 1, new EnemyKilled(Dog), new EnemyKilled(Brute)),
        new(new MissionKillEnemies { TargetProgress = 10, WeaponTypeToUse = WeaponType.Ballistic }, "", 1, new EnemyKilled(Dog)),
        new(new MissionKillEnemies { TargetProgress = 10, WeaponTypeToUse = WeaponType.Sniper }, "", 0, new EnemyKilled(Dog)),
        new(new MissionKillEnemies { TargetProgress = 10, WeaponToUse = Rifle }, "", 1, new EnemyKilled(Dog)),
        new(new MissionKillEnemies { TargetProgress = 10, WeaponToUse = AssetGuid.Of("smg") }, "", 0, new EnemyKilled(Dog)),
        new(new MissionKillEnemiesTimer { TargetProgress = 10 }, "", 2, new EnemyKilled(Dog), new EnemyKilled(Dog)),
        new(new MissionKillEnemiesWithWeapon { TargetProgress = 10, EnemyToKill = Dog }, "", 1, new EnemyKilled(Dog), new EnemyKilled(Brute)),
        new(new MissionKillPracticeTarget { TargetProgress = 10 }, "", 2,
            new TargetDestroyed(new(1, 1)), new TargetDestroyed(new(1, 1)), new TargetDestroyed(new(2, 1)), new EnemyKilled(Dog)),
        new(new MissionKillWithBarrel { TargetProgress = 10 }, "", 1, new EnemyKilledByBarrel(), new EnemyKilled(Dog)),
        new(new MissionDefeatPlayer { TargetProgress = 10 }, "Kill 10 players", 1, new PlayerDefeated(), new EnemyKilled(Dog)),
        new(new MissionRecoverAlly { TargetProgress = 10 }, "Recover Ally 10 times", 2, new AllyRevived(), new AllyRevived()),
        new(new MissionUseDash { TargetProgress = 10 }, "Use Dash 10 times", 1, new Dashed()),

        // These missions are about the rest of a raid, from its start to its end.
        new(new MissionStartRaid { TargetProgress = 10 }, "NO Description", 2, new RaidStarted(1), new RaidStarted(2)),
        new(new MissionPlayWithFriend { TargetProgress = 10 }, "Play 10 games with a friend", 1, new RaidStarted(1), new RaidStarted(2)),
        new(new MissionEndRaid { TargetProgress = 10 }, "End Raid", 2, new Extracted(), new Died(), new Deserted()),
        new(new MissionDraskel { TargetProgress = 10 }, "Extract 10 times ", 3, new Extracted(), new Extracted(), new Died(), new Extracted()),
        new(new MissionDraskel { TargetProgress = 10, InARow = true }, "Extract 10 times in a row", 1,
            new Extracted(), new Extracted(), new Died(), new Extracted()),
        new(new MissionDraskel { TargetProgress = 10, InARow = true }, "Extract 10 times in a row", 0, new Extracted(), new Deserted()),
        new(new MissionCallDraskel { TargetProgress = 10 }, "", 1, new HelicopterCalled(), new Extracted()),
        new(new MissionWaitDraskel { TargetProgress = 10 }, "", 1, new TimeRanOut()),
        new(new MissionGetGoldExtract { TargetProgress = 10 }, "", 1, new ScoreReached()),
        new(new MissionMoveTo { TargetProgress = 10 }, "Move to", 0, new Dashed(), new RaidStarted(1)),
        new(new MissionOpenCrate { TargetProgress = 10 }, "", 3,
            new CrateOpened(CrateType.Big), new CrateOpened(CrateType.Solo), new CrateOpened(CrateType.DropPod)),
        new(new MissionOpenCrate { TargetProgress = 10, TypeContainer = CrateType.Solo }, "", 1,
            new CrateOpened(CrateType.Big), new CrateOpened(CrateType.Solo), new CrateOpened(CrateType.DropPod)),

        // These missions are about gold and items.
        new(new MissionCollectGold { TargetProgress = 10 }, "Collect 10 gold", 7, new GoldPickedUp(3), new GoldPickedUp(4)),
        new(new MissionPickUpItem { TargetProgress = 10, ItemType = ItemType.Weapon }, "Pick up 10 Weapon", 2,
            Taken("rifle"), Taken("rifle"), Taken("smg"), Taken("vest"), Taken("sniper", wasOwn: true)),
        new(new MissionPickUpItem { TargetProgress = 10, ItemPickable = Rifle }, "Pick up 10 [rifle]", 1, Taken("smg"), Taken("rifle")),
        new(new MissionBuyShopItem { TargetProgress = 10 }, "Buy 10 items", 2, new ItemBought(ItemType.Armor), new ItemBought(ItemType.Weapon)),
        new(new MissionBuyShopItem { TargetProgress = 10, ItemType = ItemType.Armor }, "Buy 10 Armor", 1,
            new ItemBought(ItemType.Armor), new ItemBought(ItemType.Weapon)),
        new(new MissionUpgradeItem { TargetProgress = 10, ItemType = ItemType.Armor }, "Upgrade 10 Armor", 1,
            new ItemUpgraded(ItemType.Armor), new ItemUpgraded(ItemType.Weapon)),
        new(new MissionUseQuickActionItem { TargetProgress = 10 }, "Use 10 Quick Action items", 1, new QuickItemUsed(Bandage)),
        new(new MissionUseQuickActionItem { TargetProgress = 10, ItemPickable = Bandage }, "Use 10 [bandage]", 1,
            new QuickItemUsed(Bandage), new QuickItemUsed(AssetGuid.Of("pills"))),
        new(new MissionEquipItem { TargetProgress = 10, SlotEquip = [EquipmentSlotType.Armor, EquipmentSlotType.Passive1] }, "NO Description", 2,
            new ItemEquipped(EquipmentSlotType.Armor), new ItemEquipped(EquipmentSlotType.Passive1), new ItemEquipped(EquipmentSlotType.Weapon)),
        new(new MissionDoubleClickItem { TargetProgress = 10 }, "", 1, new ItemAutoTransferred()),
        new(new MissionScrapItem { TargetProgress = 10 }, "Scrap 10 items", 1, new ItemScrapped()),

        // These missions are about levels, and about what players do at home.
        new(new MissionAddFriend { TargetProgress = 10 }, "Add 10 Friends", 1, new FriendAdded()),
        new(new MissionCustomizeCharacter { TargetProgress = 10 }, "Customize your character", 1, new AppearanceChanged()),
        new(new MissionBuildBuilding { TargetProgress = 10, IdToBuild = "HQ_Shop", NameBuilding = "the shop" }, "Build the shop", 1,
            new BuildingOpened("HQ_Shop"), new BuildingOpened("HQ_Command")),
        new(new MissionLevelUpPlayer { TargetProgress = 10 }, "Level up 10 times", 2, new LevelGained(), new LevelGained()),
        new(new MissionReachLevel { TargetProgress = 10, TargetLevel = 4 }, "Play Raids to reach Player Level 4", 0, new LevelGained()),
        new(new MissionUpgradeASkill { TargetProgress = 10 }, "Upgrade 10 skill", 1, new SkillUpgraded("any")),
        new(new MissionSpendCurrency { TargetProgress = 10, CurrencyType = ResourceType.HardCurrency }, "Spend 10 Gems", 4,
            new MoneySpent(ResourceType.HardCurrency, 4), new MoneySpent(ResourceType.Gold, 5)),
        new(new MissionCollectRewardBattlePass { TargetProgress = 10 }, "Collect battlePass Reward", 1, new RewardCollected("RewardBP_Gold_100")),
        new(new MissionCollectRewardBattlePass { TargetProgress = 10, IdReward = "RewardBP_Gold_100" }, "Collect battlePass Reward", 1,
            new RewardCollected("RewardBP_Gold_100"), new RewardCollected("RewardBP_Gold_300")),
        new(new MissionSelectRaid { TargetProgress = 10, IdSelectRaid = "apo" }, "Select Raid", 1, new RaidSelected("apo"), new RaidSelected("desert")),

        // These missions are about screens and their tabs.
        new(new MissionOpenScreen { TargetProgress = 10, TypeScreen = ScreenType.ShopScreen }, "Open Screen", 1,
            new ScreenOpened(ScreenType.ShopScreen), new ScreenOpened(ScreenType.StashScreen), new ScreenClosed(ScreenType.ShopScreen)),
        new(new MissionCloseScreen { TargetProgress = 10, TypeScreen = ScreenType.ShopScreen }, "Close Screen", 1,
            new ScreenOpened(ScreenType.ShopScreen), new ScreenClosed(ScreenType.ShopScreen)),
        new(new MissionCloseLoadout { TargetProgress = 10 }, "Close the loadout", 1,
            new ScreenClosed(ScreenType.StashScreen), new ScreenClosed(ScreenType.ShopScreen)),
        new(new MissionCloseShopUI { TargetProgress = 10 }, "No Description", 1, new ScreenClosed(ScreenType.StashScreen), new ScreenClosed(ScreenType.ShopScreen)),
        new(new MissionOpenTab { TargetProgress = 10, TabType = ItemType.Armor }, "NO Description", 1, new TabChosen(ItemType.Armor), new TabChosen(ItemType.Weapon)),
    ];

    /// <summary>
    /// xUnit makes a new instance of the class for each case, so each has its own player. Level 3
    /// is just below the 4 that the row of MissionReachLevel wants, and just enough for the goal
    /// that is met already. Telling LevelGained does not raise the level, so that row stays at 0.
    /// </summary>
    private readonly HomePlayer _player = new(level: 3);

    public MissionKindTests()
    {
        // Missions ask this for the weapon in hand, and here it is a rifle for all kills. So a
        // kill counts for Ballistic and for the rifle itself, but not for Sniper or smg.
        _player.Missions.Weapon = () => _player.Rules.Assets.Find<WeaponConfig>("rifle");
        // The brackets show in the expected texts that the name came from here, as in "Use 10
        // [bandage]". An id without an item would throw.
        _player.Missions.NameOf = item => $"[{_player.Rules.Assets.Find<ItemConfig>(item)!.Name}]";
    }

    /// <summary>
    /// Only a name and a number are passed, which the test runner can write down and list as
    /// separate cases. The index leads back to the row, since several rows share one kind.
    /// </summary>
    public static TheoryData<string, int> Names => [.. Rows.Select((row, index) => (row.Mission.GetType().Name, index))];

    [Theory]
    [MemberData(nameof(Names))]
    public void A_mission_counts_its_own_deeds_and_says_what_it_wants(string kind, int index)
    {
        // The kind is there only to be read in the name of the case. The discard counts as a use
        // of the parameter.
        _ = kind;
        var row = Rows[index];
        var mission = _player.Begin(row.Mission);
        // The order matters: for extractions in a row, a death undoes what came before it.
        foreach (var deed in row.Deeds) _player.Missions.Tell(deed);
        Assert.Equal((row.Counts, row.Says), (mission.CurrentProgress, mission.GetDescription()));
    }

    [Fact]
    public void Every_kind_of_mission_is_in_the_table()
    {
        // A new class derived from Mission fails here until it has a row. Abstract ones are left
        // out, as they cannot be begun.
        var kinds = typeof(Mission).Assembly.GetTypes().Where(type => type.IsAssignableTo(typeof(Mission)) && !type.IsAbstract);
        // Several rows can test the same kind, hence Distinct. Both sides are sorted, so the rows
        // may stand in any order.
        Assert.Equal(kinds.Select(kind => kind.Name).Order(), Rows.Select(row => row.Mission.GetType().Name).Distinct().Order());
    }

    /// <summary>The player kills four enemies, with pauses of <c>first</c>, <c>second</c> and again <c>first</c> seconds. Two kills within three seconds are
    /// one step of the mission.</summary>
    [Theory]
    [InlineData(1, 1, 2)]
    [InlineData(4, 2, 1)]   // the first comes too early for the second, with which a new time begins
    [InlineData(4, 4, 0)]
    public void Kills_count_together_only_within_their_time(int first, int second, int steps)
    {
        // Pauses 1, 1 put the kills at seconds 0, 1, 2 and 3, which makes two pairs; a kill serves
        // in one pair only, or there would be three steps. Pauses 4, 2 put them at 0, 4, 6 and 10,
        // and only 4 and 6 are near enough. Pauses 4, 4 leave no two within three seconds.
        var mission = _player.Begin(new MissionKillEnemiesTimer { TargetProgress = 10, CountKillTarget = 2 });
        foreach (var pause in new[] { 0, first, second, first })
        {
            _player.Wait(pause);
            _player.Missions.Tell(new EnemyKilled(Dog));
        }

        Assert.Equal(steps, mission.CurrentProgress);
    }

    [Fact]
    public void A_goal_that_is_met_already_is_done_at_once()
    {
        // The shop is opened before its mission begins, so that mission cannot learn of it from a
        // deed.
        _player.Open(Buildings.BuildingShopId);
        // No deed is told. The level must be looked at when the mission begins, and without
        // rewards to collect it goes straight on to Ended.
        Assert.Equal(Mission.MissionState.Ended, _player.Begin(new MissionReachLevel { TargetLevel = 3 }).State);
        Assert.Equal(Mission.MissionState.Ended, _player.Begin(new MissionBuildBuilding { IdToBuild = Buildings.BuildingShopId }).State);
    }

    /// <summary>
    /// The type is looked up in the game data, so a row cannot claim a wrong one. A name that is
    /// not there throws while Rows is being built, and then the whole class fails.
    /// </summary>
    private static ItemPickedUp Taken(string name, bool wasOwn = false) =>
        new(AssetGuid.Of(name), GameData.Assets.Find<ItemConfig>(name)!.ItemType, wasOwn);
}
