/*
 * Follows raids from the first player's coming to the end of their time. A start runs in a fixed
 * order: the leader is asked for content, Draw delivers the map and then the ReadyRaidCommand,
 * which places the players, and each player sends ReadyToStartCommand and, after
 * EventOnGameReadyToStart, ReadyToStartVerificationCommand. BeforeItBegins leaves a raid at the
 * beginning of this path, while Play leads it through at once. Raised doesn't pile up events over
 * a whole test, so it has to be read right after the step in question. Sixty ticks make a second.
 */
namespace Draskel.Simulation.Tests;

public sealed class RaidTests
{
    [Fact]
    public void A_raid_starts_step_by_step()
    {
        using var raid = new Arena(config => config.PlayerCount = 2);
        // One of two expected players isn't enough for the leader to be asked for content.
        raid.BeforeItBegins().Join("ann").Step();
        Assert.Empty(raid.Raised<EventRequestGenerationCommandRequired>());
        raid.Join("bob").Step();
        Assert.Equal(PlayerHandle.OfSlot(0), Assert.Single(raid.Raised<EventRequestGenerationCommandRequired>()).Leader);

        Assert.Single(raid.Draw(Arena.Map()).Raised<EventMapDataReceived>());

        raid.Draw(new ReadyRaidCommand { RaidDuration = 60 });
        Assert.Equal(2, raid.Raised<EventPlayerReadyToStartRaid>().Count());
        // The commands are taken in one step and the event follows in the next, so the first look
        // has to find nothing.
        raid.Send(0, new ReadyToStartCommand()).Send(1, new ReadyToStartCommand()).Step();
        Assert.Empty(raid.Raised<EventOnGameReadyToStart>());
        raid.Step();
        Assert.Single(raid.Raised<EventOnGameReadyToStart>());

        // The confirmations come in different steps on purpose. The start has to wait for the
        // second one and then takes one more step.
        raid.Send(0, new ReadyToStartVerificationCommand()).Step().Send(1, new ReadyToStartVerificationCommand()).Step().Step();
        Assert.Single(raid.Raised<EventOnGameStart>());
        // The start is dated to the very tick that raised the event.
        Assert.Equal(raid.Frame.Clock, raid.Global.GameStartFrame);

        // The raid lasts for a minute and five seconds of grace.
        Assert.Equal(65 * 60, raid.TicksUntil<EventRaidTimerExpired>(), 5.0);
        Assert.Empty(raid.Errors);
    }

    /// <summary>A player joins while the others confirm the start. The raid has to begin as soon as he has confirmed it, too, and not only when the time for
    /// late players is over.</summary>
    [Fact]
    public void Who_comes_while_the_others_confirm_the_start_holds_nobody_up()
    {
        using var raid = new Arena(config => config.PlayerCount = 2).BeforeItBegins().Join("ann").Join("bob").Step();
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        raid.Send(0, new ReadyToStartCommand()).Send(1, new ReadyToStartCommand()).Step(2);
        // Carl is a third player where two were expected. He has a slot but hasn't reported ready,
        // so the confirmations of the other two don't start the raid.
        raid.Join("carl").Step().Send(0, new ReadyToStartVerificationCommand()).Send(1, new ReadyToStartVerificationCommand()).Step(2);
        Assert.False(raid.Global.Playing);

        // Carl's report raises the ready event a second time, and his confirmation is then the
        // last one missing.
        raid.Send(2, new ReadyToStartCommand()).Step();
        Assert.Single(raid.Step().Raised<EventOnGameReadyToStart>());
        raid.Send(2, new ReadyToStartVerificationCommand()).Step();
        Assert.Single(raid.Step().Raised<EventOnGameStart>());
    }

