/*
 * Tests how players and bots come into a raid, and who may come back into it. Join hands over a
 * player's data, and a step or Play makes the character, whose seat, kit, health and place are
 * then read from the frame. Joining an occupied slot again stands for a reconnect, while Leave
 * gives the slot up first. Much depends on the moment: coming before the raid is made, before it
 * begins or after its start can give different results. Bots fill the seats left over once the
 * raid asks for its content.
 */
namespace Draskel.Simulation.Tests;

public sealed class SpawningTests
{
    /// <summary>
    /// The instance ids run on from the worn things to the backpack: 1 to 3 for the rifle, the suit
    /// and the bandage, and 4 for the pistol. Filling a slot raises an event, but
    /// EventWeaponEquipped must not come, although it does when a bot is armed.
    /// </summary>
    [Fact]
    public void A_player_comes_as_he_left_home_and_nobody_hears_him_dress()
    {
        using var raid = Arena.WithDesignersData();
        raid.Join("ann", player =>
        {
            player.Weapon = Arena.Item("rifle");
            player.Armor = Arena.Item("dash_suit");
            player.QuickAction2 = Arena.Item("bandage");
            player.Backpack.Add(Arena.Item("pistol"));
            player.HairStyleIndex = 4;
            player.StatsUpgrade.HealthModifier = 10;
        }).Step();

        var (frame, ann) = (raid.Frame, raid.Character("ann"));
        var worn = raid.Raised<EventInventoryItemAddedToSlot>().ToArray();
        Assert.Equal([EquipmentSlotType.Weapon, EquipmentSlotType.Armor, EquipmentSlotType.Action2], worn.Select(raised => raised.Slot));
        Assert.Equal([1, 2, 3, 4], worn.Select(raised => raised.InventoryItem).Concat(raid.ItemsOf(ann)).Select(item => item.InstanceId));
        Assert.Empty(raid.Raised<EventWeaponEquipped>());
        Assert.Equal(4, frame.Ref<PlayerCharacter>(ann).HairStyleIndex);
        var suit = frame.FindAsset<ArmorConfig>("dash_suit")!;
        // The plain 100, the upgrade of 10 and the bonus of the suit add up, so the player starts
        // with full health after dressing and not before.
        Assert.Equal(110 + suit.BonusHealthPoints, frame.Ref<Health>(ann).CurrentValue);
        // MaxCharges leaves out the charges that the suit gives, so they are added here.
        Assert.Equal(frame.Ref<Dash>(ann).MaxCharges + suit.BonusDashCharges, frame.Ref<Dash>(ann).CurrentCharges);
    }

