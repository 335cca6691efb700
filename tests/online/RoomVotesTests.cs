/*
 * Lets the clients of a room report differing checksums and checks whom the room sets right, whom
 * it leaves alone and when it calls the raid off. The usual path: players enter and say
 * PlayerData, the room runs some ticks, checksums come in by hand or from the callback of the run,
 * and the verdict is read from the players. The local Play functions look at captured variables
 * such as lies, over and the players at every tick, so the order of assignments and runs is the
 * script of a test. xUnit makes a new instance for every case, so the inherited room starts
 * afresh.
 */
namespace Draskel.Online.Tests;

/// Peers compare hashes of the raid. Who is set right when they differ?
public sealed class RoomVotesTests : PlayedRoom
{
    /// <summary>
    /// A liar hands out these bytes as his frame and reports their hash, so the two must belong
    /// together: only then do a player's Hashes tell whose raid he was given.
    /// </summary>
    private static readonly byte[] OtherRaid = Pack(200);
    private static readonly ulong Other = SnapshotHash.OfPacked(OtherRaid)!.Value;

    /// Each player is one letter, his squad, with the raid that he sees. A capital one leads his squad. Nobody is outvoted by the number of a
    /// squad's members, nor by guests who were there before their leaders.
    [Theory]
    [InlineData("x1 y2", "called off")]
    [InlineData("x1 x1 y2", "called off")]
    [InlineData("x1 y1 z2", "2")]
    [InlineData("x1 y2 z1", "1")]
    [InlineData("x1 x2 x2", "0")]
    [InlineData("X1 x2 y1", "1")]
    [InlineData("x2 X1 y1", "0")]
    [InlineData("x2 X1 y2 Y1 z1 Z1", "02")]
    [InlineData("x1 x2 y1", "")]    // Nobody knows who leads.
    [InlineData("-1 -2", "1")]   // Nobody says who belongs together.
    [InlineData("x1 y1 z1", "")]
    public void Most_squads_say_what_is_true(string seen, string wrong)
    {
        var raids = seen.Split(' ');
        var room = new PlayedRoom(slots: raids.Length);
        // The place in the string is the player's name and his turn to enter: in "x2 X1 y1" the
        // guest enters as "0" before his leader "1". A dash gives no pass, so the room has no
        // squads to go by.
        Player[] players = [.. raids.Select((raid, i) => room.Enter($"{i}", raid[0] == '-' ? null : PassOf(raids, i)))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        room.Run(35);
        // The digit goes in as a char, '1' as 49, but only equality matters here. The room doesn't
        // run afterwards, so the verdict must have fallen by the last checksum.
        for (var i = 0; i < players.Length; i++) players[i].Hash(30, raids[i][1]);
        Assert.All(players, player => Assert.Equal((wrong == "called off", false), (player.IsCalledOff, player.IsKicked)));
        // Lists the places of those who were told that they differ. In "x2 X1 y2 Y1 z1 Z1" all
        // three leaders say 1, so the guests at 0 and 2 are wrong: "02".
        if (wrong != "called off") Assert.Equal(wrong, string.Concat(players.Select((player, i) => player.Differences > 0 ? $"{i}" : "")));
    }

    /// <summary>
    /// Two of three agree on tick 30, so the third is outvoted, but both leave before the room runs
    /// on. He alone must then carry the raid further, although nobody is left whose frame could
    /// replace his.
    /// </summary>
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
        // The room stands at tick 30 here, so 120 more ticks lead to 150, the lower bound for the
        // newest tick he hears of.
        Run(120, wrong.Follow);
        Assert.False(wrong.IsKicked);
        Assert.InRange(wrong.Newest, 150, 152);
    }

    /// Checksums travel twice, and the second copy may take its time.
    [Fact]
    public void Who_was_helped_is_not_told_again_that_he_was_wrong()
    {
        Player[] players = [Enter("a"), Enter("b"), Enter("c")];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(60);
        // The last player is outvoted by two to one for tick 30. The next line has him agree on
        // tick 60, as if he had been helped by then.
        foreach (var player in players) player.Hash(30, player == players[2] ? 2ul : 1);
        foreach (var player in players) player.Hash(60, 1);
        // The late copy of the old checksum. If it were judged again, his count would be 2 instead
        // of 1.
        players[2].Hash(30, 2);
        Assert.Equal([0, 0, 1], players.Select(player => player.Differences));
    }

