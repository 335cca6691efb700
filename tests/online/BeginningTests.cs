namespace Draskel.Online.Tests;

/// Before a raid has begun nobody can lose anything in it. One of two players' machines may lie about that.
public sealed class BeginningTests : RelayTest
{
    /// What each machine says last: "w" that all still wait, "p" that they play. Then the player's line breaks, and his rival speaks later.
    /// `confirms`: the player has done so as well, before his last word or after it.
    [Theory]
    [InlineData("w", "p", 10, "", false)]          // a lie: he has yet to load the raid
    [InlineData("", "p", 10, "", false)]
    [InlineData("w", "p", 10, "before", false)]    // a lie: the rival himself hadn't confirmed anything that was there
    [InlineData("w", "p", 10, "after", true)]
    [InlineData("p", "w", 10, "before", true)]     // a lie: the rival may be robbing him
    [InlineData("w", "w", 10, "after", false)]
    [InlineData("w", "p", 35, "", true)]           // nobody is waited for so long
    [InlineData("w", "w", 35, "", false)]
    [InlineData("w", "w", 50, "", true)]           // a lie, too
    public void No_single_machine_decides_whether_the_raid_has_begun(string player, string rival, int second, string confirms, bool hasBegun)
    {
        var room = new PlayedRoom();
        var (breaks, stays) = (room.Enter("a", new Pass("a", Matched: 2)), room.Enter("b", new Pass("b", Matched: 2)));
        foreach (var each in (PlayedRoom.Player[])[breaks, stays]) each.Say(MessageKind.PlayerData);
        Confirm(stays);
        if (confirms == "before") Confirm(breaks);
        room.Run(40);
        Say(room, breaks, player);
        if (confirms == "after") Confirm(breaks);
        room.Room.Lose(breaks.Member);
        room.Run((second * 60) - 40);
        Say(room, stays, rival);
        Assert.Equal(hasBegun, room.Room.HasBegun);
    }

    /// They still waited when they were heard last, and would else outvote whoever can rob one of them.
    [Theory]
    [InlineData(1)]
    [InlineData(33)]
    public void Who_has_gone_before_the_raid_begins_says_nothing_about_it(int seconds)
    {
        var room = new PlayedRoom(slots: 4);
        var (leaves, breaks, stays) = (room.Enter("a"), room.Enter("b"), room.Enter("c"));
        foreach (var each in (PlayedRoom.Player[])[leaves, breaks])
        {
            each.Say(MessageKind.PlayerData);
            Confirm(each);
        }

        // The third one comes just before it would have begun.
        room.Run(2);
        stays.Say(MessageKind.PlayerData);
        room.Run(seconds * 60);
        foreach (var each in (PlayedRoom.Player[])[leaves, breaks, stays]) Say(room, each, "w");
        leaves.Say(MessageKind.Leave);
        room.Room.Lose(breaks.Member);
        Confirm(stays);
        room.Run(2);
        room.Enter("d").Say(MessageKind.PlayerData);
        room.Run(60);
        Assert.False(room.Room.HasBegun);
        Say(room, stays, "p");
        Assert.True(room.Room.HasBegun);
    }

    /// The other one sees all the time that they still wait.
    [Fact]
    public void One_liar_begins_no_raid_for_who_has_lost_his_line()
    {
        var room = new PlayedRoom();
        var (breaks, honest, liar) = (room.Enter("a"), room.Enter("b"), room.Enter("c"));
        foreach (var each in (PlayedRoom.Player[])[breaks, honest, liar]) each.Say(MessageKind.PlayerData);
        Say(room, breaks, "w");
        room.Room.Lose(breaks.Member);
        room.Run(32 * 60);
        Say(room, liar, "p");
        room.Run(60);
        Say(room, honest, "w");
        Assert.False(room.Room.HasBegun);
    }

    /// He had waited for long enough. His friend has confirmed nothing, and isn't asked to any more.
    [Fact]
    public void Who_comes_late_is_in_a_raid_that_another_one_has_begun_alone()
    {
        var room = new PlayedRoom();
        var first = room.Enter("a", new Pass("a", Matched: 2));
        first.Say(MessageKind.PlayerData);
        room.Run(16 * 60);
        Confirm(first);
        room.Run(60);
        var late = room.Enter("b", new Pass("b", Matched: 2));
        late.Say(MessageKind.PlayerData);
        room.Run(60);
        room.Room.Lose(late.Member);
        Say(room, first, "p");
        Assert.True(room.Room.HasBegun);
    }

    /// A rival's machine had said before that it has begun, and taken that back.
    [Fact]
    public void Who_is_away_when_his_raid_truly_begins_has_missed_others()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (player, rival, farewell) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        Meet(time, relay, player, rival);
        player.ConfirmBeginning();
        rival.ConfirmBeginning();
        Pass(1, time, relay, player, rival);
        Say(rival, tick: 30, isWaiting: false);
        Say(rival, tick: 60, isWaiting: true);
        player.Client.Drop();
        Pass(11, time, relay, rival);
        Say(rival, tick: 690, isWaiting: false);

        // His character has left the raid.
        Pass(65, time, relay, rival);
        rival.Client.Disconnect();
        Assert.True(farewell.Client.GiveUp(player.Client.ReconnectInformation!));
        Pass(1, time, relay, rival, farewell);
        Assert.Equal(("disconnected ClientRequest", true), (farewell.News[^1], farewell.Client.HasMissedOthers));

        void Say(Visitor visitor, int tick, bool isWaiting)
        {
            var word = new MessageWriter().Begin(MessageKind.Checksum).Tick(tick).Long(1).Short(isWaiting ? IKnowsEnds.Waiting : 0);
            visitor.Client.Send(word.Written, Lane.Certain);
            Pass(1, time, relay, visitor);
        }
    }

    private static void Confirm(PlayedRoom.Player who) => who.Say(MessageKind.Command, IKnowsEnds.Confirmation, 0);

    private static void Say(PlayedRoom room, PlayedRoom.Player who, string word)
    {
        if (word != "") who.Hash(room.Room.Tick / 30 * 30, 1, word == "w" ? IKnowsEnds.Waiting : 0);
    }
}