    [Fact]
    public void Who_left_while_the_others_loaded_and_comes_back_to_watch_holds_nobody_up()
    {
        using var raid = new Arena(config => config.PlayerCount = 2).BeforeItBegins().Join("ann").Join("bob").Step();
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        // Bob returns to his old slot after the players were placed. He gets no character, so he
        // is just watching.
        raid.Leave(1).Step().Join(1, "bob").Step();
        Assert.True(raid.Character("bob").IsNone);

        // Ann alone has to report and confirm. If bob were still counted, neither event would come
        // within two steps.
        Assert.Single(raid.Send(0, new ReadyToStartCommand()).Step(2).Raised<EventOnGameReadyToStart>());
        Assert.Single(raid.Send(0, new ReadyToStartVerificationCommand()).Step(2).Raised<EventOnGameStart>());
    }

    [Fact]
    public void Who_comes_first_neither_walks_nor_hurts_anybody_until_the_raid_begins()
    {
        // Three are expected and two come, so the raid doesn't begin by itself. Teams of one make
        // ann and bob opponents who can hurt each other.
        using var raid = Arena.WithDesignersData(config => (config.PlayerCount, config.TeamSize) = (3, 1)).BeforeItBegins();
        raid.Join("ann", player => player.Weapon = Arena.Item("rifle")).Join("bob").Step();
        var (ann, bob) = (raid.Character("ann"), raid.Character("bob"));
        // Bob stands 6 ahead of ann in the direction in which she aims, so her shots would hit him
        // if they counted.
        raid.Place(ann, 0, 0).Place(bob, 0, 6);
        raid.Hold(0, new Input { AimDirection = FixedVector2.Up, MoveDirection = FixedVector2.Right, FireButton = new(true) });
        var health = raid.Frame.Ref<Health>(bob).CurrentValue;
        // Two seconds of held input and one direct strike: neither way of hurting bob may work
        // yet.
        raid.Step(120).Strike(bob, ann);
        Assert.Equal((Fixed.Zero, health), (raid.PositionOf(ann).X, raid.Frame.Ref<Health>(bob).CurrentValue));

        // Setting the start by hand stands in for the whole starting procedure. The input is still
        // held, so the same walking and shooting now has to take effect.
        raid.Global.GameStartFrame = 1;
        raid.Step(60);
        Assert.True(raid.PositionOf(ann).X > 0 && raid.Frame.Ref<Health>(bob).CurrentValue < health);
    }

    [Fact]
    public void Nobody_waits_for_ever_for_players_who_never_come()
    {
        // Both waits last one second, so each event is due after 60 ticks, give or take one: first
        // the request for content without the second player, then the start without anyone's
        // report.
        using var raid = new Arena(
            config => (config.PlayerCount, config.SecondsBeforeAutoGeneration, config.SecondsBeforeAutoStart) = (2, 1, 1));
        raid.BeforeItBegins().Join("ann").Step();
        Assert.Equal(60, raid.TicksUntil<EventRequestGenerationCommandRequired>(), 1.0);
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        Assert.Equal(60, raid.TicksUntil<EventOnGameStart>(), 1.0);
    }