    /// <summary>
    /// Three squads see three different raids, so no two can outvote the third. The one whose line
    /// breaks has given his checksum before, which lets the room decide without waiting for him.
    /// </summary>
    [Fact]
    public void Whose_line_broke_in_a_raid_that_was_called_off_hears_it_when_he_is_back()
    {
        Player[] players = [Enter("a", new Pass("x")), Enter("b", new Pass("y")), Enter("c", new Pass("z"))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(35);
        players[2].Hash(30, 3);
        Room.Lose(players[2].Member);
        players[0].Hash(30, 1);
        players[1].Hash(30, 2);
        Assert.True(players[1].IsCalledOff);
        // The room must outlive its verdict: somebody is still away who has to be told, and the
        // next line brings him back for it.
        Assert.True(Room.IsAwaited);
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
        var room = new PlayedRoom(slots: 9);
        var raids = new Dictionary<Player, ulong>();
        // ToArray matters, as Come lets a player enter: a lazy sequence would bring in new players
        // whenever it was walked through.
        var first = Enumerable.Range(0, liars).Select(i => Come($"liar {i}")).ToArray();
        if (hadCompany)
        {
            var company = Come("company");
            Play(300);
            // Whoever leaves must be out of the dictionary before the next run, since Play speaks
            // for everyone in it.
            raids.Remove(company);
            company.Say(MessageKind.Leave);
        }

        // Until now the liars have said what is right, if they had company. Only what they say
        // from here on differs, after somebody else has vouched for the raid.
        foreach (var liar in first) raids[liar] = 7;
        Play(seconds * 60);
        // One more than the liars, each a squad of his own: two against one, or three against two.
        var honest = Enumerable.Range(0, liars + 1).Select(i => Come($"{i}")).ToArray();
        // Fills up to tick 3720 in every row. With company and 35 seconds, 300 + 2100 ticks have
        // gone by, which leaves 1320.
        Play((62 * 60) - room.Room.Tick);
        Assert.All(first, liar => Assert.Equal(1, liar.Differences));
        Assert.All(honest, player => Assert.Equal((0, false), (player.Differences, player.IsCalledOff)));
        // Being free of differences isn't enough: an honest player who had been given the liars'
        // frame on entering would have taken over their raid without being told that he was wrong.
        Assert.Empty(honest.SelectMany(player => player.Frames));

        Player Come(string squad)
        {
            var player = room.Enter(squad, new Pass(squad));
            player.Say(MessageKind.PlayerData);
            Assert.False(player.IsWithoutFrame);
            raids[player] = Right;
            return player;
        }

        // Everyone reports on multiples of 30 only, so checksums of different players fall on the
        // same ticks and can be compared. The dictionary may change between runs, not within one.
        void Play(int ticks) => room.Run(ticks, () =>
        {
            foreach (var (player, raid) in raids)
            {
                player.Follow();
                if (room.Room.Tick % 30 == 0) player.Hash(room.Room.Tick, raid);
            }
        });
    }

    /// Of five who were matched. The liars are there before the rest.
    [Theory]
    [InlineData(2, 5)]
    [InlineData(1, 4)]  // The last one could change nothing, and may never come.
    public void As_soon_as_most_of_those_who_were_matched_agree_whoever_differs_is_set_right(int liars, int enough)
    {
        var room = new PlayedRoom(slots: 9);
        var players = new List<Player>();
        // One player comes every 90 ticks, time for three checksums. With two liars the third
        // honest player is the fifth to come, with one he is the fourth: three of the five matched
        // agree, whether or not the last one is there.
        while (players.Count < enough)
        {
            // Checked before each newcomer, so a verdict that falls one player too early fails
            // here. In the first round the list is empty and the check passes.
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
                if (room.Room.Tick % 30 == 0) players[i].Hash(room.Room.Tick, i < liars ? 7 : Right);
            }
        });
    }

    /// Three of five have slow machines.
    [Fact]
    public void Who_loads_the_raid_until_the_room_closes_still_has_his_say()
    {
        var room = new PlayedRoom(slots: 9);
        Player[] players = [.. Enumerable.Range(0, 5).Select(i => room.Enter($"{i}", new Pass($"{i}", Matched: 5)))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        room.Run(58 * 60, () =>
        {
            for (var i = 0; i < players.Length; i++)
            {
                players[i].Follow();
                // The two liars speak from the start, the other three only after tick 3300, so
                // their first checksum is that of 3330. Deciding for the two because they were
                // long alone would be wrong: it is still three against two.
                if (room.Room.Tick % 30 == 0 && (i < 2 || room.Room.Tick > 55 * 60)) players[i].Hash(room.Room.Tick, i < 2 ? 7 : Right);
            }
        });
        Assert.Equal([1, 1, 0, 0, 0], players.Select(player => player.Differences));
    }

    /// While somebody is silent fewer are enough, and the liar's word would leave these without a majority of all.
    [Theory]
    [InlineData(4, 2, 2)]   // He was the silent one.
    [InlineData(6, 5, 0)]
    [InlineData(8, 7, 0)]
    public void A_wrong_word_ends_no_raid_in_which_somebody_has_been_silent_for_long(int squads, int silent, int liar)
    {
        var room = new PlayedRoom(squads);
        Player[] players = [.. Enumerable.Range(0, squads).Select(i => room.Enter($"{i}", new Pass($"{i}")))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        // The lie begins after tick 12000 and lasts 600 ticks, so one squad has been silent for
        // 200 seconds by then. Of six squads, four still say what is right, one lies and one is
        // silent.
        room.Run(210 * 60, () =>
        {
            for (var i = 0; i < squads; i++)
            {
                players[i].Follow();
                // The liar speaks the truth until then, unless he is the silent one as well: then
                // his lie is the first thing he says, and the next line no longer skips him.
                var lies = i == liar && room.Room.Tick > 200 * 60;
                if (i == silent && !lies) continue;
                if (players[i].Wanted > 0) players[i].Give(players[i].Wanted);
                if (room.Room.Tick % 30 == 0) players[i].Hash(room.Room.Tick, lies ? 7 : Right);
            }
        });
        // He repeats his lie twenty times but must be told once, and nobody's raid may end.
        Assert.All(players, player => Assert.Equal((player == players[liar] ? 1 : 0, false), (player.Differences, player.IsCalledOff)));
    }

    /// The last one had nothing to say of the earlier tick, and is dead in the later one: then only the liar would stand against the first.
    [Fact]
    public void Whoever_is_outvoted_does_not_end_the_raid_by_what_he_had_said_before()
    {
        Player[] players = [Enter("a", new Pass("x")), Enter("b", new Pass("y")), Enter("c", new Pass("z"))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(65);
        // For tick 30 there is one word against another, as the third player says nothing of it.
        // This tie must not be settled by calling the raid off once tick 60 has shown who is
        // wrong.
        players[0].Hash(30, Right);
        players[1].Hash(30, 7);
        // The number in over has a bit for each slot: 4 is the third player. He still reports tick
        // 60, and his word makes it two to one against the second.
        players[0].Hash(60, Right, over: 4);
        players[1].Hash(60, 7, over: 4);
        players[2].Hash(60, Right, over: 4);
        Run(5);
        Assert.Equal([(0, false), (1, false), (0, false)], players.Select(static player => (player.Differences, player.IsCalledOff)));
    }

    /// While a third one hung for a moment, the first one lied. Where nobody says who belongs together, the lowest slot would win a tie.
    [Fact]
    public void Whoever_is_outvoted_has_no_say_in_other_ticks_either()
    {
        Player[] players = [Enter("liar"), Enter("b"), Enter("c")];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Run(65);
        // The liar is in the lowest slot and speaks of both ticks before the third player does, so
        // tick 60 stands one to one when tick 30 is decided.
        foreach (var tick in (int[])[30, 60])
        {
            players[0].Hash(tick, 7);
            players[1].Hash(tick, Right);
        }

        // Outvotes the liar for tick 30. The five ticks that follow give the room the chance to
        // judge tick 60 without his word; if it still counted, the second player could be told
        // that he was wrong.
        players[2].Hash(30, Right);
        Run(5);
        players[2].Hash(60, Right);
        Run(200);
        Assert.Equal([1, 0, 0], players.Select(static player => player.Differences));
    }

    /// Three of seven squads have been silent, and one of these lies while one of the others has yet to speak.
    [Fact]
    public void Copies_of_a_word_that_decides_nothing_are_not_answered_to_everybody()
    {
        const int squads = 7, late = 3, liar = 4, end = 200 * 60;
        var room = new PlayedRoom(squads);
        Player[] players = [.. Enumerable.Range(0, squads).Select(i => room.Enter($"{i}", new Pass($"{i}")))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        room.Run(end, () =>
        {
            for (var i = 0; i < squads; i++)
            {
                players[i].Follow();
                // Squads 4 to 6 never speak in the run, and squad 3 leaves out just the last tick.
                // At tick 12000 that makes three who say what is right, too few for a majority of
                // seven, and four who have yet to speak.
                if (i >= liar || room.Room.Tick % 30 > 0 || (i == late && room.Room.Tick == end)) continue;
                if (players[i].Wanted > 0) players[i].Give(players[i].Wanted);
                players[i].Hash(room.Room.Tick, Right);
            }
        });
        players[liar].Hash(end, 7);
        // Counted after the liar's first word, since that one may be answered. Only the fifty
        // copies must add nothing.
        var before = players[0].Agreements;
        for (var copies = 0; copies < 50; copies++) players[liar].Hash(end, 7);
        Assert.Equal(before, players[0].Agreements);
        Assert.DoesNotContain(players, static player => player.IsCalledOff);
    }

    /// Or a guest would outvote his whole squad by leaving and coming back.
    [Fact]
    public void Whoever_comes_again_has_no_second_vote()
    {
        var squad = new Pass("x", IsLed: true, Leader: "a");
        Player[] honest = [Enter("a", squad), Enter("b", squad)];
        foreach (var player in honest) player.Say(MessageKind.PlayerData);
        Run(35);
        // The guest enters, speaks and is lost three times before the others say a word. Counted
        // by entries it would be three for 7 against two for what is right.
        for (var i = 0; i < 3; i++)
        {
            var guest = Enter("c", squad);
            guest.Say(MessageKind.PlayerData);
            guest.Hash(30, 7);
            Room.Lose(guest.Member);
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
        // Two ways to have no rival who could decide: a led squad, or a match of three whose only
        // player of another squad leaves at once.
        var squad = new Pass("x", isLed, Matched: isLed ? 0 : 3, Leader: "a");
        var (leader, guest) = (Enter("a", squad), Enter("b", squad));
        if (!isLed) Enter("c", new Pass("y", Matched: 3)).Say(MessageKind.Leave);
        foreach (var player in (Player[])[leader, guest]) player.Say(MessageKind.PlayerData);
        Play(300, isThere: true);
        Room.Lose(leader.Member);
        // The leader is away from tick 300 to 900, and the guest lies all that time without
        // anybody to contradict him. He must not be told yet, but his word must not become the
        // truth either.
        Play(600, isThere: false);
        Assert.Equal(0, guest.Differences);
        // Play reads this variable, so the leader who has come back must replace the one whose
        // line broke.
        leader = Enter("a", squad);

        // On her way to the present.
        for (var tick = 600; tick <= 900; tick += 30) leader.Hash(tick, Right);
        Play(60, isThere: true);
        // She gets one frame to start from and is not told that she differs. Her word counts at
        // once against the guest's, who is now the one to be set right.
        Assert.Equal((0, 0, 1), (leader.Differences, leader.Frames.Count, guest.Differences));

        void Play(int ticks, bool isThere) => Run(ticks, () =>
        {
            guest.Follow();
            if (isThere) leader.Follow();
            if (Room.Tick % 30 != 0) return;
            guest.Hash(Room.Tick, Room.Tick > 300 ? 7 : Right);
            if (isThere) leader.Hash(Room.Tick, Right);
        });
    }

    /// Into a leader's room comes nobody but his squad: it needn't wait for others' word.
    [Theory]
    [InlineData(false, 60)]
    [InlineData(true, 1)]
    public void A_raid_is_called_off_or_set_right_when_nobody_can_come_who_would_know(bool isLed, int seconds)
    {
        Player[] players = [Enter("a", new Pass("x", isLed, Leader: "a")), Enter("b", new Pass(isLed ? "x" : "y", isLed, Leader: "a"))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        // Stops 40 ticks short of the limit: at 3560 where strangers might still come, and at 20
        // in a led squad, before the first checksum of tick 30. The next 50 ticks cross it.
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
                // The slot itself is the checksum, so the two differ on every tick they report:
                // one to one, which only a leader can settle.
                if (Room.Tick % 30 == 0) players[i].Hash(Room.Tick, (ulong)i);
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
    [InlineData("X1~ x2", "", "1", "")]
    [InlineData("X1~ x2 y2 z1", "", "12", "3")]
    public void Nobody_decides_what_others_find_when_their_lines_are_back(string seen, string meanwhile, string back, string gone)
    {
        // Both endings need a room of their own, as the first would leave its verdicts behind for
        // the second.
        foreach (var comesBack in (bool[])[true, false])
        {
            var raids = seen.Split(' ');
            var room = new PlayedRoom(slots: raids.Length);
            Player[] players = [.. raids.Select((_, i) => Enter(i))];
            foreach (var player in players) player.Say(MessageKind.PlayerData);
            // Lines break at tick 20, before the first checksum is due at 30: whoever is away has
            // given no word that could count for him.
            room.Run(20);
            int[] away = [.. Enumerable.Range(0, raids.Length).Where(i => raids[i].EndsWith('~'))];
            foreach (var i in away) room.Room.Lose(players[i].Member);
            // With "w1 x1 y2 z1~" only two of the four matched agree meanwhile, so nobody is told.
            // With a further squad v1 it is three of five, a majority whatever the missing one
            // would say, and y is told at once.
            Play(300);
            Assert.Equal(meanwhile, Told());
            if (comesBack) Array.ForEach(away, i => players[i] = Enter(i));

            // Whoever is back needs a second to be heard. If nobody comes, a minute has to pass
            // before the room decides without them: "v2 w2 x1 y1~ z1~" then stands two to one, and
            // x is told instead of v and w.
            Play(comesBack ? 60 : 3600);
            Assert.Equal(comesBack ? back : gone, Told());

            Player Enter(int i) => room.Enter($"{i}", PassOf(raids, i) with { Matched = raids.Length });

            string Told() => players.Any(player => player.IsCalledOff) ? "called off"
                : string.Concat(players.Select((player, i) => player.Differences > 0 ? $"{i}" : ""));

            void Play(int ticks) => room.Run(ticks, () =>
            {
                for (var i = 0; i < players.Length; i++)
                {
                    players[i].Follow();
                    if (room.Room.Tick % 30 == 0) players[i].Hash(room.Room.Tick, raids[i][1]);
                }
            });
        }
    }

    /// Or a single rival would decide meanwhile that he is dead.
    [Theory]
    [InlineData("loads the raid", 1, 0, 65)]
    [InlineData("hangs", 90, 0, 58)]
    [InlineData("comes back and loads the raid", 90, 12, 50)]
    [InlineData("comes back, and his line breaks again", 90, 20, 50)]
    [InlineData("hangs, and his rival had said nothing before", 150, 0, 47, 80)]
    [InlineData("comes back, and his line breaks again", 150, 12, 48, 62)]
    public void Nobody_is_overruled_while_he_is_silent(string who, int since, int away, int silent, int rivalSilent = 0)
    {
        // The last tick for which the rival gave a frame, so that he answers each wish once.
        var (isRivalSilent, given) = (false, 0);
        Player[] players = [Enter("a", new Pass("x", Matched: 2)), Enter("b", new Pass("y", Matched: 2))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        // The arguments are seconds. The first player takes part for the time given by since, or
        // is silent from the start if he is still loading; his rival says what is right until
        // then.
        Play(since, speaks: who != "loads the raid");
        isRivalSilent = true;
        Play(rivalSilent, speaks: true);
        isRivalSilent = false;
        if (away > 0) Return(away);
        if (who.EndsWith("again")) Return(silent);
        else Play(silent, speaks: false, lies: true);
        // All his silence must have cost him nothing, and any frame that he was given must be of
        // his own raid, although his rival has offered the other one since he fell silent.
        Assert.Equal((0, false), (players[0].Differences, players[0].IsCalledOff));
        Assert.All(players[0].Hashes, frame => Assert.Equal(Right, frame));

        // He catches up from where he was.
        players[0].Say(MessageKind.SnapshotTaken, 0, 0, 0);
        // Rounds down to a multiple of 30 and starts seven steps before it: at tick 3725 these are
        // the eight checksums from 3510 to 3720.
        for (var tick = (Room.Tick / 30 * 30) - 210; tick <= Room.Tick; tick += 30) players[0].Hash(tick, Right);
        Play(3, speaks: true, lies: true);
        // Now both have spoken, one against one. Nobody can be set right, so the raid ends for
        // both.
        Assert.Equal((0, true, true), (players[0].Differences, players[0].IsCalledOff, players[1].IsCalledOff));

        // Breaks his line, lets the rival lie for the time given and brings him back by his name
        // alone. The second at the end gives the room time to send him a frame while he is still
        // silent.
        void Return(int seconds)
        {
            Room.Lose(players[0].Member);
            Play(seconds, speaks: false, lies: true);
            players[0] = Enter("a");
            Play(1, speaks: false, lies: true);
        }

        void Play(int seconds, bool speaks, bool lies = false) => Run(seconds * 60, () =>
        {
            players[1].Follow();
            if (players[1].Wanted > given) players[1].Give(given = players[1].Wanted, lies ? OtherRaid : Raid);
            if (speaks)
            {
                players[0].Follow();
                players[0].GiveInTime(Room.Tick);
            }

            if (Room.Tick % 30 != 0) return;
            if (!isRivalSilent) players[1].Hash(Room.Tick, lies ? Other : Right);
            if (speaks) players[0].Hash(Room.Tick, Right);
        });
    }

    /// Or he would pull his cable until nobody can tell him, and have back what his rival has taken from him.
    [Fact]
    public void Whoever_stays_away_until_his_own_raid_is_forgotten_takes_the_others_word_for_it()
    {
        Player[] players = [Enter("a", new Pass("x", Matched: 2)), Enter("b", new Pass("y", Matched: 2))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        Play(90, speaks: true);
        // He comes back four times without ever saying a word. Each round takes 58 seconds, and
        // for three of them the room still has his raid for him; in the fourth he gets the one his
        // rival made up.
        foreach (var seen in (ulong[])[Right, Right, Right, Other])
        {
            Room.Lose(players[0].Member);
            Play(57, speaks: false);
            players[0] = Enter("a");
            Play(1, speaks: false);
            Assert.Equal((false, false, seen), (players[0].IsCalledOff, players[1].IsCalledOff, Assert.Single(players[0].Hashes)));
        }

        void Play(int seconds, bool speaks) => Run(seconds * 60, () =>
        {
            // While he is silent the range leaves out slot 0, and only the rival follows, gives
            // frames and reports. It is taken anew at each tick and so finds the player who has
            // come back.
            foreach (var player in players[(speaks ? 0 : 1)..])
            {
                player.Follow();
                player.Give(player.Wanted, speaks ? Raid : OtherRaid);
                if (Room.Tick % 30 == 0) player.Hash(Room.Tick, speaks ? Right : Other);
            }
        });
    }

    /// Or a dead rival would end the raid for the last one who is left, or let his character stand there for everybody to hit.
    [Theory]
    [InlineData("stays", 10)]
    [InlineData("leaves and looks in again", 10)]
    [InlineData("leaves and looks in again", 70)]
    public void For_whom_the_raid_is_over_has_no_say_in_it_and_does_not_keep_it_running(string who, int since)
    {
        var (over, lies) = (0, false);
        var (player, rival) = (Enter("a", new Pass("x", Matched: 2)), Enter("b", new Pass("y", Matched: 2)));
        foreach (var each in (Player[])[player, rival]) each.Say(MessageKind.PlayerData);
        Play(since);
        // Bit 1 is the rival's slot. Both report for a second that the raid is over for him,
        // before he starts to lie: his death is agreed on and not just claimed.
        over = 2;
        Play(1);
        lies = true;
        if (who != "stays")
        {
            rival.Say(MessageKind.Leave);
            rival = Enter("b");
            rival.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        }

        Play(5);
        Assert.Equal((false, 0), (player.IsCalledOff, player.Differences));

        Room.Lose(player.Member);
        var tick = Room.Tick;
        Play(59);
        // Run goes on for 59 seconds, but the room's tick must not move: the only one still there
        // is the one for whom the raid is over.
        Assert.Equal(tick, Room.Tick);
        player = Enter("a");
        Play(1);
        // One second with the living player is about 60 ticks; the 59 seconds without him must not
        // be made up for.
        Assert.InRange(Room.Tick, tick + 55, tick + 65);

        // In the end he has the raid to himself.
        Room.Lose(player.Member);
        Play(70);
        // The room stood about 60 ticks further when the line broke again. If it waits some 60 of
        // the 70 seconds and then runs for ten, it ends near tick + 660, the middle of the range.
        Assert.InRange(Room.Tick, tick + 600, tick + 720);

        void Play(int seconds) => Run(seconds * 60, () =>
        {
            player.Follow();
            player.Give(player.Wanted);
            rival.Follow();
            if (Room.Tick % 30 != 0) return;
            rival.Hash(Room.Tick, lies ? Other : Right, over);
            player.Hash(Room.Tick, Right, over);
        });
    }

    /// He may have won. The last rival would else make up how he has died.
    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void For_whom_the_raid_ends_while_his_line_is_broken_sees_on_his_own_machine_how(bool hasMateLeft, bool hasLeftOnce)
    {
        var (over, lies, squad) = (0, false, new Pass("x", Matched: 3, Leader: "a"));
        var (mate, player, rival) = (Enter("a", squad), Enter("b", squad), Enter("c", new Pass("y", Matched: 3)));
        // Play speaks for those in this list only, so whoever is lost or leaves must be taken out,
        // and whoever comes back put in.
        List<Player> there = [mate, player, rival];
        foreach (var each in there) each.Say(MessageKind.PlayerData);
        Play(3);
        if (hasLeftOnce)
        {
            there.Remove(player);
            player.Say(MessageKind.Leave);
            Play(3);
            there.Add(player = Enter("b", squad));
            player.Say(MessageKind.PlayerData);
        }

        Play(87);
        Room.Lose(player.Member);
        there.Remove(player);
        // Bits 0 and 1: the raid is over for the mate and for the player whose line has just
        // broken. For two seconds this is reported together with the right checksum, before the
        // rival begins to lie.
        over = 3;
        Play(2);
        if (hasMateLeft)
        {
            there.Remove(mate);
            mate.Say(MessageKind.Leave);
        }

        lies = true;
        Play(40);
        there.Add(player = Enter("b"));
        Play(3);
        player.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        Play(60);
        // One frame in all, and it is of the raid before the lie, though the rival has offered the
        // other one for 40 seconds, in the last case with nobody there to contradict him.
        Assert.Equal([Right], player.Hashes);
        Assert.All(there, each => Assert.Equal((0, false), (each.Differences, each.IsCalledOff)));

        void Play(int seconds) => Run(seconds * 60, () =>
        {
            foreach (var each in there)
            {
                var isLiar = lies && each == rival;
                each.Follow();
                each.Give(each.Wanted, isLiar ? OtherRaid : Raid);
                if (Room.Tick % 30 == 0) each.Hash(Room.Tick, isLiar ? Other : Right, over);
            }
        });
    }

    /// Whoever is taken for dead and isn't finds his things at home.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_dead_rival_who_says_nothing_keeps_no_raid_running_and_ends_it_only_for_himself(bool denies)
    {
        var (over, isSilent) = (0, false);
        var (player, rival) = (Enter("a", new Pass("x", Matched: 2)), Enter("b", new Pass("y", Matched: 2)));
        foreach (var each in (Player[])[player, rival]) each.Say(MessageKind.PlayerData);
        Play(90);
        (over, isSilent) = (2, true);
        Play(25);
        Room.Lose(player.Member);
        var tick = Room.Tick;
        // The dead rival still follows but reports nothing, so his presence alone must not move
        // the tick.
        Play(50);
        Assert.Equal(tick, Room.Tick);

        player = Enter("a");
        Play(3);
        player.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        Play(150);
        // Divides and multiplies to get the last multiple of 30. With over at 0 he denies his
        // death, and the raid is called off for him; if he admits it, his differing checksum
        // changes nothing.
        rival.Hash(Room.Tick / 30 * 30, Other, denies ? 0 : over);
        Play(3);
        Assert.Equal((0, false, denies), (player.Differences, player.IsCalledOff, rival.IsCalledOff));
        // The three runs since the player's return last 3 + 150 + 3 seconds, 9360 ticks, so the
        // raid has gone on without a stop.
        Assert.InRange(Room.Tick, tick + (150 * 60), tick + (160 * 60));

        void Play(int seconds) => Run(seconds * 60, () =>
        {
            player.Follow();
            player.Give(player.Wanted);
            rival.Follow();
            if (Room.Tick % 30 != 0) return;
            player.Hash(Room.Tick, Right, over);
            if (!isSilent) rival.Hash(Room.Tick, Right, over);
        });
    }

    /// While all who take part are away, a raid stands still for them.
    [Fact]
    public void A_leader_who_calls_his_living_mate_dead_does_not_stop_their_raid_again_and_again()
    {
        var (frames, squad) = (0, new Pass("x", IsLed: true, Leader: "a"));
        var (leader, mate) = (Enter("a", squad), Enter("b", squad));
        foreach (var each in (Player[])[leader, mate]) each.Say(MessageKind.PlayerData);
        Play(5, isLeaderThere: true);
        for (var i = 0; i < 5; i++)
        {
            Room.Lose(leader.Member);
            Play(50, isLeaderThere: false);
            leader = Enter("a");
            Play(5, isLeaderThere: true);
        }

        // The runs take 5 + 5 * 55 = 280 seconds. One stop of up to 60 is allowed, and 5 to spare;
        // if the room stood still at each of the five absences, only about 30 would be left.
        Assert.InRange(Room.Tick / 60, 280 - 60 - 5, 280);

        void Play(int seconds, bool isLeaderThere) => Run(seconds * 60, () =>
        {
            mate.Follow();
            mate.Give(mate.Wanted);
            // Answers once for each new frame: the count from the tick before shows whether one
            // has come.
            if (mate.Frames.Count > frames) mate.Say(MessageKind.SnapshotTaken, 0, 0, 0);
            frames = mate.Frames.Count;
            if (isLeaderThere)
            {
                leader.Follow();
                leader.Give(leader.Wanted);
                // The leader reports the mate in slot 1 as dead, while the mate's own checksums
                // below say nothing of the kind.
                if (Room.Tick % 30 == 0) leader.Hash(Room.Tick, Right, over: 2);
            }

            if (Room.Tick % 30 == 0) mate.Hash(Room.Tick, Right);
        });
    }

    /// <summary>
    /// Makes the pass from the letters alone. The leader's name is the place of the first entry
    /// with the same letter as a capital: in "x2 X1 y1" both of squad x get "1". Without such an
    /// entry FindIndex gives -1, and as players are named by their place from 0 on, "-1" is a
    /// leader whom nobody can be.
    /// </summary>
    private static Pass PassOf(string[] raids, int player)
    {
        var squad = char.ToLowerInvariant(raids[player][0]);
        return new($"{squad}", Leader: $"{Array.FindIndex(raids, raid => raid[0] == char.ToUpperInvariant(squad))}");
    }
}
