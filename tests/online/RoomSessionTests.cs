using System.IO.Compression;

namespace Draskel.Online.Tests;

public sealed class RoomSessionTests
{
    /// The raid of all who are right, as it travels.
    private static readonly byte[] Raid = Pack(100);
    private static readonly ulong Right = SnapshotHash.OfPacked(Raid)!.Value;

    private readonly RoomSession _room;
    private TimeSpan _now;

    public RoomSessionTests() : this(slots: 3) { }

    private RoomSessionTests(int slots) => _room = new(slots, seed: 1);

    [Fact]
    public void The_first_tick_waits_for_the_first_players_data()
    {
        var first = Enter("a");
        var second = Enter("b");
        Run(100);
        Assert.Equal(0, _room.Tick);

        second.Say(MessageKind.PlayerData, 1, 2, 3);
        Run(3);
        Assert.Equal((true, false, true), (first.Sees(1).Inputs[0].Absent, first.Sees(1).Inputs[1].Absent, first.Sees(1).Inputs[2].Absent));
        Assert.Equal(1 << 1, first.Sees(1).Players);
        Assert.Equal(0, first.Sees(2).Players);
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
        // Everybody takes him for the leader, until he is seen to go.
        var (first, second) = (Enter("a"), Enter("b"));
        if (hadSentData) first.Say(MessageKind.PlayerData);
        first.Say(MessageKind.Leave);
        second.Say(MessageKind.PlayerData);
        Run(4);
        Assert.Equal([false, true, true], Enumerable.Range(1, 3).Select(tick => second.Sees(tick).Inputs[0].Absent));
    }

    [Fact]
    public void A_place_stays_with_its_user()
    {
        Enter("a");
        var second = Enter("b");
        second.Say(MessageKind.Leave);
        Enter("c");
        Assert.Null(_room.Enter("d", new Line()));
        Assert.Equal(1, _room.Enter("b", new Line())!.Slot.Index);
    }

