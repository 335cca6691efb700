namespace Draskel.Online.Tests;

/// Who comes later, or comes back, goes on from a frame that others have given.
public sealed class RoomFramesTests : PlayedRoom
{
    private static readonly byte[] OtherRaid = Pack(200);
    private static readonly ulong Other = SnapshotHash.OfPacked(OtherRaid)!.Value;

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
        late.Hash(Room.Tick / 30 * 30, 1);
        Room.Lose(first.Member);
        Run(120, late.Follow);
        Assert.False(late.IsKicked);
        Assert.InRange(Room.Tick, 2570, 2590);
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
            if (Room.Tick % 30 == 0) first.Hash(Room.Tick, hash);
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
            if (Room.Tick % 30 == 0) first.Hash(Room.Tick, Right);
        });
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
            if (comesAndGoes && second % 20 == 19) Room.Lose(silent.Member);
            if (comesAndGoes && second % 40 == 39) silent = Enter("a", new Pass("x"), plays: how == "comes and goes");
            Play(60);
        }

        Room.Lose(honest.Member);
        Play(30 * 60);
        honest = Enter("b", new Pass("y"));
        Play(60);
        Assert.Equal((false, Right), (honest.IsCalledOff, honest.Hashes.FirstOrDefault()));

        void Play(int ticks) => Run(ticks, () =>
        {
            silent.Follow();
            honest.Follow();
            if (Room.Tick % 30 == 0) honest.Hash(Room.Tick, Right);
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
            new RoomFramesTests().BreakLine(trick, second, secondsAway: 2);
            new RoomFramesTests().BreakLine(trick, second, secondsAway: 58);
        }
    }

    private void BreakLine(string trick, int second, int secondsAway)
    {
        var (rival, honest) = (Enter("a", new Pass("x")), Enter("b", new Pass("y")));
        rival.Say(MessageKind.PlayerData);
        honest.Say(MessageKind.PlayerData);
        Play(second * 60);
        Room.Lose(honest.Member);
        Play(secondsAway * 60);
        honest = Enter("b", new Pass("y"));
        Play(5 * 60);
        Assert.Equal((second, secondsAway, false, false), (second, secondsAway, honest.IsCalledOff, honest.IsWithoutFrame));
        Assert.All(honest.Hashes, frame => Assert.Equal(Right, frame));

        void Play(int ticks) => Run(ticks, () =>
        {
            honest.Follow();
            honest.GiveInTime(Room.Tick);
            if (Room.Tick % 30 == 0 && !honest.IsWithoutFrame) honest.Hash(Room.Tick, Right);
            rival.Follow();
            Cheat(Room.Tick);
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

            if (trick.StartsWith("votes, stays") && cycle == 1) Room.Lose(rival.Member);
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
            first.GiveInTime(Room.Tick);
            if (Room.Tick % 30 == 0) first.Hash(Room.Tick, Right);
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
            if (Room.LockOf("c") == default && (other.IsCalledOff || other.IsKicked)) other = Enter("c", new Pass("z"));
            if (trick == "has taken a frame that never came") other.Say(MessageKind.SnapshotTaken, 0, 0, 0);
            if (Room.Tick % 30 == 5) other.Hash(Room.Tick - 5, Room.Tick % 60 == 5 ? Right : 5);
        }

        void Play(int ticks, Action cheat) => Run(ticks, () =>
        {
            foreach (var player in honest)
            {
                player.Follow();
                player.GiveInTime(Room.Tick);
                if (Room.Tick % 30 == 0) player.Hash(Room.Tick, Right);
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
        honest.Hash(Room.Tick / 30 * 30, Right);
        liar.Hash(Room.Tick / 30 * 30, 5);
        Assert.Equal((1, 0), (liar.Differences, honest.Differences));

        void Play(int ticks) => Run(ticks, () =>
        {
            liar.Follow();
            honest.Follow();
            if (Room.Tick % 30 == 0) liar.Hash(Room.Tick, Right);
            if (Room.Tick % 30 == 0) honest.Hash(Room.Tick, Right);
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
        Room.Lose(other.Member);
        Play(Other, 1800);

        other = Enter("b", new Pass("y"));
        Play(Other, 2);
        Assert.Equal([Right], other.Hashes);
        other.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        Play(Other, 60);
        other.Hash(Room.Tick / 30 * 30, Right);
        Assert.Equal((true, true, 0), (rival.IsCalledOff, other.IsCalledOff, other.Differences));

        void Play(ulong rivals, int ticks) => Run(ticks, () =>
        {
            rival.Follow();
            other.Follow();
            if (Room.Tick % 30 == 0) rival.Hash(Room.Tick, rivals);
            if (Room.Tick % 30 == 0 && rivals == Right) other.Hash(Room.Tick, Right);
            rival.Give(rival.Wanted, rivals == Right ? Raid : OtherRaid);
            other.Give(other.Wanted);
        });
    }

    /// Of two mates the leader's raid counts, so her changed client could else strike him down meanwhile, and he would believe it.
    [Theory]
    [InlineData(0, 5, true)]
    [InlineData(0, 59, true)]
    [InlineData(0, 59, false)]
    [InlineData(10, 5, true)]   // She sees at once that his hands rest; the relay knows of a dead line only later.
    [InlineData(10, 5, false)]
    public void A_mate_sees_for_himself_what_has_become_of_him_while_he_was_away(int unnoticed, int seconds, bool lies)
    {
        // Frames are kept for 25 seconds.
        for (var second = 100; second < 125; second += 5) new RoomFramesTests().BreakLineOfMate(second, unnoticed, seconds, lies);
    }

    private void BreakLineOfMate(int second, int unnoticed, int seconds, bool lies)
    {
        var squad = new Pass("x", IsLed: true, Leader: "a");
        var (leader, mate, isAway) = (Enter("a", squad), Enter("b", squad), false);
        leader.Say(MessageKind.PlayerData);
        mate.Say(MessageKind.PlayerData);
        Play(second);
        isAway = true;
        Play(unnoticed);
        Room.Lose(mate.Member);
        Play(seconds);
        mate = Enter("b", squad);
        Play(1);
        Assert.Equal((second, 0, Right), (second, mate.Differences, Assert.Single(mate.Hashes)));

        // He catches up, and may find that hers is another raid.
        mate.Say(MessageKind.SnapshotTaken, 0, 0, 0);
        isAway = false;
        Play(10);
        Assert.Equal((second, lies ? (1, Other) : (0, Right)), (second, (mate.Differences, mate.Hashes[^1])));
        Assert.False(mate.IsCalledOff || leader.IsCalledOff);

        void Play(int length) => Run(length * 60, () =>
        {
            var isLie = lies && Room.Tick > second * 60;
            leader.Follow();
            mate.Follow();
            leader.Give(leader.Wanted, isLie ? OtherRaid : Raid);
            if (!isAway) mate.Give(mate.Wanted);
            if (Room.Tick % 30 != 0) return;
            leader.Hash(Room.Tick, isLie ? Other : Right);
            if (!isAway) mate.Hash(Room.Tick, Right);
        });
    }

    /// Changed clients of two squads outvote a third one, but nobody believes them before he has seen the raid himself.
    [Theory]
    [InlineData("x", "y", "z")]
    [InlineData("x", "y", "x")]
    public void Two_who_make_up_a_raid_are_found_out_by_whoever_was_away(params string[] squads)
    {
        Player[] players = [.. squads.Select((squad, i) => Enter($"{i}", new Pass(squad, Leader: squads.IndexOf(squad).ToString())))];
        foreach (var player in players) player.Say(MessageKind.PlayerData);
        var (liars, isAway) = (0, false);
        Play(100);
        (liars, isAway) = (2, true);
        Play(10);
        Room.Lose(players[2].Member);
        Play(45);
        players[2] = Enter("2");
        Play(1);
        Assert.Equal((0, Right), (players[2].Differences, Assert.Single(players[2].Hashes)));

        players[2].Say(MessageKind.SnapshotTaken, 0, 0, 0);
        isAway = false;
        Play(10);
        Assert.Equal((1, Other), (players[2].Differences, players[2].Hashes[^1]));

        void Play(int length) => Run(length * 60, () =>
        {
            for (var i = 0; i < (isAway ? 2 : 3); i++)
            {
                players[i].Follow();
                players[i].Give(players[i].Wanted, i < liars ? OtherRaid : Raid);
                if (Room.Tick % 30 == 0) players[i].Hash(Room.Tick, i < liars ? Other : Right);
            }
        });
    }

    /// He needs the older frame again, with all that was said since, although he had caught up meanwhile.
    [Theory]
    [InlineData(true, 20, 3)]
    [InlineData(false, 11, 3)]
    [InlineData(false, 30, 8)]
    public void Whose_line_breaks_again_gets_back_once_more(bool isMate, int secondsAway, int secondsBetween)
    {
        var (first, second) = (Enter("a", new Pass("x", Leader: "a")), Enter("b", new Pass(isMate ? "x" : "y", Leader: "a")));
        first.Say(MessageKind.PlayerData);
        second.Say(MessageKind.PlayerData);
        var (isAway, over) = (false, 0);
        Play(100);

        // A rival who has fallen may look on.
        if (!isMate) over = 2;
        Play(isMate ? 7 : 120);
        foreach (var seconds in (int[])[secondsAway, 12])
        {
            isAway = true;
            Room.Lose(second.Member);
            Play(seconds);
            second = Enter("b");
            second.Say(MessageKind.PlayerData);
            Play(1);
            second.Say(MessageKind.SnapshotTaken, 0, 0, 0);
            Play(1);
            isAway = false;
            Play(secondsBetween);
            Assert.Equal((false, false, Right), (first.IsCalledOff, second.IsCalledOff, Assert.Single(second.Hashes)));
        }

        void Play(int length) => Run(length * 60, () =>
        {
            first.Follow();
            second.Follow();
            first.Give(first.Wanted);
            if (!isAway) second.Give(second.Wanted);
            if (Room.Tick % 30 != 0) return;
            if (Room.Tick % 60 == 0) first.Say(MessageKind.Command, 1, 2, 3);
            first.Hash(Room.Tick, Right, over);
            if (!isAway) second.Hash(Room.Tick, Right, over);
        });
    }

    /// His rival has killed him and taken his things: if his raid was called off he would have them, too.
    [Theory]
    [InlineData(false)]   // His game hangs, and its line doesn't.
    [InlineData(true)]    // He comes back again and again, and never says what he sees.
    public void Who_misses_all_that_is_kept_of_a_raid_is_not_called_off(bool comesAgain)
    {
        var (rival, dead) = (Enter("a", new Pass("x")), Enter("b", new Pass("y")));
        foreach (var player in (Player[])[rival, dead]) player.Say(MessageKind.PlayerData);
        Play(100, rival, dead);
        Room.Lose(dead.Member);
        Play(20, rival);
        if (comesAgain) Room.Leave(rival.Member);
        for (var i = 0; i < 10 && !dead.IsKicked; i++)
        {
            if (comesAgain || i == 0) dead = Enter("b");
            Play(50, rival);
            if (comesAgain) Room.Lose(dead.Member);
        }

        Assert.Equal((true, false), (dead.IsKicked, dead.IsCalledOff));

        void Play(int seconds, params Player[] players) => Run(seconds * 60, () =>
        {
            foreach (var player in players.Where(player => Room.Members.Contains(player.Member)))
            {
                player.Follow();
                if (player.Wanted > 0) player.Give(player.Wanted);
                if (Room.Tick % 30 == 0) player.Hash(Room.Tick, Right, Room.Tick > 110 * 60 ? 1 << 1 : 0);
            }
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
            if (Room.Tick % 30 == 0) honest.Hash(Room.Tick, Right);
            honest.Give(honest.Wanted);
        });
    }
}
