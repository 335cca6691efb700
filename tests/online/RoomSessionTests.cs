namespace Draskel.Online.Tests;

public sealed class RoomSessionTests : PlayedRoom
{
    [Fact]
    public void The_first_tick_waits_for_the_first_players_data()
    {
        var first = Enter("a");
        var second = Enter("b");
        Run(100);
        Assert.Equal(0, Room.Tick);

        second.Say(MessageKind.PlayerData, 1, 2, 3);
        Run(3);
        Assert.Equal((true, false, true), (first.Sees(1).Inputs[0].Absent, first.Sees(1).Inputs[1].Absent, first.Sees(1).Inputs[2].Absent));
        Assert.Equal(1 << 1, first.Sees(1).Players);
        Assert.Equal(0, first.Sees(2).Players);
    }

    /// <summary>The relay reports how early a player's inputs come, so that his clock runs far enough ahead for his slowest packets. Inputs that the relay has
    /// already don't count.</summary>
    [Fact]
    public void How_late_hands_come_counts_only_when_they_bring_something_new()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(10);
        Assert.Equal([true, true, false, true, false], new[] { 14, 12, 12, 7, 13 }.Select(tick =>
        {
            player.Member.Early = null;
            player.Press(tick, default, default, default);
            return player.Member.Early != null;
        }));
    }

    [Fact]
    public void What_a_leaver_has_ordered_still_happens_one_command_a_tick()
    {
        var (stays, leaves) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        leaves.Say(MessageKind.PlayerData);
        for (byte i = 0; i < 5; i++) leaves.Say(MessageKind.Command, i);
        leaves.Say(MessageKind.Leave);
        Run(8);

        Assert.Equal([2, 2, 2, 2, 2, 0], Enumerable.Range(1, 6).Select(tick => stays.Sees(tick).Commands));
        Assert.Equal([false, false, false, false, false, true], Enumerable.Range(1, 6).Select(tick => stays.Sees(tick).Inputs[1].Absent));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_first_player_who_never_came_is_seen_leaving(bool hadSentData)
    {
        // All players' machines take the first player for the leader until they see him leave.
        var (first, second) = (Enter("a"), Enter("b"));
        if (hadSentData) first.Say(MessageKind.PlayerData);
        first.Say(MessageKind.Leave);
        second.Say(MessageKind.PlayerData);
        Run(4);
        Assert.Equal([false, true, true], Enumerable.Range(1, 3).Select(tick => second.Sees(tick).Inputs[0].Absent));
    }

    [Fact]
    public void Whose_connection_breaks_before_the_raid_begins_has_his_place_for_a_minute_of_it()
    {
        Room.Lose(Enter("a", plays: false).Member);
        var stays = Enter("b");
        stays.Say(MessageKind.PlayerData);
        Run(59 * 60, stays.Follow);
        Assert.True(Room.SlotOf("a")!.IsTaken);
        Run(2 * 60, stays.Follow);
        Assert.False(Room.SlotOf("a")!.IsTaken);
    }

    [Fact]
    public void A_place_stays_with_its_user()
    {
        Enter("a");
        var second = Enter("b");
        second.Say(MessageKind.Leave);
        Enter("c");
        Assert.Null(Room.Enter("d", new TestConnection()));
        Assert.Equal(1, Room.Enter("b", new TestConnection())!.Slot.Index);
    }

    [Fact]
    public void Missing_inputs_repeat_the_last_one_for_a_second()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(1);
        player.Press(4, new PlayerInput(77), new PlayerInput(5), default);
        Run(6);
        Assert.Equal([0, 5, 77, 77, 77], Enumerable.Range(2, 5).Select(tick => (int)player.Sees(tick).Inputs[0].Bits));
        Run(60, player.Follow);
        Assert.Equal([77, 0], new[] { 64, 65 }.Select(tick => (int)player.Sees(tick).Inputs[0].Bits));
    }

    /// <summary>After seconds of a very bad connection, there are gaps everywhere. If the relay closed one in each round trip, the player would see the raid from
    /// long ago for another half a minute, and couldn't play.</summary>
    [Fact]
    public void Who_has_lost_ticks_here_and_there_is_soon_up_to_date()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(10, player.Follow);
        player.LosesTicks = true;
        Run(600, player.Follow);
        player.LosesTicks = false;
        Run(60, () => player.Follow(missing: Room.Tick > player.Newest + 1 ? 1 : 0));
        Assert.InRange(player.Newest, Room.Tick - 90, Room.Tick);
    }

    /// <summary>A changed client may send false values besides the player's keys. It must not show him in a wrong place, as absent, or as if his connection had
    /// broken.</summary>
    [Fact]
    public void A_player_chooses_what_his_hands_do_and_not_what_is_made_of_it()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(1);
        player.Press(3, new PlayerInput(5, Absent: true), default, default);
        Run(3);
        Assert.Equal([new PlayerInput(5, Repeatable: true), new PlayerInput(5, Repeatable: true)], new[] { 3, 4 }.Select(tick => player.Sees(tick).Inputs[0]));
    }

    [Fact]
    public void Nobody_is_believed_to_have_ticks_that_are_still_to_come()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(10, player.Follow);
        var writer = new MessageWriter();
        new InputMessage { Have = 1000, Newest = 5, Inputs = new PlayerInput[InputMessage.Repeated] }.Write(writer);
        player.Say(writer.Written.ToArray());
        Assert.InRange(player.Member.Have, 0, Room.Tick);
    }

    /// <summary>While the raid waits for the player to come back, his character stands there for others to hit. So it leaves after a minute.</summary>
    [Theory]
    [InlineData(59, true)]
    [InlineData(61, false)]
    public void Whose_connection_breaks_has_a_minute_to_come_back(int seconds, bool isStillThere)
    {
        var (stays, breaks) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        breaks.Say(MessageKind.PlayerData);
        Run(60);
        Room.Lose(breaks.Member);
        Run(seconds * 60, stays.Follow);
        Assert.Equal(!isStillThere, stays.Sees(stays.Newest).Inputs[1].Absent);

        Enter("b");
        Run(120, stays.Follow);
        Assert.Equal(!isStillThere, stays.Sees(stays.Newest).Inputs[1].Absent);
    }

    /// <summary>A player could wait in the room as a reserve, and appear beside his squad mate in the middle of a fight. So nobody may appear for the first
    /// time after the raid's beginning.</summary>
    [Theory]
    [InlineData("waits for a good moment", 1, 80, false)]
    [InlineData("has come last and needed a frame", 59, 74, true)]
    [InlineData("has lost his connection", 1, 80, true)]
    public void Nobody_appears_for_the_first_time_when_he_likes(string who, int comes, int appears, bool mayPlay)
    {
        var first = Enter("a");
        var other = (Player?)null;
        first.Say(MessageKind.PlayerData);
        Play(comes);
        other = Enter("b");
        if (who == "has lost his connection")
        {
            other.Say(MessageKind.PlayerData);
            Play(10);
            Room.Lose(other.Member);
        }

        Play(appears - (Room.Tick / 60));
        if (who == "has lost his connection") other = Enter("b");
        Run(1, first.Follow);
        other.Say(MessageKind.PlayerData);
        Play(1);
        Assert.Equal((mayPlay, !mayPlay), (!first.Sees(first.Newest).Inputs[1].Absent, other.SentHome == DisconnectCause.BegunWithout));
        Assert.Equal(!mayPlay, Enter("b").SentHome == DisconnectCause.BegunWithout);

        void Play(int seconds) => Run(seconds * 60, () =>
        {
            first.Follow();
            other?.Press(Room.Tick + 3, default, default, default);
        });
    }

    [Fact]
    public void Nobody_waits_for_who_has_given_up()
    {
        var (stays, breaks) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        breaks.Say(MessageKind.PlayerData);
        Run(60);
        Room.GiveUp("b"); // the player is still there: the message came late
        Room.Lose(breaks.Member);
        Run(60, stays.Follow);
        Assert.False(stays.Sees(stays.Newest).Inputs[1].Absent);
        Room.GiveUp("b");
        Run(10, stays.Follow);
        Assert.True(stays.Sees(stays.Newest).Inputs[1].Absent);
    }

    /// <summary>The leader leaves while her guest still loads the raid. If he stayed, he would be alone in it.</summary>
    [Theory]
    [InlineData(false, true, DisconnectCause.LeaderGone, false)]
    [InlineData(false, false, null, false)]    // the guest has no character to come back to
    [InlineData(true, true, null, true)]
    [InlineData(true, false, null, true)]
    public void A_guest_who_still_loads_goes_home_with_a_leader_who_leaves(bool isThere, bool isConnected, DisconnectCause? sentHome, bool hasPlace)
    {
        var squad = new Pass("squad", IsLed: true, Leader: "a");
        var (leads, guest) = (Enter("a", squad), Enter("b", squad));
        leads.Say(MessageKind.PlayerData);
        if (isThere) guest.Say(MessageKind.PlayerData);
        Run(60, leads.Follow);
        if (!isConnected) Room.Lose(guest.Member);
        Room.Leave(leads.Member);
        Assert.Equal((sentHome, hasPlace), (guest.SentHome, !Room.HasLeft("b")));
    }

    /// <summary>A leader with a changed client may send false messages before she gives up. They must not make the relay believe that she has never met her
    /// guest, or she could end his raid whenever she likes.</summary>
    [Theory]
    [InlineData("has seen ticks that haven't come", 20)]
    [InlineData("goes back to what she had seen before", 20)]
    [InlineData("moves no hand", 120)]
    public void A_leader_who_gives_up_sends_nobody_home_with_whom_she_was_there(string leader, int seconds)
    {
        var squad = new Pass("squad", IsLed: true, Leader: "a");
        var (leads, guest) = (Enter("a", squad), Enter("b", squad));
        leads.Say(MessageKind.PlayerData);
        leads.Press(1, default, default, default);
        leads.Follow();
        Run(60);
        leads.Follow();
        guest.Say(MessageKind.PlayerData);
        Run(seconds * 60, () =>
        {
            guest.Follow();
            var writer = new MessageWriter();
            new InputMessage
            {
                Tick = leader == "moves no hand" ? 0 : Room.Tick + 3,
                Newest = leader.StartsWith("has seen") ? Room.Tick + 200 : 0,
                Inputs = new PlayerInput[InputMessage.Repeated],
            }.Write(writer);
            leads.Say(writer.Written.ToArray());
        });
        Room.Lose(leads.Member);
        Room.GiveUp("a");
        Assert.False(guest.IsKicked);
    }

    [Theory]
    [InlineData(1, 250)]
    [InlineData(1000, 10)]
    public void Whoever_sends_more_than_hands_can_is_dropped_and_stays_away_for_a_minute(int commandsInTick, int bytes)
    {
        var (honest, greedy) = (Enter("a"), Enter("b"));
        honest.Say(MessageKind.PlayerData);
        greedy.Say(MessageKind.PlayerData);
        for (var tick = 0; tick < 15 * 60; tick++)
        {
            for (var i = 0; i < commandsInTick; i++) greedy.Say(MessageKind.Command, new byte[bytes]);
            Run(1, honest.Follow);
        }

        Assert.Equal((false, true), (honest.IsKicked, greedy.IsKicked));
        Assert.InRange(honest.BytesOfOthers, 1, 80_000);
        Assert.InRange(Room.LockOf("b").TotalSeconds, 40, 60);
        Run(60 * 60, honest.Follow);
        Assert.Equal(default, Room.LockOf("b"));
    }

    /// <summary>A tick can only be played once all commands and player data before it have arrived. So one player's long messages would delay all
    /// others.</summary>
    [Theory]
    [InlineData(MessageKind.Command, 500)]
    [InlineData(MessageKind.PlayerData, 5000)]
    public void Whoever_says_something_long_holds_nobody_up(MessageKind kind, int bytes)
    {
        var (honest, greedy) = (Enter("a"), Enter("b"));
        honest.Say(MessageKind.PlayerData);
        greedy.Say(MessageKind.PlayerData);
        Run(1, honest.Follow);
        var before = honest.BytesOfOthers;
        greedy.Say(kind, new byte[bytes]);
        Assert.Equal((true, before), (greedy.IsKicked, honest.BytesOfOthers));
    }

    /// <summary>A changed client reports again and again that its raid differs, and after each frame that the frame has helped. The relay passes these reports
    /// on to the other players, so it has to limit them.</summary>
    [Fact]
    public void Whoever_tells_all_the_time_where_he_differed_fills_nobodys_connection()
    {
        var (honest, mate, greedy) = (Enter("a"), Enter("b"), Enter("c"));
        foreach (var player in (Player[])[honest, mate, greedy]) player.Say(MessageKind.PlayerData);
        for (var tick = 1; tick <= 60 * 60; tick++)
        {
            Run(1, honest.Follow);
            mate.Follow();
            greedy.Follow();
            if (tick % NetworkedSession.ChecksumInterval != 0) continue;
            greedy.Hash(tick, 666);
            greedy.Say(MessageKind.Report, new byte[8000]);
            greedy.Say(MessageKind.SnapshotTaken);
        }

        Assert.InRange(honest.BytesOfReports, 1, 100_000);
    }

    /// <summary>Packing a frame is much work for the relay. So a client that always claims to differ gets one only every ten seconds, whatever it says about
    /// the last one.</summary>
    [Fact]
    public void Whoever_differs_all_the_time_gets_a_frame_every_ten_seconds()
    {
        var (other, greedy) = (Enter("a"), Enter("b"));
        foreach (var player in (Player[])[other, greedy]) player.Say(MessageKind.PlayerData);
        for (var (tick, taken) = (1, 0); tick <= 100 * 60; tick++)
        {
            Run(1, other.Follow);
            greedy.Follow();
            if (tick % NetworkedSession.ChecksumInterval != 0) continue;
            if (greedy.Frames.Count > taken) greedy.Say(MessageKind.SnapshotTaken);
            taken = greedy.Frames.Count;
            greedy.Hash(tick, 666);
            greedy.Say(MessageKind.SnapshotRefused, 0, 0, 0, 0);
        }

        Assert.InRange(greedy.Frames.Count, 10, 30);
    }

    /// <summary>Packing a frame is much work for the relay. So a player is removed if his game can't use any of the frames that it gets.</summary>
    [Fact]
    public void Whom_no_frame_helps_has_to_go_and_the_others_play_on()
    {
        var (other, helpless) = (Enter("a"), Enter("b"));
        foreach (var player in (Player[])[other, helpless]) player.Say(MessageKind.PlayerData);
        Run(60, other.Follow);
        helpless.Hash(60, 666);
        Run(600, () =>
        {
            other.Follow();
            helpless.Follow();
            if (helpless.Frames.Count < 9) helpless.Say(MessageKind.SnapshotRefused, 0, 0, 0, 0);
        });
        Assert.Equal((9, false), (helpless.Frames.Count, helpless.IsKicked));
        Run(1200, other.Follow);
        Assert.Equal((10, true, false), (helpless.Frames.Count, helpless.IsKicked, other.IsKicked));
    }

    [Theory]
    [InlineData(MessageKind.Checksum)]
    [InlineData(MessageKind.Input)]
    [InlineData((MessageKind)99)]
    public void Whoever_talks_without_end_is_dropped_and_a_bad_connection_is_not(MessageKind kind)
    {
        var (slow, greedy) = (Enter("a"), Enter("b"));
        slow.Say(MessageKind.PlayerData);
        greedy.Say(MessageKind.PlayerData);
        for (var tick = 0; tick < 60 * 60; tick++)
        {
            for (var i = 0; i < 15; i++) greedy.Say(kind, (byte)Room.Tick, (byte)(Room.Tick >> 8), 0, 1, 2, 3, 4, 5, 6, 7, 8);

            // Every ten seconds, all messages that a bad connection has held back arrive at once, each of them twice.
            for (var i = 0; i < 1200 && tick % 600 == 0; i++) slow.Follow();
            Run(1);
        }

        Assert.Equal((false, true), (slow.IsKicked, greedy.IsKicked));
    }

    [Fact]
    public void No_raid_goes_on_for_ever()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(59 * 60 * 60, Play);
        Assert.False(player.IsKicked);
        Run(2 * 60 * 60, Play);
        Assert.True(player.IsKicked);

        void Play()
        {
            if (Room.Tick % 30 == 0) player.Follow();
        }
    }

    /// <summary>Each time the player comes back, the relay has to send him a whole frame.</summary>
    [Fact]
    public void Whoever_comes_and_goes_all_the_time_stays_away_for_a_minute()
    {
        var honest = Enter("a");
        honest.Say(MessageKind.PlayerData);
        Play(3900);
        for (var i = 0; i < 100; i++)
        {
            var restless = Room.LockOf("b") == default ? Enter("b") : null;
            Play(15);
            restless?.Say(MessageKind.Leave);
            Play(15);
        }

        Assert.False(honest.IsKicked);

        void Play(int ticks) => Run(ticks, () =>
        {
            honest.Follow();
        });
    }

    [Fact]
    public void A_raid_waits_for_the_one_who_has_come_furthest()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(10_000);
        Assert.InRange(Room.Tick, 3500, 3600);
        Run(300, player.Follow);
        Assert.False(player.IsKicked);
        Assert.InRange(Room.Tick, 3800, 3900);
    }

    /// <summary>The game of a lone player stands still while its window is minimised. If his raid went on, his character would be beaten meanwhile.</summary>
    [Fact]
    public void A_raid_waits_while_its_only_players_game_stands_still()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(60, Play);
        Run(3000);
        Assert.InRange(Room.Tick, 60, 200);
        var before = Room.Tick;
        Run(60, Play);
        Assert.InRange(Room.Tick, before + 50, before + 60);

        void Play()
        {
            player.Press(Room.Tick + 2, new PlayerInput(1), default, default);
            player.Follow();
        }
    }

    /// <summary>For a match, the server decides what is played: the first player may have a changed client.</summary>
    [Fact]
    public void What_is_played_says_the_server_and_else_whoever_comes_first()
    {
        var matched = new RaidPlan("desert", People: 2);
        foreach (var (pass, played) in new[] { (new Pass("a", IsMatch: true, Plan: matched), matched), (Pass.Unchecked, new RaidPlan("rome")) })
        {
            var room = new PlayedRoom();
            foreach (var wish in new[] { "rome", "apo" })
            {
                var player = room.Enter(wish, pass, plays: false);
                player.Say(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Text(wish).Written.ToArray());
                Assert.Equal(played, player.Plan);
            }
        }
    }

    [Fact]
    public void Other_speeds_than_the_games_are_refused()
    {
        var hasty = new Player(this);
        hasty.Member = Room.Enter("a", hasty)!;
        hasty.Say(MessageKind.Join, 255, 1, 2, 3);
        Assert.True(hasty.IsKicked);
    }

    [Fact]
    public void Nonsense_from_a_member_hurts_nobody()
    {
        var random = new Random(1);
        var (honest, other) = (Enter("a"), Enter("b"));
        for (var i = 0; i < 20_000; i++)
        {
            if (i == 1000) honest.Say(MessageKind.PlayerData);
            var bytes = new byte[random.Next(60)];
            random.NextBytes(bytes);

            // `Leave` is left out of the random messages, since it is always valid.
            if (bytes.Length > 0) bytes[0] = (byte)random.Next((int)MessageKind.Leave);
            other.Say(bytes);
            if (i % 20 == 0) Run(1);
        }

        Assert.False(honest.IsKicked);
        Assert.InRange(honest.Newest, 900, 1000);
        Assert.All(Enumerable.Range(honest.Newest - 100, 100), tick => Assert.False(honest.Sees(tick).Inputs[0].Absent));
    }
}