    /// <summary>Ann leads, and bob and cleo are expected. Before one step of the start, a player leaves, or dax joins unexpectedly.</summary>
    [Theory]
    [MemberData(nameof(Disturbances))]
    public void No_coming_or_going_keeps_the_raid_from_starting(string what, int step)
    {
        using var raid = new Arena(config => (config.PlayerCount, config.SecondsBeforeAutoStart) = (3, 1)).BeforeItBegins();
        // The steps are kept as actions so that the disturbance can be put in front of any of them
        // by its index. Cleo comes as step 0, which makes it possible to disturb a raid that isn't
        // full yet.
        Action[] start =
        [
            () => raid.Join(2, "cleo").Step(),
            () => raid.Draw(Arena.Map()),
            () => raid.Draw(new ReadyRaidCommand { RaidDuration = 600 }),
            () => Everybody(new ReadyToStartCommand()),
            () => Everybody(new ReadyToStartVerificationCommand()),
        ];
        raid.Join("ann").Join("bob").Step();
        for (var i = 0; i < start.Length; i++)
        {
            // Slot 0 is ann, the leader, and slot 1 is bob. Dax takes slot 3, because slot 2 is
            // cleo's.
            if (i == step) (what == "dax comes" ? raid.Join(3, "dax") : raid.Leave(what == "ann leaves" ? 0 : 1)).Step();
            start[i]();
            // If somebody leaves before cleo comes, the raid never has its three players, and the
            // request comes when the waiting time is over. The map may not be drawn before that.
            if (!raid.Global.AskedForGenerationCommand) raid.TicksUntil<EventRequestGenerationCommandRequired>();
        }

        // One second until the automatic start and one more tick. Dax needs it if he comes just
        // before the confirmations, since he never reported ready.
        raid.Step(61);
        Assert.True(raid.Global.Playing);
        // Three expected players and dax make 4; three less the one who left make 2.
        Assert.Equal(what == "dax comes" ? 4 : 2, raid.All<PlayerLink>().Length);
        Assert.All(raid.All<PlayerLink>(), character =>
        {
            // The landings lie at x = -20 and x = 20, and a mate stands 1 beside, so 19 to 21
            // shows that the player was placed.
            Assert.InRange(Fixed.Abs(raid.PositionOf(character).X).RoundToInt(), 19, 21);
            Assert.Single(raid.All<Extraction>(), exit => raid.Frame.Ref<Extraction>(exit).TeamId == raid.TeamOf(character));
        });
        Assert.Empty(raid.Errors);

        void Everybody(Command command)
        {
            // The list is read anew at each call, so it holds those who are there after the
            // disturbance.
            foreach (var player in raid.Frame.Heap.List(raid.Global.Players)) raid.Send(player.Slot, command);
            raid.Step(2);
        }
    }

    /// <summary>
    /// The matrix pairs each of the 3 disturbances with each of the 5 steps, which gives 15 cases.
    /// </summary>
    public static MatrixTheoryData<string, int> Disturbances => new(["ann leaves", "bob leaves", "dax comes"], [0, 1, 2, 3, 4]);

    [Theory]
    [InlineData(false)]   // the first slot was never taken
    [InlineData(true)]    // its player was the only one, and left
    public void A_leader_who_isnt_there_is_replaced_when_the_content_is_wanted(bool wasThere)
    {
        using var raid = new Arena(config => (config.PlayerCount, config.SecondsBeforeAutoGeneration) = (2, 1));
        if (wasThere) raid.Join("ann").Step().Leave(0).Step();
        // Half of the waiting second: long enough to show that the lead doesn't pass on at once.
        raid.Join(1, "bob").Step(30);
        Assert.Equal(PlayerHandle.OfSlot(0), raid.Global.Leader); // its player may still come

        raid.TicksUntil<EventRequestGenerationCommandRequired>();
        Assert.Equal(PlayerHandle.OfSlot(1), Assert.Single(raid.Raised<EventLeaderChanged>()).Leader);
    }

    [Fact]
    public void A_countdown_that_lands_on_zero_is_over()
    {
        using var raid = new Arena(config => (config.PlayerCount, config.SecondsBeforeAutoGeneration) = (2, 1));
        // Quarters of a second bring the countdown from 1 to exactly 0 in 4 ticks. If zero still
        // counted as waiting, it would take 5.
        raid.Frame.DeltaTime = Fixed.Ratio(1, 4);
        Assert.Equal(4, raid.Join("ann").TicksUntil<EventRequestGenerationCommandRequired>());
    }

    [Fact]
    public void The_headquarters_know_no_raid()
    {
        using var raid = new Arena(config => (config.IsLobby, config.SecondsBeforeAutoGeneration) = (true, 1));
        // 120 ticks are twice the waiting time, and still nobody may be asked for content. Play
        // doesn't start a raid here either.
        raid.Join("ann").Play().Step(120);
        Assert.Equal((false, false), ((bool)raid.Global.AskedForGenerationCommand, (bool)raid.Global.Playing));
        Assert.Empty(raid.All<Extraction>());
    }