    [Fact]
    public void Missing_inputs_repeat_the_last_one_for_a_second_if_it_allows_it()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(1);
        player.Press(4, new PlayerInput(77, Repeatable: true), new PlayerInput(5), default);
        Run(6);
        Assert.Equal([0, 5, 77, 77, 77], Enumerable.Range(2, 5).Select(tick => (int)player.Sees(tick).Inputs[0].Bits));
        Run(60, player.Follow);
        Assert.Equal([77, 0], new[] { 64, 65 }.Select(tick => (int)player.Sees(tick).Inputs[0].Bits));
    }

    /// His character stands there meanwhile, for others to hit.
    [Theory]
    [InlineData(59, true)]
    [InlineData(61, false)]
    public void Whose_line_breaks_has_a_minute_to_come_back(int seconds, bool isStillThere)
    {
        var (stays, breaks) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        breaks.Say(MessageKind.PlayerData);
        Run(60);
        _room.Lose(breaks.Member);
        Run(seconds * 60, stays.Follow);
        Assert.Equal(!isStillThere, stays.Sees(stays.Newest).Inputs[1].Absent);

        Enter("b");
        Run(120, stays.Follow);
        Assert.Equal(!isStillThere, stays.Sees(stays.Newest).Inputs[1].Absent);
    }

    /// Whoever waited in the room as a reserve would appear beside his mate as soon as that one needs him.
    [Theory]
    [InlineData("waits for a good moment", 1, 80, false)]
    [InlineData("has come last and needed a frame", 59, 74, true)]
    [InlineData("has lost his line", 1, 80, true)]
    public void Nobody_appears_for_the_first_time_when_he_likes(string who, int comes, int appears, bool mayPlay)
    {
        var (first, other) = (Enter("a"), (Player?)null);
        first.Say(MessageKind.PlayerData);
        Play(comes);
        other = Enter("b");
        if (who == "has lost his line")
        {
            other.Say(MessageKind.PlayerData);
            Play(10);
            _room.Lose(other.Member);
        }

        Play(appears - (_room.Tick / 60));
        if (who == "has lost his line") other = Enter("b");
        other.Say(MessageKind.PlayerData);
        Play(1);
        Assert.Equal((mayPlay, !mayPlay), (!first.Sees(first.Newest).Inputs[1].Absent, other.IsCalledOff));
        Assert.Equal(!mayPlay, Enter("b").IsCalledOff);

        void Play(int seconds) => Run(seconds * 60, () =>
        {
            first.Follow();
            if (_room.Tick % 30 == 0) first.Hash(_room.Tick, Right);
            first.Give(first.Wanted);
            other?.Press(_room.Tick + 3, default, default, default);
        });
    }

    [Fact]
    public void Nobody_waits_for_who_has_given_up()
    {
        var (stays, breaks) = (Enter("a"), Enter("b"));
        stays.Say(MessageKind.PlayerData);
        breaks.Say(MessageKind.PlayerData);
        Run(60);
        _room.GiveUp("b"); // he is still there: the words came late
        _room.Lose(breaks.Member);
        Run(60, stays.Follow);
        Assert.False(stays.Sees(stays.Newest).Inputs[1].Absent);
        _room.GiveUp("b");
        Run(10, stays.Follow);
        Assert.True(stays.Sees(stays.Newest).Inputs[1].Absent);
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
        Assert.InRange(_room.LockOf("b").TotalSeconds, 40, 60);
        Run(60 * 60, honest.Follow);
        Assert.Equal(default, _room.LockOf("b"));
    }

    /// Each tick waits for all that its players have sent until then.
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

    /// He says that he was helped, and differs again.
    [Fact]
    public void Whoever_tells_all_the_time_where_he_differed_fills_nobodys_line()
    {
        var (honest, mate, greedy) = (Enter("a"), Enter("b"), Enter("c"));
        foreach (var player in (Player[])[honest, mate, greedy]) player.Say(MessageKind.PlayerData);
        for (var tick = 1; tick <= 60 * 60; tick++)
        {
            Run(1, honest.Follow);
            mate.Follow();
            greedy.Follow();
            if (tick % NetworkedSession.ChecksumInterval != 0) continue;
            honest.Hash(tick, Right);
            mate.Hash(tick, Right);
            greedy.Hash(tick, 666);
            greedy.Say(MessageKind.Report, new byte[8000]);
            greedy.Say(MessageKind.SnapshotTaken);
        }

        Assert.InRange(honest.BytesOfReports, 1, 100_000);
    }

    [Theory]
    [InlineData(MessageKind.Checksum)]
    [InlineData(MessageKind.Input)]
    [InlineData((MessageKind)99)]
    public void Whoever_talks_without_end_is_dropped_and_a_bad_line_is_not(MessageKind kind)
    {
        var (slow, greedy) = (Enter("a"), Enter("b"));
        slow.Say(MessageKind.PlayerData);
        greedy.Say(MessageKind.PlayerData);
        for (var tick = 0; tick < 60 * 60; tick++)
        {
            for (var i = 0; i < 15; i++) greedy.Say(kind, (byte)_room.Tick, (byte)(_room.Tick >> 8), 0, 1, 2, 3, 4, 5, 6, 7, 8);

            // Ten seconds come at once, each word twice.
            for (var i = 0; i < 1200 && tick % 600 == 0; i++) slow.Follow();
            Run(1);
        }

        Assert.Equal((false, true), (slow.IsKicked, greedy.IsKicked));
    }

    /// Nothing that he says can be forgotten while nobody hashes the raid.
    [Fact]
    public void Whoever_fills_a_raid_that_nobody_hashes_is_dropped()
    {
        var greedy = Enter("a");
        greedy.Say(MessageKind.PlayerData);
        for (var second = 0; second < 300 && !greedy.IsKicked; second++)
        {
            for (var i = 0; i < 4; i++) greedy.Say(MessageKind.Command, new byte[250]);
            Run(60, greedy.Follow);
        }

        Assert.True(greedy.IsKicked);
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
            if (_room.Tick % 30 == 0) player.Follow();
        }
    }

    /// Each time somebody else has to send him his whole frame.
    [Fact]
    public void Whoever_comes_and_goes_all_the_time_stays_away_for_a_minute()
    {
        var honest = Enter("a");
        honest.Say(MessageKind.PlayerData);
        Play(3900);
        for (var i = 0; i < 100; i++)
        {
            var restless = _room.LockOf("b") == default ? Enter("b") : null;
            Play(15);
            restless?.Say(MessageKind.Leave);
            Play(15);
        }

        Assert.False(honest.IsKicked);
        Assert.InRange(honest.FramesGiven, 5, 15);

        void Play(int ticks) => Run(ticks, () =>
        {
            honest.Follow();
            if (_room.Tick % 30 == 0) honest.Hash(_room.Tick, Right);
            honest.Give(_room.Tick / 30 * 30);
        });
    }

    [Fact]
    public void A_raid_goes_on_with_the_last_one_even_if_his_frame_was_wrong()
    {
        var (right, wrong, alsoRight) = (Enter("a"), Enter("b"), Enter("c"));
        foreach (var player in (Player[])[right, wrong, alsoRight]) player.Say(MessageKind.PlayerData);
        Run(30);
        right.Hash(30, 1);
        alsoRight.Hash(30, 1);
        wrong.Hash(30, 2);
        right.Say(MessageKind.Leave);
        alsoRight.Say(MessageKind.Leave);
        Run(120, wrong.Follow);
        Assert.False(wrong.IsKicked);
        Assert.InRange(wrong.Newest, 150, 152);
    }

    /// He has got a frame and plays on with it, but those who could confirm it are gone.
    [Fact]
    public void A_raid_goes_on_with_those_who_came_late()
    {
        var first = Enter("a");
        first.Say(MessageKind.PlayerData);
        for (var tick = 0; tick < 40; tick++)
        {
            Run(60, first.Follow);
            first.Hash(tick * 60, 1);
        }

        var late = Enter("b");
        Run(60);
        late.Hash(_room.Tick / 30 * 30, 1);
        _room.Lose(first.Member);
        Run(120, late.Follow);
        Assert.False(late.IsKicked);
        Assert.InRange(_room.Tick, 2570, 2590);
    }

    [Theory]
    [InlineData(40_000)]
    [InlineData(399_000)]   // The relay takes none that is much larger.
    public void Who_comes_while_a_frame_is_on_its_way_gets_it_too(int bytes)
    {
        var raid = Pack(bytes);
        var hash = SnapshotHash.OfPacked(raid)!.Value;
        var first = Enter("a");
        first.Say(MessageKind.PlayerData);
        for (var i = 0; i < 130; i++)
        {
            Play(30);
            first.Give(first.Wanted, raid);
        }

        Assert.Equal(2, first.FramesGiven);
        var late = Enter("b");
        Play(30);
        var later = Enter("c");
        first.Give(3900, raid);
        Assert.Equal([3900], late.Frames);
        Assert.Equal([3900], later.Frames);

        void Play(int ticks) => Run(ticks, () =>
        {
            first.Follow();
            if (_room.Tick % 30 == 0) first.Hash(_room.Tick, hash);
        });
    }

    /// On a slow machine a frame takes so long that what came after it may be forgotten already.
    [Fact]
    public void Who_comes_after_a_frame_that_took_its_time_still_gets_all_commands()
    {
        var first = Enter("a");
        first.Say(MessageKind.PlayerData);
        Play(3600);
        for (var i = 0; i < 16; i++)
        {
            first.Say(MessageKind.Command, 1);
            Play(30);
        }

        first.Give(first.Wanted);
        Play(30);
        var late = Enter("b");
        Play(30);
        Assert.False(late.IsKicked);
        first.Give(first.Wanted);
        Play(30);
        Assert.Single(late.Frames);

        void Play(int ticks) => Run(ticks, () =>
        {
            first.Follow();
            if (_room.Tick % 30 == 0) first.Hash(_room.Tick, Right);
        });
    }

    /// Checksums travel twice, and the second copy may take its time.
    [Fact]
    public void Who_was_helped_is_not_told_again_that_he_was_wrong()
    {
        Player[] players = [Enter("a"), Enter("b"), Enter("c")];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(60);
        foreach (var player in players) player.Hash(30, player == players[2] ? 2ul : 1);
        foreach (var player in players) player.Hash(60, 1);
        players[2].Hash(30, 2);
        Assert.Equal([0, 0, 1], players.Select(player => player.Differences));
    }

    /// Each player is one letter, his squad, with the raid that he sees. Nobody is outvoted by the number of a squad's members.
    [Theory]
    [InlineData("x1 y2", "called off")]
    [InlineData("x1 x1 y2", "called off")]
    [InlineData("x1 y1 z2", "2")]
    [InlineData("x1 y2 z1", "1")]
    [InlineData("x1 x2 x2", "0")]
    [InlineData("x1 x2 y1", "1")]
    [InlineData("-1 -2", "1")]   // Nobody says who belongs together.
    [InlineData("x1 y1 z1", "")]
    public void Most_squads_say_what_is_true(string seen, string wrong)
    {
        var raids = seen.Split(' ');
        var room = new RoomSessionTests(slots: raids.Length);
        Player[] players = [.. raids.Select((raid, i) => room.Enter($"{i}", raid[0] == '-' ? null : new Pass(raid[..1])))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        room.Run(35);
        for (var i = 0; i < players.Length; i++) players[i].Hash(30, raids[i][1]);
        Assert.All(players, player => Assert.Equal((wrong == "called off", false), (player.IsCalledOff, player.IsKicked)));
        if (wrong != "called off") Assert.Equal(wrong, string.Concat(players.Select((player, i) => player.Differences > 0 ? $"{i}" : "")));
    }

    [Fact]
    public void Whose_line_broke_in_a_raid_that_was_called_off_hears_it_when_he_is_back()
    {
        Player[] players = [Enter("a", new Pass("x")), Enter("b", new Pass("y")), Enter("c", new Pass("z"))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(35);
        players[2].Hash(30, 3);
        _room.Lose(players[2].Member);
        players[0].Hash(30, 1);
        players[1].Hash(30, 2);
        Assert.True(players[1].IsCalledOff);
        Assert.True(_room.IsAwaited);
        Assert.True(Enter("c", new Pass("z")).IsCalledOff);
    }

    /// Or changed clients would be there a second before the others, and these would all take over what they make up meanwhile.
    [Theory]
    [InlineData(1, 1, false)]
    [InlineData(35, 1, true)]
    [InlineData(1, 2, false)]
    [InlineData(50, 2, false)]
    public void Who_comes_first_decides_nothing_for_those_who_come(int seconds, int liars, bool hadCompany)
    {
        var room = new RoomSessionTests(slots: 9);
        var raids = new Dictionary<Player, ulong>();
        var first = Enumerable.Range(0, liars).Select(i => Come($"liar {i}")).ToArray();
        if (hadCompany)
        {
            var company = Come("company");
            Play(300);
            raids.Remove(company);
            company.Say(MessageKind.Leave);
        }

        foreach (var liar in first) raids[liar] = 7;
        Play(seconds * 60);
        var honest = Enumerable.Range(0, liars + 1).Select(i => Come($"{i}")).ToArray();
        Play((62 * 60) - room._room.Tick);
        Assert.All(first, liar => Assert.Equal(1, liar.Differences));
        Assert.All(honest, player => Assert.Equal((0, false), (player.Differences, player.IsCalledOff)));
        Assert.Empty(honest.SelectMany(player => player.Frames));

        Player Come(string squad)
        {
            var player = room.Enter(squad, new Pass(squad));
            player.Say(MessageKind.PlayerData);
            Assert.False(player.IsWithoutFrame);
            raids[player] = Right;
            return player;
        }

        void Play(int ticks) => room.Run(ticks, () =>
        {
            foreach (var (player, raid) in raids)
            {
                player.Follow();
                if (room._room.Tick % 30 == 0) player.Hash(room._room.Tick, raid);
            }
        });
    }

    /// Of five who were matched. The liars are there before the rest.
    [Theory]
    [InlineData(2, 5)]
    [InlineData(1, 4)]  // The last one could change nothing, and may never come.
    public void As_soon_as_most_of_those_who_were_matched_agree_whoever_differs_is_set_right(int liars, int enough)
    {
        var room = new RoomSessionTests(slots: 9);
        var players = new List<Player>();
        while (players.Count < enough)
        {
            Assert.All(players, player => Assert.Equal(0, player.Differences));
            players.Add(room.Enter($"{players.Count}", new Pass($"{players.Count}", Matched: 5)));
            players[^1].Say(MessageKind.PlayerData);
            Play(90);
        }

        Assert.Equal(players.Select((_, i) => i < liars ? 1 : 0), players.Select(player => player.Differences));

        void Play(int ticks) => room.Run(ticks, () =>
        {
            for (var i = 0; i < players.Count; i++)
            {
                players[i].Follow();
                if (room._room.Tick % 30 == 0) players[i].Hash(room._room.Tick, i < liars ? 7 : Right);
            }
        });
    }

    /// Three of five have slow machines.
    [Fact]
    public void Who_loads_the_raid_until_the_room_closes_still_has_his_say()
    {
        var room = new RoomSessionTests(slots: 9);
        Player[] players = [.. Enumerable.Range(0, 5).Select(i => room.Enter($"{i}", new Pass($"{i}", Matched: 5)))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        room.Run(58 * 60, () =>
        {
            for (var i = 0; i < players.Length; i++)
            {
                players[i].Follow();
                if (room._room.Tick % 30 == 0 && (i < 2 || room._room.Tick > 55 * 60)) players[i].Hash(room._room.Tick, i < 2 ? 7 : Right);
            }
        });
        Assert.Equal([1, 1, 0, 0, 0], players.Select(player => player.Differences));
    }

    /// Or a guest would outvote his whole squad by leaving and coming back.
    [Fact]
    public void Whoever_comes_again_has_no_second_vote()
    {
        var squad = new Pass("x", IsLed: true);
        Player[] honest = [Enter("a", squad), Enter("b", squad)];
        foreach (var player in honest) player.Say(MessageKind.PlayerData);
        Run(35);
        for (var i = 0; i < 3; i++)
        {
            var guest = Enter("c", squad);
            guest.Say(MessageKind.PlayerData);
            guest.Hash(30, 7);
            _room.Lose(guest.Member);
        }

        foreach (var player in honest) player.Hash(30, Right);
        Assert.All(honest, player => Assert.Equal(0, player.Differences));
    }

    /// Or she would come back to a raid in which her guest has killed her.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]   // All rivals have left.
    public void A_guest_decides_nothing_while_his_leaders_line_is_broken(bool isLed)
    {
        var squad = new Pass("x", isLed, Matched: isLed ? 0 : 3);
        var (leader, guest) = (Enter("a", squad), Enter("b", squad));
        if (!isLed) Enter("c", new Pass("y", Matched: 3)).Say(MessageKind.Leave);
        foreach (var player in (Player[])[leader, guest]) player.Say(MessageKind.PlayerData);
        Play(300, isThere: true);
        _room.Lose(leader.Member);
        Play(600, isThere: false);
        Assert.Equal(0, guest.Differences);
        leader = Enter("a", squad);

        // On her way to the present.
        for (var tick = 600; tick <= 900; tick += 30) leader.Hash(tick, Right);
        Play(60, isThere: true);
        Assert.Equal((0, 0, 1), (leader.Differences, leader.Frames.Count, guest.Differences));

        void Play(int ticks, bool isThere) => Run(ticks, () =>
        {
            guest.Follow();
            if (isThere) leader.Follow();
            if (_room.Tick % 30 != 0) return;
            guest.Hash(_room.Tick, _room.Tick > 300 ? 7 : Right);
            if (isThere) leader.Hash(_room.Tick, Right);
        });
    }

    /// Into a leader's room comes nobody but his squad: it needn't wait for others' word.
    [Theory]
    [InlineData(false, 60)]
    [InlineData(true, 1)]
    public void A_raid_is_called_off_or_set_right_when_nobody_can_come_who_would_know(bool isLed, int seconds)
    {
        Player[] players = [Enter("a", new Pass("x", isLed)), Enter("b", new Pass(isLed ? "x" : "y", isLed))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Play((seconds * 60) - 40);
        Assert.All(players, player => Assert.Equal((false, 0), (player.IsCalledOff, player.Differences)));
        Play(50);
        Assert.All(players, player => Assert.Equal(!isLed, player.IsCalledOff));
        Assert.Equal(isLed ? 1 : 0, players[1].Differences);

        void Play(int ticks) => Run(ticks, () =>
        {
            for (var i = 0; i < players.Length; i++)
            {
                players[i].Follow();
                if (_room.Tick % 30 == 0) players[i].Hash(_room.Tick, (ulong)i);
            }
        });
    }

    /// As in `Most_squads_say_what_is_true`, but lines break (~). Who is told that he is wrong meanwhile, when they are back, and if
    /// they never come back?
    [Theory]
    [InlineData("x2 z1~", "", "called off", "")]
    [InlineData("x1 y2 z1~", "", "1", "called off")]
    [InlineData("w1 x1 y2 z1~", "", "2", "2")]
    [InlineData("v1 w1 x1 y2 z1~", "3", "3", "3")]
    [InlineData("v2 w2 x1 y1~ z1~", "", "01", "2")]    // Liars gain nothing by others' bad lines, only by their leaving.
    [InlineData("x1~ x2", "", "1", "")]    // Mates: the first one leads.
    public void Nobody_decides_what_others_find_when_their_lines_are_back(string seen, string meanwhile, string back, string gone)
    {
        foreach (var comesBack in (bool[])[true, false])
        {
            var raids = seen.Split(' ');
            var room = new RoomSessionTests(slots: raids.Length);
            Player[] players = [.. raids.Select((_, i) => Enter(i))];
            foreach (var player in players) player.Say(MessageKind.PlayerData);
            room.Run(20);
            int[] away = [.. Enumerable.Range(0, raids.Length).Where(i => raids[i].EndsWith('~'))];
            foreach (var i in away) room._room.Lose(players[i].Member);
            Play(300);
            Assert.Equal(meanwhile, Told());
            if (comesBack) Array.ForEach(away, i => players[i] = Enter(i));

            Play(comesBack ? 60 : 3600);
            Assert.Equal(comesBack ? back : gone, Told());

            Player Enter(int i) => room.Enter($"{i}", new Pass(raids[i][..1], Matched: raids.Length));

            string Told() => players.Any(player => player.IsCalledOff) ? "called off"
                : string.Concat(players.Select((player, i) => player.Differences > 0 ? $"{i}" : ""));

            void Play(int ticks) => room.Run(ticks, () =>
            {
                for (var i = 0; i < players.Length; i++)
                {
                    players[i].Follow();
                    if (room._room.Tick % 30 == 0) players[i].Hash(room._room.Tick, raids[i][1]);
                }
            });
        }
    }

    /// Without an agreed frame nobody could come back, and who is silent would have the raid for himself.
    [Theory]
    [InlineData("plays")]
    [InlineData("comes and goes")]
    [InlineData("comes and goes, and never plays")]
    public void Who_never_says_what_he_sees_keeps_nobody_out(string how)
    {
        var comesAndGoes = how != "plays";
        var (silent, honest) = (Enter("a", new Pass("x"), plays: how != "comes and goes, and never plays"), Enter("b", new Pass("y")));
        silent.Say(MessageKind.PlayerData);
        honest.Say(MessageKind.PlayerData);
        for (var second = 0; second < 145; second++)
        {
            if (comesAndGoes && second % 20 == 19) _room.Lose(silent.Member);
            if (comesAndGoes && second % 40 == 39) silent = Enter("a", new Pass("x"), plays: how == "comes and goes");
            Play(60);
        }

        _room.Lose(honest.Member);
        Play(30 * 60);
        honest = Enter("b", new Pass("y"));
        Play(60);
        Assert.Equal((false, Right), (honest.IsCalledOff, honest.Hashes.FirstOrDefault()));

        void Play(int ticks) => Run(ticks, () =>
        {
            silent.Follow();
            honest.Follow();
            if (_room.Tick % 30 == 0) honest.Hash(_room.Tick, Right);
            honest.Give(honest.Wanted);
        });
    }

    /// A rival may do his part late, seldom, in part or never. Whoever loses his line meanwhile goes on from the raid that both had.
    [Theory]
    [InlineData("votes 130 ticks late")]
    [InlineData("votes 230 ticks late")]
    [InlineData("votes 470 ticks late")]
    [InlineData("votes twice a minute")]
    [InlineData("votes, stays away, and says nothing for a while")]
    [InlineData("gives no frame")]
    [InlineData("gives a byte a second")]
    [InlineData("gives a frame without an end")]
    public void Whatever_a_rival_leaves_undone_the_other_gets_back_into_the_raid(string trick)
    {
        foreach (var second in (int[])[10, 40, 100, 120, 140, 160, 180, 200])
        {
            new RoomSessionTests().BreakLine(trick, second, secondsAway: 2);
            new RoomSessionTests().BreakLine(trick, second, secondsAway: 58);
        }
    }

    private void BreakLine(string trick, int second, int secondsAway)
    {
        var (rival, honest) = (Enter("a", new Pass("x")), Enter("b", new Pass("y")));
        rival.Say(MessageKind.PlayerData);
        honest.Say(MessageKind.PlayerData);
        Play(second * 60);
        _room.Lose(honest.Member);
        Play(secondsAway * 60);
        honest = Enter("b", new Pass("y"));
        Play(5 * 60);
        Assert.Equal((second, secondsAway, false, false), (second, secondsAway, honest.IsCalledOff, honest.IsWithoutFrame));
        Assert.All(honest.Hashes, frame => Assert.Equal(Right, frame));

        void Play(int ticks) => Run(ticks, () =>
        {
            honest.Follow();
            honest.GiveInTime(_room.Tick);
            if (_room.Tick % 30 == 0 && !honest.IsWithoutFrame) honest.Hash(_room.Tick, Right);
            rival.Follow();
            Cheat(_room.Tick);
        });

        void Cheat(int tick)
        {
            var cycle = tick % (105 * 60);
            var votedFor = trick switch
            {
                "votes 130 ticks late" => tick - 130,
                "votes 230 ticks late" => tick - 230,
                "votes 470 ticks late" => tick - 470,
                "votes twice a minute" when tick % 1800 != 0 => 1,
                "votes, stays away, and says nothing for a while" when cycle != 0 => 1,
                _ => tick,
            };
            if (votedFor % 30 == 0) rival.Hash(votedFor, Right);

            if (trick.StartsWith("votes, stays") && cycle == 1) _room.Lose(rival.Member);
            if (trick.StartsWith("votes, stays") && cycle == 59 * 60) rival = Enter("a", new Pass("x"));
            if (trick == "gives a byte a second" && tick % 60 == 0) rival.Give(rival.Wanted, [1], left: 50);
            if (trick == "gives a frame without an end") rival.Give(rival.Wanted, new byte[9999], left: 1);
        }
    }

    /// It runs through all that has happened since, and would begin anew with another frame.
    [Fact]
    public void Who_has_taken_a_frame_gets_no_further_one_on_his_way_to_the_present()
    {
        var first = Enter("a");
        first.Say(MessageKind.PlayerData);
        Play(3900);
        var late = Enter("b");
        Play(180);
        late.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        Play(1800);
        Assert.Single(late.Frames);

        void Play(int ticks) => Run(ticks, () =>
        {
            first.Follow();
            first.GiveInTime(_room.Tick);
            if (_room.Tick % 30 == 0) first.Hash(_room.Tick, Right);
        });
    }

    /// A frame is a hundred times what hands say in a second.
    [Theory]
    [InlineData("is wrong and right by turns")]
    [InlineData("has taken a frame that never came")]
    public void Nobody_has_to_send_his_frame_all_the_time(string trick)
    {
        Player[] honest = [Enter("a", new Pass("x")), Enter("b", new Pass("y"))];
        foreach (var player in honest) player.Say(MessageKind.PlayerData);
        Play(3900, static () => { });
        var other = Enter("c", new Pass("z"));
        Play(3 * 60 * 60, Cheat);
        Assert.InRange(honest.Sum(player => player.FramesGiven), 5, 40);

        void Cheat()
        {
            other.Follow();
            if (_room.LockOf("c") == default && (other.IsCalledOff || other.IsKicked)) other = Enter("c", new Pass("z"));
            if (trick == "has taken a frame that never came") other.Say(MessageKind.SnapshotTaken, 0, 0, 0);
            if (_room.Tick % 30 == 5) other.Hash(_room.Tick - 5, _room.Tick % 60 == 5 ? Right : 5);
        }

        void Play(int ticks, Action cheat) => Run(ticks, () =>
        {
            foreach (var player in honest)
            {
                player.Follow();
                player.GiveInTime(_room.Tick);
                if (_room.Tick % 30 == 0) player.Hash(_room.Tick, Right);
            }

            cheat();
        });
    }

    /// Or a rival would keep out whoever lost his line.
    [Fact]
    public void A_frame_that_is_another_raid_is_its_givers_fault()
    {
        var (liar, honest) = (Enter("a"), Enter("b"));
        liar.Say(MessageKind.PlayerData);
        honest.Say(MessageKind.PlayerData);
        Play(3900);
        var late = Enter("c");
        Play(60);
        Assert.Equal([Right], late.Hashes);
        Assert.Equal(1, liar.FramesGiven);

        // He says nothing any more that counts for others, either.
        Run(30);
        honest.Hash(_room.Tick / 30 * 30, Right);
        liar.Hash(_room.Tick / 30 * 30, 5);
        Assert.Equal((1, 0), (liar.Differences, honest.Differences));

        void Play(int ticks) => Run(ticks, () =>
        {
            liar.Follow();
            honest.Follow();
            if (_room.Tick % 30 == 0) liar.Hash(_room.Tick, Right);
            if (_room.Tick % 30 == 0) honest.Hash(_room.Tick, Right);
            liar.Give(liar.Wanted, Pack(99));
            honest.Give(honest.Wanted);
        });
    }

    /// He goes on from what both had agreed on, and sees for himself what came after it.
    [Fact]
    public void A_rival_cannot_change_the_raid_while_the_other_is_away()
    {
        var (rival, other) = (Enter("a", new Pass("x")), Enter("b", new Pass("y")));
        rival.Say(MessageKind.PlayerData);
        other.Say(MessageKind.PlayerData);
        Play(Right, 3900);
        _room.Lose(other.Member);
        Play(7, 1800);

        other = Enter("b", new Pass("y"));
        Play(7, 2);
        Assert.Equal([Right], other.Hashes);
        other.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        Play(7, 60);
        other.Hash(_room.Tick / 30 * 30, Right);
        Assert.Equal((true, true, 0), (rival.IsCalledOff, other.IsCalledOff, other.Differences));

        void Play(ulong rivals, int ticks) => Run(ticks, () =>
        {
            rival.Follow();
            other.Follow();
            if (_room.Tick % 30 == 0) rival.Hash(_room.Tick, rivals);
            if (_room.Tick % 30 == 0 && rivals == Right) other.Hash(_room.Tick, Right);
            rival.Give(rival.Wanted);
            other.Give(other.Wanted);
        });
    }

    [Fact]
    public void Who_can_read_no_frame_at_all_goes_home_with_his_things_and_harms_nobody()
    {
        var honest = Enter("a");
        honest.Say(MessageKind.PlayerData);
        Play(3900);
        var picky = Enter("b");
        for (var i = 0; i < 20 && !picky.IsCalledOff; i++)
        {
            Play(40);
            picky.Say(MessageKind.SnapshotRefused, 0, 0, 0);
        }

        Assert.Equal((true, false), (picky.IsCalledOff, honest.IsCalledOff || honest.IsKicked));
        Assert.InRange(picky.Frames.Count, 5, 7);

        void Play(int ticks) => Run(ticks, () =>
        {
            honest.Follow();
            if (_room.Tick % 30 == 0) honest.Hash(_room.Tick, Right);
            honest.Give(honest.Wanted);
        });
    }

    [Fact]
    public void A_raid_waits_for_the_one_who_has_come_furthest()
    {
        var player = Enter("a");
        player.Say(MessageKind.PlayerData);
        Run(10_000);
        Assert.InRange(_room.Tick, 4000, 4096);
        Run(300, player.Follow);
        Assert.False(player.IsKicked);
        Assert.InRange(_room.Tick, 4300, 4396);
    }

    [Fact]
    public void Other_speeds_than_the_games_are_refused()
    {
        var hasty = new Player(this);
        hasty.Member = _room.Enter("a", hasty)!;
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

            // Leaving is no nonsense.
            if (bytes.Length > 0) bytes[0] = (byte)random.Next((int)MessageKind.Leave);
            other.Say(bytes);
            if (i % 20 == 0) Run(1);
        }

        Assert.False(honest.IsKicked);
        Assert.InRange(honest.Newest, 900, 1000);
        Assert.All(Enumerable.Range(honest.Newest - 100, 100), tick => Assert.False(honest.Sees(tick).Inputs[0].Absent));
    }

    private Player Enter(string user, Pass? pass = null, bool plays = true)
    {
        var player = new Player(this);
        player.Member = _room.Enter(user, player, pass)!;
        if (plays) player.Say(MessageKind.Join, 60, 1, 2, 3);
        return player;
    }

    /// Chance can't be packed any smaller.
    private static byte[] Pack(int bytes)
    {
        var (content, packed) = (new byte[bytes], new byte[BrotliEncoder.GetMaxCompressedLength(bytes)]);
        new Random(1).NextBytes(content);
        Assert.True(BrotliEncoder.TryCompress(content, packed, out var length));
        return packed[..length];
    }

    private void Run(int ticks, Action? eachTick = null)
    {
        for (var i = 0; i < ticks; i++)
        {
            _room.Advance(_now += TimeSpan.FromSeconds(1) / 60);
            eachTick?.Invoke();
        }
    }

    private class Line : IMemberLine
    {
        public bool IsKicked { get; private set; }
        public virtual void Send(ReadOnlySpan<byte> message, Lane lane) { }
        public void Kick() => IsKicked = true;
        public bool IsCalledOff { get; private set; }
        public void CallOff() => IsCalledOff = true;
    }

    /// Somebody in the room who reads the ticks that come.
    private sealed class Player(RoomSessionTests test) : Line
    {
        private readonly Dictionary<int, (PlayerInput[] Inputs, int Commands, int Players)> _ticks = [];
        private readonly PlayerInput[] _inputs = Baseline.Empty(9).Inputs;
        private int _asked;

        /// He has come late: without a frame he can't tell anything.
        public bool IsWithoutFrame { get; private set; }

        public SessionMember Member { get; set; } = null!;
        public int Newest { get; private set; }

        /// What the relay passed on of commands and the like.
        public int BytesOfOthers { get; private set; }

        public int BytesOfReports { get; private set; }

        public int FramesGiven { get; private set; }

        /// The relay has asked last for his frame of this tick.
        public int Wanted { get; private set; }

        /// So often he was told that his frame is wrong.
        public int Differences { get; private set; }

        /// The ticks of the frames that came.
        public List<int> Frames { get; } = [];

        /// Of the same frames.
        public List<ulong?> Hashes { get; } = [];

        public (PlayerInput[] Inputs, int Commands, int Players) Sees(int tick) => _ticks[tick];

        public void Say(MessageKind kind, params ReadOnlySpan<byte> content) => Say([(byte)kind, .. content]);

        public void Say(byte[] message) => test._room.Receive(Member, message, test._now);

        public void Press(int tick, params PlayerInput[] newestFirst)
        {
            var writer = new MessageWriter();
            new InputMessage { Tick = tick, Inputs = newestFirst }.Write(writer);
            Say(writer.Written.ToArray());
        }

        /// Tells which ticks have come, as every session does.
        public void Follow()
        {
            if (IsWithoutFrame) return;
            var writer = new MessageWriter();
            new InputMessage { Have = Newest, Newest = Newest, Inputs = new PlayerInput[InputMessage.Repeated] }.Write(writer);
            Say(writer.Written.ToArray());
        }

        public void Hash(int tick, ulong value) =>
            Say(new MessageWriter().Begin(MessageKind.Checksum).Tick(tick).Long(value).Written.ToArray());

        /// His frame of that tick.
        public void Give(int tick, byte[]? frame = null, int left = 0) =>
            Say(new MessageWriter().Begin(MessageKind.Snapshot).Tick(tick).Tick(left).Bytes(frame ?? Raid).Written.ToArray());

        /// As a slow machine does: it sends for two seconds, and has no old copies.
        public void GiveInTime(int now)
        {
            if (now == _asked + 120 && _asked + 30 - Wanted < NetworkedSession.CopyLifetime) Give(Wanted);
        }

        public override void Send(ReadOnlySpan<byte> bytes, Lane lane)
        {
            var message = new MessageReader(bytes);
            if (message.Kind == MessageKind.Start)
            {
                message.Bytes(3);
                Newest = message.Tick();
                IsWithoutFrame = Newest > 0;
            }

            if (message.Kind == MessageKind.SnapshotWanted) (FramesGiven, Wanted, _asked) = (FramesGiven + 1, message.Tick(), test._room.Tick);
            if (message.Kind == MessageKind.Differs) Differences++;
            if (message.Kind == MessageKind.SnapshotArrived)
            {
                IsWithoutFrame = false;
                Frames.Add(Baseline.Read(ref message, 3).Tick);
                Hashes.Add(SnapshotHash.OfPacked(message.Rest()));
            }

            if (message.Kind is MessageKind.SlotCommand or MessageKind.SlotPlayerData) BytesOfOthers += bytes.Length;
            if (message.Kind == MessageKind.PeerReport) BytesOfReports += bytes.Length;
            if (message.Kind != MessageKind.Ticks) return;
            var tick = message.Tick();
            message.Bytes(3);
            for (var records = message.Rest(); records.Length > 0; tick++)
            {
                var length = TickRecord.Measure(records);
                if (tick == Newest + 1)
                {
                    TickRecord.Read(records[..length], _inputs, out var commands, out var players);
                    _ticks[Newest = tick] = ([.. _inputs], commands, players);
                }

                records = records[length..];
            }
        }
    }
}
