using System.Text.Json.Nodes;
using Draskel.Publisher;

namespace Draskel.Client.Tests;

/// <summary>What a raid's start and end cost and bring. The tests raise events themselves where a corrected prediction would.</summary>
public sealed class RaidFlowTests : PlayedTest
{
    private static int Gold => ResourceManager.Instance!.Gold.Amount;
    private static int Rating => SocialManager.Instance!.Rating.Elo;

    [Fact]
    public void A_boarding_pays_once_and_only_when_it_is_true()
    {
        StartRaid("desert");
        MissionManager.Instance!.CleanAllMissions();   // one of them pays for boarding, too
        Q.FP.Ref<PlayerLink>(Q.Me).Gold = 70;
        var before = Gold;

        SimulationEvents.Show(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me });
        Frame();
        Assert.Equal((before, 0), (Gold, Rating));

        Board();
        Frame();
        Assert.Equal((before + 70, 20), (Gold, Rating));
        Assert.Equal(new(1, 1, 1), PlayerStatisticsManager.Instance!.LocalPlayersGameStatistics);

        var report = Assert.Single(Reports("Raid_Succeed"));
        var exit = GameManager.Instance!.PlayData.ScoreStreakActions[1].Score;
        Assert.Equal((70, exit, 100f),
            ((int)report["gold_collected"]!, (int)report["Draskel_target_kills"]!, (float)report["HP_draskeled_%"]!));
    }

    /// <summary>A player whose game is closed or crashes on the success screen has what he would have after "Continue".</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void What_the_helicopter_took_is_at_home_and_saved_before_anybody_presses_continue(bool hasContinued)
    {
        StartRaid("desert");
        SocialManager.Instance!.Rating.AddOrRemoveELO(-1000);
        var (things, gold) = (PlayerDataManager.Instance!.Stash.Items.Count, Gold);
        foreach (var id in new[] { "lmg", "smg", "ring", "keycard" })
        {
            var item = ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
            Assert.True(Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref item));
        }
        Q.FP.Ref<PlayerLink>(Q.Me).Gold = 70;
        LevelManager.Instance!.AddXpBonus("fight", XPType.Kills, 500);

        Board();
        Frame(10);

        // Reloading is like a restart of the program: nothing more of the raid is saved.
        if (hasContinued) GameManager.Instance!.ExtractLocalPlayer();
        else InitializationManager.Instance!.ReloadGame(save: false);
        Frame();
        Until(() => IsAtHome, "The way home");
        Assert.Equal((things + 3, true, 20), (PlayerDataManager.Instance!.Stash.Items.Count, Gold > gold + 70, Rating));
        Assert.False(GameManager.Instance!.IsWorldLock("apo"));

        // The end screen, which counts the raid's experience points, was skipped. The points still wait to be counted, or the restart has paid them.
        var levels = LevelManager.Instance!;
        if (hasContinued) Assert.True(levels.GetTotalXpBonus() >= 500);
        else Until(() => levels.CurrentXP >= 500 && levels.GetTotalXpBonus() == 0, "What the end screen would have paid");
    }

    [Fact]
    public void A_crash_in_the_middle_of_a_raid_costs_no_experience()
    {
        StartRaid("desert");
        LevelManager.Instance!.AddXpBonus("fight", XPType.Kills, 500);
        Frame(64 * 11);
        InitializationManager.Instance!.ReloadGame(save: false);
        Frame();
        Until(() => IsAtHome && UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen, "The news of his raid's end");
        UIManager.Instance!.HideAll();
        Until(static () => LevelManager.Instance!.CurrentXP >= 500, "What he had won before");
    }

    [Fact]
    public void Who_leaves_without_the_helicopter_leaves_everything_but_his_outfit_and_can_buy_back_what_he_wore()
    {
        StartRaid("desert");
        var (before, belongings) = (new LoadoutInfo(Q.Me, Q.FP), PlayerDataManager.Instance!.Belongings);
        var lmg = ItemConfigs.Make(GameAssets.Find<ItemConfig>("lmg"));
        Assert.True(Q.FP.Ref<Inventory>(Q.Me).AddWhole(Q.FP, ref lmg));
        Assert.Empty(belongings.LostLoadouts.All);

        MultiplayerManager.Instance!.OnDisconnectClick();
        Until(() => IsAtHome, "The way home");

        var after = new LoadoutInfo(Q.Me, Q.FP);
        Assert.Equal((before.Outfit.Config, true), (after.Outfit.Config, after.Armor.IsNull()));
        Assert.DoesNotContain(lmg.Config, belongings.Stash.Items.Concat(after.Items).Select(item => item.Config));

        var lost = Assert.Single(belongings.LostLoadouts.All);
        Assert.True(belongings.LostLoadouts.TryRetrieve(lost, _ => true));
        Assert.False(belongings.LostLoadouts.TryRetrieve(lost, _ => true));
        Frame(10);
        Assert.Equal(before.Gear.Select(static item => item.Config), new LoadoutInfo(Q.Me, Q.FP).Gear.Select(static item => item.Config));
    }

    /// <summary>Only a raid that is played to its end counts as a search for the keycard. Otherwise, players could gain by leaving at once again and again.</summary>
    [Theory]
    [InlineData(RaidEnd.Won, 1, 1, 0, 0, 1, true)]
    [InlineData(RaidEnd.Fallen, 1, 0, 1, 3, 1, false)]
    [InlineData(RaidEnd.Left, 1, 0, 0, 3, 0, false)]
    [InlineData(RaidEnd.CalledOff, 0, 0, 0, 2, 0, true)]
    public void Each_end_is_told_once_and_counts_for_what_it_is(
        RaidEnd end, int played, int completed, int deaths, int falls, int searches, bool hasKit)
    {
        StartAtHome();
        GameManager.Instance!.UnlockWorld("apo");
        StartRaid("apo");
        var game = GameManager.Instance;
        var belongings = PlayerDataManager.Instance!.Belongings;
        var told = new List<RaidEnd>();
        for (var i = 0; i < 2; i++) game.CountFall("apo", hasFallen: true);
        var weapon = new LoadoutInfo(Q.Me, Q.FV).Weapon.Config;
        var atHome = belongings.Stash.Items.Count(item => item.Config == weapon);
        RaidEndManager.OnOver.Subscribe(this, raid => told.Add(raid.End));
        if (end == RaidEnd.Won) Board();
        else if (end == RaidEnd.Fallen) Q.FP.Ref<Health>(Q.Me).IsDead = true;
        else if (end == RaidEnd.CalledOff) RaidEndManager.Instance!.CallOff("Somebody has tripped over the cable.");
        Frame();
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(() => IsAtHome, "The way home");

        Assert.Equal([end], told);
        var statistics = PlayerStatisticsManager.Instance!;
        Assert.Equal((played, completed, deaths), (statistics.LocalPlayersGameStatistics.RaidPlayed,
            statistics.LocalPlayersGameStatistics.RaidCompleted, statistics.LocalPlayersCurrentRaidStatistics.Deaths));
        var map = SaveManager.SaveObject.Save["lockWorld"]!.AsArray().Single(static map => (string?)map!["idWorld"] == "apo")!;
        Assert.Equal((end == RaidEnd.Won ? 0 : falls, searches), ((int)map["falls"]!, (int)map["searches"]!));
        Assert.Equal(hasKit ? 1 : 0, belongings.Stash.Items.Concat(new LoadoutInfo(Q.Me, Q.FV).Items).Count(item => item.Config == weapon) - atHome);
        Assert.Equal(hasKit ? 0 : 1, belongings.LostLoadouts.All.Count());
    }

    [Theory]
    [InlineData(50, true, false, true, 40)]
    [InlineData(4, true, false, true, 0)]
    [InlineData(0, true, false, true, 0)]      // nothing to lose, and nothing shown
    [InlineData(50, false, false, true, 50)]   // enemies cost no rating
    [InlineData(50, true, true, true, 50)]     // the player gets up again
    [InlineData(50, true, false, false, 50)]   // a wrong prediction
    public void A_death_costs_rating_once_when_a_player_caused_it(int before, bool byPlayer, bool hasDefibrillator, bool isTrue, int after)
    {
        StartRaid("desert");
        SocialManager.Instance!.Rating.AddOrRemoveELO(before);
        var killer = byPlayer ? Q.Players.First(other => other != Q.Me) : EntityHandle.None;

        var killed = new EventKilled { Character = Q.Me, Killer = killer, HasActiveDefibrillator = hasDefibrillator };
        if (isTrue)
        {
            ref var health = ref Q.FP.Ref<Health>(Q.Me);
            health.IsDead = true;
            health.IsReviving = hasDefibrillator;
            health.ReviveTimer = 1;
            Q.FP.Ref<PlayerCharacter>(Q.Me).LastDamageSource = killer;
            SimulationEvents.Raise(killed);
        }
        else SimulationEvents.Show(killed);
        Frame(2);

        Assert.Equal(after, Rating);
        Assert.Equal(isTrue && !hasDefibrillator ? 1 : 0, Reports("Raid_Failed").Length);

        var over = UIManager.Instance!.GetScreen<HUDGameOver>()!;
        over.Show();
        Frame(2);
        Assert.Equal(after < before, over.EloText.Rectangle.Active);
        if (after < before) Assert.Equal($"{after - before} ELO", over.EloText.Value);
    }

    [Fact]
    public void A_raid_is_filled_once_however_often_the_leader_is_asked()
    {
        StartRaid();
        var boxes = Q.FP.Count<Container>();
        SimulationEvents.Raise(new EventRequestGenerationCommandRequired { Leader = Q.FP.Global.Leader });
        Frame(60);
        Assert.Equal(boxes, Q.FP.Count<Container>());
        Assert.Single(Reports("Raid_Started"));
    }

    [Fact]
    public void Only_true_finds_and_fallen_fighters_count()
    {
        StartRaid("desert");
        var rifle = Taken("rifle");
        SimulationEvents.Show(rifle);
        SimulationEvents.Raise(rifle);
        SimulationEvents.Raise(Taken("coin"));
        foreach (var victim in new[] { Q.FP.Create(AssetGuid.Of("enemy_zombie")), Q.FP.Create(AssetGuid.Of("pot")) })
            SimulationEvents.Raise(new EventKilled { Character = victim, Killer = Q.Me });

        Board();
        Assert.Equal(1, (int)Assert.Single(Reports("Raid_Succeed"))["nb_items_looted"]!);
        Assert.Equal("rifle", (string?)Assert.Single(Reports("Raid_Item_Looted"))["item_name"]);
        Assert.Equal(1, PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics.Kills);

        static EventOnPickablePickedUp Taken(string item) =>
            new() { Picker = Q.Me, Pickable = new() { InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>(item)) } };
    }

    [Fact]
    public void Neither_waves_nor_the_raids_time_go_on_while_a_lone_player_has_stopped_it()
    {
        StartRaid("desert");
        Q.FP.Global.TimeSpentInRaid = 130;
        Frame();
        UIManager.Instance!.ShowPopup<SettingsScreen>();

        // The raid stops some ticks after the screen has opened.
        Frame(64 * 10);
        var before = Q.FP.Count<Enemy>();
        Frame(64 * 80);
        Assert.Equal(before, Q.FP.Count<Enemy>());

        Board();
        Assert.InRange(PlayerStatisticsManager.Instance!.LocalPlayersCurrentRaidStatistics.Duration, 130, 132);
    }

    /// <summary>Does what the raid does when the player boards the helicopter.</summary>
    private void Board()
    {
        Q.FP.Ref<PlayerCharacter>(Q.Me).Extracted = true;
        SimulationEvents.Raise(new EventPlayerCommittedExtraction { PlayerEntity = Q.Me });
        Frame();
    }

    private static JsonObject[] Reports(string name)
    {
        Services.Analytics.Flush();
        return
        [
            .. File.ReadLines(Path.Combine(Files.Folder, "analytics.jsonl")).Select(line => JsonNode.Parse(line)!)
                .Where(line => (string?)line["name"] == name).Select(line => line["properties"]!.AsObject()),
        ];
    }
}