    [Fact]
    public void When_time_is_up_all_die_who_havent_left()
    {
        using var raid = Arena.WithDesignersData(config => config.PlayerCount = 3);
        raid.Join("ann").Join("bob").Join("cleo").Play(slots: 3);
        // The flag alone marks cleo as gone, without a helicopter, and she has to outlive the end.
        raid.Frame.Ref<PlayerCharacter>(raid.Character("cleo")).Extracted = true;
        raid.Global.RaidTimer = 1;

        // One second is left on the timer, and with five seconds of grace that makes 6 * 60 = 360
        // ticks.
        Assert.Equal(6 * 60, raid.TicksUntil<EventRaidTimerExpired>());
        // The event must not be raised again on the ticks after the end.
        Assert.Empty(raid.Step().Raised<EventRaidTimerExpired>());

        // When the time was up, ann only went down at first, since bob was still on his feet. When bob fell, too, both died.
        Assert.Equal([true, true, false], raid.All<PlayerLink>().Select(character => raid.Frame.IsDead(character)));
    }

    [Fact]
    public void Teams_land_one_after_the_other_and_get_the_nearest_way_out()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        // Ann and cleo name each other but join with bob between them, so the order of joining and
        // the order of teams differ.
        raid.Join("ann", player => player.Teammates.Add("cleo")).Join("bob").Join("cleo", player => player.Teammates.Add("ann")).Step();
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });

        var placed = raid.Raised<EventPlayerReadyToStartRaid>().Select(raised => raised.Player).ToArray();
        // Cleo comes before bob here, because a team is placed as a whole before the next one.
        Assert.Equal([raid.Character("ann"), raid.Character("cleo"), raid.Character("bob")], placed);
        Assert.Equal([new(-20, 0, 0), new(-19, 0, 0), new(20, 0, 0)], placed.Select(raid.PositionOf));
        Assert.Equal(
            [(0, new(-20, 0, 10)), (1, new(20, 0, 10))],
            raid.Raised<EventDraskelSpawned>().Select(raised => (raised.TeamId, raid.PositionOf(raised.Draskel))));

        // No enemy aims at the players for three seconds after they have landed.
        Assert.False(raid.Step(179).Frame.Ref<Target>(placed[0]).IsActive);
        // Three seconds are 180 ticks: after 179 ann is no target yet, after one more she is.
        Assert.True(raid.Step().Frame.Ref<Target>(placed[0]).IsActive);
    }

    [Theory]
    [InlineData("ann", "bob")]
    [InlineData("bob", "ann")]
    public void Nobody_chooses_where_he_lands_by_coming_early_or_late(string first, string second)
    {
        using var raid = new Arena(config => (config.PlayerCount, config.TeamSize) = (2, 1)).Join(first).Step().Join(second).Step();
        raid.Draw(Arena.Map(), new ReadyRaidCommand { RaidDuration = 600 });
        // Ann gets the first landing in both rows, so the place can't depend on who joined first.
        Assert.Equal((-20, 20), (raid.PositionOf(raid.Character("ann")).X, raid.PositionOf(raid.Character("bob")).X));
    }

    [Fact]
    public void A_raid_with_too_few_landings_and_no_exit_starts_all_the_same()
    {
        using var raid = new Arena(config => (config.PlayerCount, config.TeamSize) = (2, 1));
        var map = Arena.Map();
        // One landing for two teams of one, and no exit at all.
        map.SpawnPoints = [new(7, 0, 7)];
        map.ExitPoints = [];
        raid.Join("ann").Join("bob").Play(slots: 2, map);

        Assert.True(raid.Global.Playing);
        // Without exits, each team's way out is put where it landed, and both landed at the same
        // point.
        Assert.Equal([new(7, 0, 7), new(7, 0, 7)], raid.All<Extraction>().Select(raid.PositionOf));
        // The shortage is logged as an error and doesn't stop the raid.
        Assert.Contains(raid.Errors, error => error.Contains("2 teams share 1", StringComparison.Ordinal));
    }

    [Fact]
    public void The_lead_passes_to_whoever_came_first_and_goes_with_the_character()
    {
        using var raid = new Arena(config => config.PlayerCount = 3);
        raid.Join("ann").Step().Join("bob").Join("cleo").Step();
        raid.Leave(0).Step();
        // Bob and cleo came in the same step, and the lead goes to bob in slot 1.
        Assert.Equal(PlayerHandle.OfSlot(1), Assert.Single(raid.Raised<EventLeaderChanged>()).Leader);
        Assert.True(raid.Character("ann").IsNone);
        Assert.False(raid.Character("bob").IsNone);
    }

    [Fact]
    public void Whoever_comes_after_the_others_were_placed_stands_beside_his_mate_or_gets_an_exit()
    {
        using var raid = new Arena();
        raid.Join("ann").Play();
        // Bob names ann, but she doesn't name him. For a latecomer that is enough to stand 1
        // beside her.
        raid.Join("bob", player => player.Teammates.Add("ann")).Step();
        Assert.Equal(1, Distance(raid, "ann", "bob"));
        // Cleo's mate dax isn't there, so she founds a team of her own with a landing far from
        // ann's and a second exit.
        raid.Join("cleo", player => player.Teammates.Add("dax")).Step();
        Assert.True(Distance(raid, "ann", "cleo") > 30);
        Assert.Equal(2, raid.Frame.Count<Extraction>());

        // Cleo's helicopter has left, so her mate needs another one.
        var exit = raid.All<Extraction>()[1];
        raid.Frame.Ref<Extraction>(exit).SetState(raid.Frame, exit, ExtractionState.Closed);
        raid.Join("dax", player => player.Teammates.Add("cleo")).Step();
        // Dax joins cleo's team, and a third exit appears, since a closed one is of no use to him.
        Assert.Equal((raid.TeamOf(raid.Character("cleo")), 3), (raid.TeamOf(raid.Character("dax")), raid.Frame.Count<Extraction>()));
    }

    [Fact]
    public void Whoever_comes_after_the_start_can_be_helped_up_like_the_others()
    {
        using var raid = Arena.WithDesignersData();
        raid.Join("ann").Play().Join("bob").Step();
        // Going into the last stand instead of dying at once is what lets a mate help bob up.
        Assert.Single(raid.Strike(raid.Character("bob")).Raised<EventLastStandStarted>());
    }

    [Fact]
    public void The_backpack_has_the_rows_of_the_skills_before_it_is_filled()
    {
        using var raid = new Arena(assets: new ArmorConfig { Name = "shield", SizeX = 2 });
        raid.Join("ann", player =>
        {
            // The first shield lies in row 3, which exists only when there are 4 rows. Were the
            // backpack filled before the skill counts, the shield would have no place there.
            player.StatsUpgrade.BackpackSlotModifier = 4;
            player.Backpack.Add(Shield(x: 0, y: 3));
            player.Backpack.Add(Shield(x: 3, y: 0).Turned());
        }).Step();

        var inventory = raid.Frame.Ref<Inventory>(raid.Character("ann"));
        var items = raid.Frame.Heap.List(inventory.InventoryItems);
        Assert.Equal(4, inventory.CurrentHeight);
        Assert.Equal((2, 3, false), (items.Count, items[0].Y, items[0].IsRotated));
        // The turn has to survive as well: unturned, a shield 2 wide at column 3 would reach into
        // column 4.
        Assert.Equal((3, 0, true), (items[1].X, items[1].Y, items[1].IsRotated));
    }

    /// <summary>
    /// The name has to match an asset given to the arena, as the test above does with its
    /// ArmorConfig.
    /// </summary>
    private static InventoryItem Shield(int x, int y) => new()
    {
        Config = Arena.Ref<AssetRefItemConfig>("shield"), StackSize = 1, X = (ushort)x, Y = (ushort)y,
    };

    private static Fixed Distance(Arena raid, string one, string other) => FixedVector3.Distance(
        raid.Frame.Ref<Transform3D>(raid.Character(one)).Position, raid.Frame.Ref<Transform3D>(raid.Character(other)).Position);
}