    [Fact]
    public void Players_without_an_id_get_seats_of_their_own()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        raid.Join("").Join("").Join("cleo").Step();
        // Three joins must give three links. The seats fill up two to a team, hence 0, 0 and 1.
        Assert.Equal([0, 0, 1], raid.All<PlayerLink>().Select(raid.TeamOf));
    }

    /// <summary>Odd names are replaced, since a player's name is shown on every machine.</summary>
    [Theory]
    [InlineData("Cleo_of Rome 2", "Cleo_of Rome 2")]
    [InlineData("Cleo  2 ", "Cleo  2 ")]    // an old name
    [InlineData("<size=1e9>W", "Player 1")]
    [InlineData("Zoë_", "Player 1")]
    [InlineData("Ann", "Player 1")]
    [InlineData("    ", "Player 1")]
    [InlineData("Somebody with a long name", "Player 1")]
    public void Others_see_a_name_that_the_server_would_allow(string said, string seen)
    {
        // Only the shown name is replaced and the id stays, so the character can still be found as
        // ann. The number in the new name is one more than the slot, which is 0.
        using var raid = new Arena().Join("ann", player => player.Username = said).Step();
        Assert.Equal(seen, raid.Frame.Ref<PlayerLink>(raid.Character("ann")).Username.ToString());
    }

    /// <summary>
    /// Seat 0 is ann's. With one player expected, three bots take the seats 1 to 3, in the teams 0,
    /// 1 and 1. With two expected, a fourth bot takes seat 4, in team 2. In solo mode no bot comes,
    /// and the lists below are empty.
    /// </summary>
    [Theory]
    [InlineData(1, false, 3)]
    [InlineData(2, false, 4)]   // one more for the player who never comes
    [InlineData(1, true, 0)]
    public void Bots_take_the_places_that_are_left(int expected, bool solo, int bots)
    {
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (expected, 3, solo));
        // The request for the raid's content ends the wait for players, and the bots are there one
        // step later.
        raid.Join("ann").TicksUntil<EventRequestGenerationCommandRequired>();

        // The range leaves out the first link, which is ann's.
        var links = raid.Step().All<PlayerLink>()[1..].Select(bot => raid.Frame.Ref<PlayerLink>(bot)).ToArray();
        Assert.Equal(Enumerable.Range(0, bots).Select(bot => $"Bot_{bot}"), links.Select(link => link.UserId.ToString()));
        Assert.Equal(Enumerable.Range(1, bots).Select(seat => seat / 2), links.Select(link => (int)link.TeamId));
        Assert.All(links, link => Assert.Contains(link.Username.ToString(), (string[])["Ada", "Ben"]));

        // There are only two names, so a third bot has to share one.
        Assert.Equal(Math.Min(bots, 2), links.Select(link => link.Username.ToString()).Distinct().Count());
    }

    /// <summary>Nobody knows how many friends will come into a room, so bots take no seat before the time is up.</summary>
    [Theory]
    [InlineData(120, 0)]
    [InlineData(14 * 60, 0)]
    public void A_room_for_friends_waits_for_them(int ticks, int bobsTeam)
    {
        // The count of -1 leaves open how many players will come. The raid runs for sixty ticks
        // before ann joins, and for 120 or 840 more before bob does. In both cases the seat beside
        // her must still be free for him.
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (-1, 9, false));
        raid.BeforeItBegins().Step(60).Join("ann").Step(ticks).Join("bob", player => player.Teammates.Add("ann")).Step();
        Assert.Equal((0, bobsTeam), (raid.TeamOf(raid.Character("ann")), raid.TeamOf(raid.Character("bob"))));
        Assert.Equal(2, raid.All<PlayerLink>().Length);

        raid.TicksUntil<EventRequestGenerationCommandRequired>();
        // Two players and six bots make 8, although MaxBots would allow nine bots.
        Assert.Equal(8, raid.Step().All<PlayerLink>().Length);
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        // Both players answer in both rounds. The bots send nothing, and this must not hold up the
        // start.
        foreach (var command in new Command[] { new ReadyToStartCommand(), new ReadyToStartVerificationCommand() })
            raid.Send(0, command).Send(1, command).Step(2);
        Assert.True(raid.Global.Playing);
    }

    [Fact]
    public void A_mate_who_comes_after_the_bots_gets_his_seat_back()
    {
        using var raid = new Arena(config => (config.PlayerCount, config.MaxBots, config.SoloMode) = (2, 2, false));
        raid.Join("ann", player => player.Teammates.Add("bob")).TicksUntil<EventRequestGenerationCommandRequired>();
        // One of two expected players has come, so there are three bots: the two allowed and one
        // for the absent player. When mal replaces one of them, the count stays at 4.
        raid.Step().Join("mal", player => player.Teammates.Add("ann")).Step();
        Assert.Equal(4, raid.All<PlayerLink>().Length);    // a bot has made room for him

        // Another bot gives way to bob. The player whom ann has named gets the seat beside her,
        // and mal does not, though he names her.
        raid.Join("bob", player => player.Teammates.Add("ann")).Step();
        Assert.Equal(4, raid.All<PlayerLink>().Length);
        Assert.Equal((0, 0), (raid.TeamOf(raid.Character("ann")), raid.TeamOf(raid.Character("bob"))));
        Assert.NotEqual(0, raid.TeamOf(raid.Character("mal")));
    }

    /// <summary>Ann's connection breaks, or she leaves, and then she comes back.</summary>
    [Theory]
    [InlineData("lost the line", true, 40)]
    [InlineData("lost the line and died", true, 0)]
    [InlineData("left", false, 0)]
    [InlineData("left before the raid was made", true, 100)]
    public void Nobody_lives_twice(string what, bool hasCharacter, int health)
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 1));
        raid.Join("ann", player => player.Weapon = Arena.Item("sniper")).Join("bob").Step();
        // This case goes without Play: ann leaves and returns while the raid is not yet made, so
        // she gets a character after all, with full health.
        if (what == "left before the raid was made") raid.Leave(0).Step(2).Join(0, "ann").Step();
        else raid.Play(slots: 2);

        // This is read after the early return, so the handle belongs to the character that the
        // next join must leave alone.
        var before = raid.Character("ann");
        if (what == "lost the line") raid.Frame.Ref<Health>(before).CurrentValue = 40;
        if (what == "lost the line and died") raid.Strike(before);
        if (what == "left") raid.Leave(0).Step(2);
        // When only the line was lost, there was no Leave, and this join finds the old character
        // in the frame. The handle and the health must both stay: a value of 100 instead of 40 or
        // 0 would mean that reconnecting heals or revives.
        raid.Join(0, "ann", player => player.Weapon = Arena.Item("smg")).Step();
        Assert.Equal(hasCharacter, !raid.Character("ann").IsNone);
        // Once ann has left a running raid, only bob's link remains.
        Assert.Equal(hasCharacter ? 2 : 1, raid.All<PlayerLink>().Length);
        if (hasCharacter) Assert.Equal((before, health), (raid.Character("ann"), raid.Frame.Ref<Health>(before).CurrentValue));
    }

    /// <summary>Whether a player only watches the raid. The relay asks this, since a spectator has no say and keeps no raid running.</summary>
    [Theory]
    [InlineData("plays", false)]
    [InlineData("has died", true)]
    [InlineData("has died in an arena", false)]
    [InlineData("gets up again", false)]
    [InlineData("is aboard", true)]
    [InlineData("has left and looks in again", true)]
    [InlineData("left before the raid was made", false)]
    public void A_raid_is_over_for_whom_nothing_can_happen_there_any_more(string what, bool isOver)
    {
        using var raid = Arena.WithDesignersData(config =>
        {
            config.PlayerCount = 2;
            config.TeamSize = 1;
            // The wording of the case sets up the raid. In a deathmatch a dead player gets a new
            // character, so death does not make him a spectator.
            if (what.EndsWith("arena", StringComparison.Ordinal)) config.GameModeCode = GameMode.Deathmatch;
        });
        raid.Join("ann").Join("bob").Step();
        if (what == "left before the raid was made") raid.Leave(0).Step(2);
        else raid.Play(slots: 2);

        var ann = raid.Character("ann");
        if (what.StartsWith("has died", StringComparison.Ordinal) || what == "gets up again") raid.Strike(ann);
        // The strike has to come first, as this flag stands for a fallen character who is being
        // brought back. While it is set, the raid is not over for her.
        if (what == "gets up again") raid.Frame.Ref<Health>(ann).IsReviving = true;
        if (what == "is aboard") raid.Frame.Ref<PlayerCharacter>(ann).Extracted = true;
        if (what == "has left and looks in again") raid.Leave(0).Step(2).Join(0, "ann").Step();
        // The answer for bob must be false in each case, whatever has become of ann. A newly made
        // system is asked, so the answer has to come from the frame and not from anything the
        // running system remembers.
        Assert.Equal([isOver, false], new[] { 0, 1 }.Select(slot => new PlayerSpawnSystem().IsOver(raid.Frame, PlayerHandle.OfSlot(slot))));
    }

    [Fact]
    public void Who_fights_on_after_a_death_in_a_match_can_be_helped_up_again()
    {
        using var match = Arena.WithDesignersData(config => (config.PlayerCount, config.GameModeCode) = (2, GameMode.Deathmatch));
        match.Join("ann").Join("bob").Play(slots: 2);
        var first = match.Character("ann");
        // The first strike only brings her down, the second kills her, and the step gives her a
        // new character. One strike must bring that one down too instead of killing it, so the
        // earlier death does not count against it.
        match.Strike(first).Strike(first).Step();
        Assert.NotEqual(first, match.Character("ann"));
        Assert.True(match.Strike(match.Character("ann")).Frame.IsDown(match.Character("ann")));
    }

    /// <summary>Ben leaves before the raid begins. He can come back only in its first 90 seconds: otherwise, he could stay away until his mate is in a
    /// fight.</summary>
    [Theory]
    [InlineData(80, true)]
    [InlineData(100, false)]
    public void Who_left_before_the_raid_began_cannot_come_back_at_any_time(int secondsInRaid, bool hasCharacter)
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 2));
        raid.Join("ann").Join("ben").Step().Leave(1).Step(2).Play();
        // The clock is set by hand, ten seconds to either side of the limit, which spares the test
        // from running the raid that long.
        raid.Global.TimeSpentInRaid = secondsInRaid;
        Assert.Equal(hasCharacter, !raid.Join(1, "ben").Step().Character("ben").IsNone);
    }

    /// <summary>Ben's client first sends data that makes no character, so he can only watch the raid. Otherwise, he could hold his character back until his
    /// mate is in a fight.</summary>
    [Theory]
    [InlineData("a body that nobody can steer")]
    [InlineData("nothing that can be read")]
    public void Who_first_says_something_that_makes_no_character_only_looks_on(string said)
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 2));
        raid.Join(0, "ann");
        // Hold puts data into the slot that cannot be read, while the other case sends readable
        // data with a boss for a body. Both come before Play, so the raid begins while ben has no
        // character.
        if (said.StartsWith("nothing", StringComparison.Ordinal)) raid.Hold(1, default);
        else raid.Join(1, "ben", player => player.CharacterPrototype = AssetGuid.Of("boss_juggernaut"));
        raid.Step().Play();
        // This time the data is in order, but it comes after the first attempt was already used
        // up. The system must also report him as a spectator.
        Assert.True(raid.Join(1, "ben").Step().Character("ben").IsNone);
        Assert.True(new PlayerSpawnSystem().IsOver(raid.Frame, PlayerHandle.OfSlot(1)));
    }

    /// <summary>If the first slot's player leaves before he has sent his data, the relay shows him for one tick, so that the lead passes on. That must not make
    /// him a spectator when he returns.</summary>
    [Fact]
    public void Who_has_gone_before_he_said_anything_plays_when_he_is_back()
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 2));
        // Slot 0 holds unreadable data for one tick, as in the test above, but here it is left
        // again and the raid has not begun. So the next data from that slot must still make a
        // character.
        raid.Join(1, "ann").Hold(0, default).Step().Leave(0).Step(2);
        Assert.False(raid.Join(0, "ben").Step().Character("ben").IsNone);
    }

    /// <summary>Bob belongs to ann's team, but joins after the start. By then, ann's score has already opened the team's way out.</summary>
    [Theory]
    [InlineData("fights", -11, 30, 1)]    // right beside a wall
    [InlineData("is dead", -20, 0, 2)]
    [InlineData("has left", -20, 0, 2)]
    public void A_late_mate_comes_to_where_he_can_play_and_get_away(string ann, int x, int z, int exits)
    {
        using var raid = Arena.WithDesignersData(config =>
        {
            // Kills are the score here, and the first mark is 1, so the 2 points added below are
            // enough to open the exit.
            config.ScoreModeCode = ScoreMode.Kill;
            config.KillStreakConfigs.Add(new() { Score = 1, Action = Arena.Ref<AssetRefScoreStreakConfig>("streak_extract") });
        });
        raid.Join("ann").Play();
        var (frame, her, zone) = (raid.Frame, raid.Character("ann"), raid.All<Extraction>()[0]);
        // The exit's entity serves as the interior that ann is in, and only its handle is
        // compared. Beside her, bob must take it over, and at a start of his own he must have
        // none.
        frame.Ref<PlayerLink>(her).Interior = zone;
        raid.Place(her, -11, 30);
        ScoreSystem.AddScore(frame, raid.TeamOf(her), 2);
        if (ann == "is dead") raid.Strike(her);
        if (ann == "has left")
        {
            // With ann gone and her exit closed, the team has no way out left that bob could use.
            frame.Ref<PlayerCharacter>(her).Extracted = true;
            frame.Ref<Extraction>(zone).SetState(frame, zone, ExtractionState.Closed);
        }

        var bob = raid.Join("bob", player => player.Teammates.Add("ann")).Step().Character("bob");
        // The place is next to ann if she fights, and otherwise a start of his own at -20, 0. Half
        // a unit of tolerance leaves room for small shifts.
        Assert.True(FixedVector3.Distance(new(x, 0, z), raid.PositionOf(bob)) < Fixed.Half, $"He comes to {raid.PositionOf(bob)}.");
        Assert.Equal(ann == "fights" ? zone : EntityHandle.None, frame.Ref<PlayerLink>(bob).Interior);
        // While ann fights, bob shares her exit, and otherwise a second one is made for him. The
        // last exit in the list must be Waiting in each case, because the team passed its mark
        // before he came and will not pass it again.
        Assert.Equal(exits, raid.All<Extraction>().Length);
        Assert.Equal(ExtractionState.Waiting, frame.Ref<Extraction>(raid.All<Extraction>()[^1]).State);
    }

    [Fact]
    public void Who_comes_late_begins_far_from_the_living_and_not_from_the_dead()
    {
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (2, 1));
        raid.Join("ann").Join("bob").Play(slots: 2);
        // The body of ann lies at -19, one unit from where cleo must appear, and bob lives at 15,
        // which is 35 units away. If the dead counted, -20 would be too close.
        raid.Place(raid.Character("ann"), -19, 0).Place(raid.Character("bob"), 15, 0).Strike(raid.Character("ann"));
        Assert.Equal(-20, raid.Join("cleo").Step().PositionOf(raid.Character("cleo")).X.RoundToInt());
    }

    [Fact]
    public void No_client_makes_its_player_stronger_than_the_game_allows()
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 3);
        raid.Join("ann", player => player.Teammates.Add("bob")).Join("bob", player => player.Teammates.Add("ann")).Step();
        // Another player joins with bob's id while bob is there. He must not be taken for bob: he
        // gets the id Player_2, after his slot, and a seat in team 1, since ann and bob fill team
        // 0.
        raid.Join("bob", player =>
        {
            player.Teammates.Add("ann");
            player.StatsUpgrade = new() { HealthModifier = 30_000, SpeedModifier = 500, BackpackSlotModifier = 60_000 };
            player.Weapon = Arena.Item("rail_sniper", ItemType.Weapon);
            player.Weapon.Data.Weapon = new() { Level = 60_000, Config = AssetGuid.Of("rail_sniper") };
            player.Backpack.Add(Arena.Item("turret_gun", ItemType.Weapon));
            player.Backpack.Add(Arena.Item("coin") with { StackSize = 999 });
            player.Backpack.Add(Arena.Item("vest") with { StackSize = 900 });
        }).Step();

        // A search for bob's id would find the first bob, so the newcomer is taken as the last
        // link.
        var mal = raid.All<PlayerLink>()[^1];
        Assert.Equal(("Player_2", 1), (raid.Frame.Ref<PlayerLink>(mal).UserId.ToString(), raid.TeamOf(mal)));
        // Values that are too high are cut down rather than refused. The health modifier ends at
        // 10, which makes 110, and the weapon's level falls from 60,000 to 5.
        Assert.Equal(110, raid.Frame.Ref<Health>(mal).CurrentValue);
        Assert.Equal(5, raid.Frame.Ref<WeaponSlot>(mal).WeaponInventoryItem.Data.Weapon.Level);
        // The turret gun and the coins are dropped, while the 900 vests shrink to a single one,
        // which is all that the backpack holds.
        Assert.Equal((AssetGuid.Of("vest"), 1), (Assert.Single(raid.ItemsOf(mal)).Config.Id, raid.ItemsOf(mal)[0].StackSize));

        // A body that no player may have cannot be cut down to something allowed, so no character
        // is made at all.
        raid.Join("dax", player => player.CharacterPrototype = AssetGuid.Of("boss_juggernaut")).Step();
        Assert.True(raid.Character("dax").IsNone);
    }

    [Fact]
    public void Bots_are_dressed_at_the_start_as_their_kind_allows()
    {
        using var raid = Arena.WithDesignersData(config => (config.MaxBots, config.SoloMode) = (1, false));
        var (frame, bot) = (raid.Frame, raid.Join("ann").Play().Character("Bot_0"));

        // Single also shows that ann, who brings no kit, raises none of these events, so the ones
        // below are the bot's as well.
        Assert.Equal(bot, Assert.Single(raid.Raised<EventCosmeticsChanged>()).Character);
        Assert.Equal(
            [EquipmentSlotType.Outfit, EquipmentSlotType.Weapon, EquipmentSlotType.Action1, EquipmentSlotType.Armor],
            raid.Raised<EventInventoryItemAddedToSlot>().Select(raised => raised.Slot));
        // The bot's weapon is drawn at the start, so the test checks its rarity and not which one
        // it is.
        Assert.Equal(Rarity.Common, Assert.Single(raid.Raised<EventWeaponEquipped>()).Weapon.Config.Find(frame)!.Rarity);
        // Armour is put on last, and its bonus lifts health above the plain 100.
        Assert.True(frame.Ref<Health>(bot).CurrentValue > 100);
    }

    /// <summary>
    /// The newcomer is armed while another bot is already in the raid. In the first row that bot
    /// may not wear armour, and in the second he may but has fallen, so his health must stay at 40
    /// or at 0.
    /// </summary>
    [Theory]
    [InlineData(40, false)]   // only new armour fills health up
    [InlineData(0, true)]     // and not that of the fallen
    public void A_bot_who_comes_late_is_armed_and_heals_nobody(int health, bool mayWearArmor)
    {
        using var raid = Arena.WithDesignersData(config => (config.MaxBots, config.SoloMode) = (1, false));
        var (frame, early) = (raid.Frame, raid.Join("ann").Play().Character("Bot_0"));
        frame.Ref<Health>(early).CurrentValue = health;
        frame.Ref<PlayerCharacter>(early).UpgradeStatsData.ArmorSlotUnlock = mayWearArmor;

        SpawnData<AssetGuid> late = new() { Data = AssetGuid.Of("bot_easy"), Positions = [new(20, 0, 0)] };
        raid.Send(0, new SpawnEnemiesAtRuntimeCommand { EnemySpawnData = [late] }).Step();
        // The last agent in the list is the newcomer, who must have a weapon although the raid
        // began without him.
        Assert.False(frame.Ref<WeaponSlot>(raid.All<HFSMAgent>()[^1]).WeaponInventoryItem.IsNull());
        Assert.Equal(health, frame.Ref<Health>(early).CurrentValue);
    }

    [Fact]
    public void Whoever_falls_out_of_the_world_stands_on_it_again()
    {
        using var raid = new Arena();
        var ann = raid.Join("ann").Step().Character("ann");
        // This is 11 units below the ground. Only the height may be corrected: x and z must come
        // back exactly as they were.
        raid.Frame.Ref<Transform3D>(ann).Position = new(3, -11, 4);
        Assert.Equal(new FixedVector3(3, 0, 4), raid.Step(120).PositionOf(ann));
    }

    [Fact]
    public void Whoever_leaves_takes_his_pocket_along()
    {
        using var raid = Arena.WithDesignersData();
        // The unlocked pocket is an inventory of its own beside the backpack, which makes two.
        // Both have to go when ann leaves, or one would stay in the frame without an owner.
        Assert.Equal(2, raid.Join("ann", player => player.StatsUpgrade.PocketSlotUnlock = 3).Step().All<Inventory>().Length);
        Assert.Empty(raid.Leave(0).Step().All<Inventory>());
    }
}
