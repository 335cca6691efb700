using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// The relay and its clients over true sockets of this machine.
public sealed class RelayTests : IDisposable
{
    private static readonly RoomOptions Room = new("match", 3) { Properties = new Dictionary<string, string> { ["VERSION"] = "1.0" } };

    /// Only there so that a failure ends.
    private static readonly TimeSpan LongEnough = TimeSpan.FromMinutes(10);

    private readonly Relay _relay = Relay.Start(port: 0, isPublic: false);
    private readonly List<Visitor> _visitors = [];

    public void Dispose()
    {
        foreach (var visitor in _visitors) visitor.Client.Disconnect();
        _relay.Dispose();
    }

    [Fact]
    public void Players_of_one_version_meet_in_a_room()
    {
        var (first, second, other) = (Connect("a"), Connect("b"), Connect("c", version: "2.0"));
        foreach (var visitor in _visitors)
        {
            visitor.Client.JoinOrCreate(Room);
            Until(() => visitor.Client.Room != null);
        }

        Assert.Equal(["connected", "master local", "created", "joined"], first.News);
        Assert.Equal(["connected", "master local", "joined"], second.News);
        Assert.Equal(["connected", "master local", "created", "joined"], other.News);
        Assert.Equal((1, 2, 1), (first.Client.ActorNumber, second.Client.ActorNumber, other.Client.ActorNumber));
        Assert.Equal("1.0", second.Client.Room!.Properties["VERSION"]);

        first.Client.Disconnect();
        first.Client.Service();
        Assert.Equal(["left", "disconnected ClientRequest"], first.News[^2..]);
    }

    /// Or whoever is there first would keep his opponents out.
    [Fact]
    public void The_first_one_does_not_decide_how_many_get_in()
    {
        foreach (var visitor in (Visitor[])[Connect("a"), Connect("b"), Connect("c")])
        {
            visitor.Client.JoinOrCreate(Room with { MaxPlayers = 1 });
            Until(() => visitor.Client.Room is { MaxPlayers: RoomOptions.Places });
        }
    }

    [Fact]
    public void A_raid_runs_over_the_relay_while_strangers_send_nonsense()
    {
        var players = new[] { Connect("a"), Connect("b"), Connect("c") };
        var frames = new FrameComparison();
        var random = new Random(2);
        using var stranger = new UdpClient(AddressFamily.InterNetwork);
        foreach (var player in players)
        {
            player.Client.JoinOrCreate(Room);
            Until(() => player.Client.Room != null);
            player.StartRaid(frames);
        }

        Until(() =>
        {
            foreach (var player in players) player.Play();
            var nonsense = new byte[random.Next(1, 1200)];
            random.NextBytes(nonsense);
            stranger.Send(nonsense, new IPEndPoint(IPAddress.Loopback, _relay.Port));
            return players.All(player => player.Raid!.Game?.Verified.Number > 120);
        });

        Assert.Null(frames.FirstDifference);
    }

    [Fact]
    public void Only_the_same_player_gets_back_into_his_place()
    {
        var (stays, goes) = (Connect("a"), Connect("b"));
        foreach (var visitor in _visitors)
        {
            visitor.Client.JoinOrCreate(Room);
            Until(() => visitor.Client.Room != null);
        }

        var thief = Connect("b");
        thief.Client.JoinOrCreate(Room);
        Until(() => thief.News.Count == 3);
        Assert.Equal("refused Somebody with this user id is in the room already.", thief.News[^1]);

        // His old connection still seems to be alive.
        var kept = goes.Client.ReconnectInformation!;
        Assert.True(kept is { IsValid: true, Room: "match" });
        Assert.DoesNotContain($"{kept.Key}", $"{kept}");
        var back = new Visitor("");
        _visitors.Add(back);
        Assert.True(back.Client.ReconnectAndRejoin(kept));
        Until(() => back.Client.Room != null && goes.News[^1] == "disconnected Kicked");

        back.Client.Disconnect();
        Assert.True(back.Client.ReconnectAndRejoin());
        Until(() => back.Client.Room != null);
        Assert.Equal(1, stays.Client.ActorNumber);
        Assert.Equal(4, back.Client.ActorNumber);
        Assert.Equal((kept.Raid, kept.Raid), (back.Client.ReconnectInformation!.Raid, stays.Client.ReconnectInformation!.Raid));
    }

    [Fact]
    public void Nobody_comes_back_to_a_raid_that_has_ended()
    {
        var player = Connect("a");
        player.Client.JoinOrCreate(Room);
        Until(() => player.Client.Room != null);
        player.Client.Disconnect();

        // By then the relay has heard that.
        Connect("b");
        player.Client.ReconnectAndRejoin();
        Until(() => player.News[^1].StartsWith("refused"));
        Assert.Equal("refused This raid is over.", player.News[^1]);
    }

    /// The others have gone home meanwhile, and perhaps out again.
    [Fact]
    public void A_raid_waits_for_whose_line_broke_also_when_nobody_else_is_left()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (leader, breaks, back) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        SetOut(time, relay, leader, Room);
        SetOut(time, relay, breaks, Room);
        leader.StartRaid(new FrameComparison());
        breaks.StartRaid(new FrameComparison());
        Pass(3, time, relay, leader, breaks);
        Assert.True(breaks.Raid!.Game!.Verified.Number > 60);

        // Whom nobody serves says nothing any more. The relay believes that after ten seconds.
        Pass(12, time, relay, leader);
        var tick = leader.Raid!.Game!.Verified.Number;
        leader.EndRaid();
        Pass(1, time, relay, leader);
        Assert.Equal("disconnected ClientRequest", leader.News[^1]);
        SetOut(time, relay, leader, Room);
        Assert.Equal("created", leader.News[^2]);

        Assert.True(back.Client.ReconnectAndRejoin(breaks.Client.ReconnectInformation!));
        Pass(1, time, relay, leader, back);
        Assert.NotNull(back.Client.Room);
        back.StartRaid(new FrameComparison());
        Assert.Equal(breaks.Client.ReconnectInformation!.Raid, back.Client.ReconnectInformation!.Raid);
        Assert.NotEqual(leader.Client.ReconnectInformation!.Raid, back.Client.ReconnectInformation.Raid);
        Pass(3, time, relay, leader, back);
        var raid = back.Raid!.Game!.Verified;
        Assert.Equal((true, false, true), (raid.Number > tick + 60, raid.IsPresent(0), raid.IsPresent(1)));
        leader.Client.Disconnect();
        back.Client.Disconnect();
    }

    /// Who was alone in the end would else have lost what he wore.
    [Fact]
    public void Whoever_has_left_for_good_takes_nothing_from_those_who_are_away()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (player, rival, farewell) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        foreach (var visitor in (Visitor[])[player, rival])
        {
            SetOut(time, relay, visitor, Room);
            visitor.Client.Send([(byte)MessageKind.Join, 60, 1, 2, 3], Lane.Certain);
            visitor.Client.Send([(byte)MessageKind.PlayerData, 1], Lane.Certain);
            var hands = new MessageWriter();
            new InputMessage { Tick = 1, Inputs = new PlayerInput[InputMessage.Repeated] }.Write(hands);
            visitor.Client.Send(hands.Written, Lane.Certain);
        }

        Pass(65, time, relay, player, rival);
        rival.Client.Disconnect();
        Pass(1, time, relay, player);
        player.Client.Drop();
        Pass(11, time, relay);
        Assert.True(rival.Client.ReconnectAndRejoin());
        Pass(1, time, relay, rival);
        Assert.NotNull(rival.Client.Room);
        Assert.True(farewell.Client.GiveUp(player.Client.ReconnectInformation!));
        Pass(1, time, relay, rival, farewell);
        Assert.Equal(("disconnected ClientRequest", false), (farewell.News[^1], farewell.Client.HasMissedOthers));
    }

    /// Whoever has missed others may have lost what he wore. His key is the same in each raid.
    [Fact]
    public void A_rival_who_comes_back_to_an_earlier_raid_is_not_in_this_one()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (player, rival) = (new Visitor("a", time), new Visitor("b", time));
        var earlier = SetOut(player, "earlier");
        var others = SetOut(rival, "earlier");
        player.Client.Drop();
        rival.Client.Drop();
        Pass(11, time, relay);

        var place = SetOut(player, "now");
        player.Client.Drop();
        Pass(11, time, relay);
        Assert.True(rival.Client.ReconnectAndRejoin(others));
        Pass(1, time, relay, rival);
        Assert.NotNull(rival.Client.Room);
        Assert.False(HasMissedOthers(place));
        Assert.True(HasMissedOthers(earlier));
        rival.Client.Disconnect();

        ReconnectInformation SetOut(Visitor visitor, string room)
        {
            RelayTests.SetOut(time, relay, visitor, new(room, 9));
            return visitor.Client.ReconnectInformation!;
        }

        bool HasMissedOthers(ReconnectInformation left)
        {
            var farewell = new Visitor("", time);
            Assert.True(farewell.Client.GiveUp(left));
            Pass(1, time, relay, rival, farewell);
            Assert.Equal("disconnected ClientRequest", farewell.News[^1]);
            return farewell.Client.HasMissedOthers;
        }
    }

    /// Or others would have been in it without him, and what he wore there would be lost.
    [Theory]
    [InlineData(true, 20)]
    [InlineData(false, 20)]
    [InlineData(false, 80)]
    public void Whose_line_was_dead_when_his_raid_was_called_off_hears_it_whenever_he_asks(bool givesUp, int seconds)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (user, _, _) => Task.FromResult<Pass?>(new(user, Matched: 2)));
        var (breaks, back) = (new Visitor("a", time), new Visitor("", time));
        CallOff(time, relay, breaks, new("b", time), "match");
        Pass(seconds, time, relay);
        var place = breaks.Client.ReconnectInformation!;
        Assert.True(givesUp ? back.Client.GiveUp(place) : back.Client.ReconnectAndRejoin(place));
        Pass(1, time, relay, back);
        Assert.Equal((false, "disconnected CalledOff"), (back.Client.HasMissedOthers, back.News[^1]));
    }

    /// No frame has helped him, and that is said to a line that has just broken.
    [Fact]
    public void Whose_line_was_dead_when_he_alone_was_sent_home_hears_it_when_he_asks()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (other, breaks, farewell) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        foreach (var visitor in (Visitor[])[other, breaks])
        {
            SetOut(time, relay, visitor, Room);
            visitor.StartRaid(new FrameComparison());
        }

        Pass(62, time, relay, other, breaks);
        breaks.Client.Drop();
        breaks.EndRaid();
        Pass(11, time, relay, other);
        Assert.True(breaks.Client.ReconnectAndRejoin());
        Pass(1, time, relay, other, breaks);
        breaks.Client.Send(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Byte(1).Written, Lane.Certain);

        // He takes none of the frames that come every ten seconds.
        var hands = new MessageWriter();
        new InputMessage { Tick = 1, Inputs = new PlayerInput[InputMessage.Repeated] }.Write(hands);
        breaks.Client.Send(hands.Written, Lane.Certain);
        Pass(56, time, relay, other, breaks);
        var place = breaks.Client.ReconnectInformation!;
        Assert.NotNull(breaks.Client.Room);
        breaks.Client.Drop();
        Pass(15, time, relay, other);
        Assert.True(farewell.Client.GiveUp(place));
        Pass(1, time, relay, other, farewell);
        Assert.Equal((false, "disconnected CalledOff"), (farewell.Client.HasMissedOthers, farewell.News[^1]));
        other.Client.Disconnect();
    }

    /// Else a changed client would keep others out of all raids, as long as he looks into those that he has spoilt.
    [Fact]
    public void Raids_that_were_called_off_take_up_nobodys_places_and_end_whoever_looks_in()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (user, _, _) => Task.FromResult<Pass?>(new(user, Matched: 2)));
        var (victim, pest) = (new Visitor("a", time), new Visitor("b", time));
        foreach (var match in (string[])["1", "2", "3"]) CallOff(time, relay, victim, pest, match);
        SetOut(time, relay, victim, new("4", 9));
        Assert.Equal("joined", victim.News[^1]);
        for (var i = 0; i < 3; i++)
        {
            Assert.Contains("3", relay.Rooms);
            SetOut(time, relay, pest, new("3", 9));
            Assert.Equal("refused This raid is over.", pest.News[^1]);
            pest.Client.Disconnect();
            Pass(20, time, relay, victim);
        }

        Assert.DoesNotContain("3", relay.Rooms);
        victim.Client.Disconnect();
    }

    /// Else he would be alone in a raid of his own, and the others would miss him.
    [Fact]
    public void Those_who_were_matched_meet_also_when_the_first_one_has_lost_his_line_before()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (user, _, _) => Task.FromResult<Pass?>(new(user, Matched: 2)));
        var (first, second, back) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        SetOut(time, relay, first, Room);
        first.StartRaid(new FrameComparison());
        Pass(3, time, relay, first);
        first.Client.Drop();
        Pass(11, time, relay, second);
        SetOut(time, relay, second, Room);
        Assert.True(back.Client.ReconnectAndRejoin(first.Client.ReconnectInformation!));
        Pass(1, time, relay, second, back);
        Assert.Equal(second.Client.ReconnectInformation!.Raid, back.Client.ReconnectInformation!.Raid);
        Assert.Equal("joined", back.News[^1]);
        second.Client.Disconnect();
        back.Client.Disconnect();
    }

    /// Squads meet under their leader's name. The last one may still be in the raid that he has just left.
    [Fact]
    public void A_leader_who_sets_out_anew_meets_his_next_squad_and_not_his_last_one()
    {
        var (named, left) = (new RoomOptions("a", 3), Connect("a"));
        var (mate, next) = (Connect("b"), Connect("c"));
        Enter(left);
        Enter(mate);
        left.Client.Disconnect();

        // By then the relay has heard that.
        var leader = Connect("a", key: left.Client.Key);
        Enter(next);
        Enter(leader);
        Assert.Equal((2, 1, 2), (mate.Client.ActorNumber, next.Client.ActorNumber, leader.Client.ActorNumber));

        void Enter(Visitor visitor)
        {
            visitor.Client.JoinOrCreate(named);
            Until(() => visitor.Client.Room != null);
        }
    }

    [Fact]
    public void Whoever_guards_the_rooms_says_who_enters_and_may_take_his_time()
    {
        var answer = new TaskCompletionSource<Pass?>();
        using var relay = Relay.Start(0, false, (user, token, room) => (user, token, room) switch
        {
            ("a", "ticket of a", "match") => answer.Task,
            ("b", _, _) => throw new InvalidOperationException("Nobody is at the door."),
            _ => Task.FromResult(token == "ticket of d" ? new Pass("d") : null),
        });
        var (guest, unlucky, stranger) = (Connect("a", relay, "ticket of a"), Connect("b", relay), Connect("c", relay, "ticket of a"));
        var friend = Connect("d", relay, "ticket of d");
        foreach (var visitor in _visitors) visitor.Client.JoinOrCreate(Room);
        Until(() => unlucky.News.Count == 3 && stranger.News.Count == 3 && friend.Client.Room != null);
        Assert.All([unlucky, stranger], refused => Assert.Equal("refused The server knows nothing of this match. Search again.", refused.News[^1]));
        Assert.Null(guest.Client.Room);

        answer.SetResult(new("a"));
        Until(() => guest.Client.Room != null);

        // Whoever comes back with his key isn't asked again.
        guest.Client.Token = "";
        guest.Client.Disconnect();
        Assert.True(guest.Client.ReconnectAndRejoin());
        Until(() => guest.Client.Room != null);
    }

    /// Else he would be in the leader's next raid, and in his team.
    [Fact]
    public void Whoever_was_sent_away_does_not_wait_in_the_squads_room()
    {
        var (asked, isSentAway) = (0, false);
        using var relay = Relay.Start(0, false, (user, _, _) =>
        {
            Interlocked.Increment(ref asked);
            return Task.FromResult(user == "pest" && Volatile.Read(ref isSentAway) ? null : new Pass("squad", IsLed: true));
        });
        var (pest, mate, leader) = (Connect("pest", relay), Connect("mate", relay), Connect("leader", relay));
        pest.Client.JoinOrCreate(new("leader", 9));
        mate.Client.JoinOrCreate(new("leader", 9));
        Until(() => Volatile.Read(ref asked) == 2);
        Volatile.Write(ref isSentAway, true);
        leader.Client.JoinOrCreate(new("leader", 9));
        Until(() => mate.Client.Room != null && leader.Client.Room != null && pest.News[^1] == "refused The server knows nothing of this match. Search again.");
        Assert.Equal((1, 2), (leader.Client.ActorNumber, mate.Client.ActorNumber));
    }

    /// Guests who have left the squad, and stay in its raid, would else outvote its leader together with the next one.
    [Fact]
    public void No_more_of_a_squad_play_in_a_raid_than_it_has_places()
    {
        using var relay = Relay.Start(0, false, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
        var (leader, guest, next) = (Connect("leader", relay), Connect("guest", relay), Connect("next", relay));
        foreach (var visitor in (Visitor[])[leader, guest])
        {
            visitor.Client.JoinOrCreate(new("leader", 9));
            Until(() => visitor.Client.Room != null);
        }

        next.Client.JoinOrCreate(new("leader", 9));
        Until(() => next.News[^1] == "refused Others of your squad have its places in this raid.");
        guest.Client.Disconnect();

        // By then the relay has heard that.
        Connect("somebody", relay);
        next.Client.JoinOrCreate(new("leader", 9));
        Until(() => next.Client.Room != null);
    }

    [Fact]
    public void Whose_leader_does_not_come_is_told_so()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
        var mate = new Visitor("mate", time);
        Assert.True(mate.Client.Connect(new RelaySettings { Port = relay.Port }, ""));
        Serve(relay, mate, time, "refused Your squad's leader hasn't come.", i =>
        {
            if (i == 100) Assert.True(mate.Client.JoinOrCreate(new("leader", 9)));
        });
        Assert.InRange(time.Now.TotalSeconds, 20, 23);
        mate.Client.Disconnect();
    }

    [Fact]
    public void A_guest_may_come_while_his_leaders_line_is_broken()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
        var (leader, guest) = (new Visitor("leader", time), new Visitor("guest", time));
        SetOut(time, relay, leader, new("leader", 9));
        leader.Client.Drop();
        Pass(11, time, relay);
        SetOut(time, relay, guest, new("leader", 9));
        Assert.Equal("joined", guest.News[^1]);
        Assert.True(leader.Client.ReconnectAndRejoin());
        Pass(1, time, relay, leader, guest);
        Assert.Equal(guest.Client.ReconnectInformation!.Raid, leader.Client.ReconnectInformation!.Raid);
        leader.Client.Disconnect();
        guest.Client.Disconnect();
    }

    /// Or he would be alone in a raid that his leader has left, while she plays another one.
    [Theory]
    [InlineData(12, "gives up", true)]
    [InlineData(12, "sets out anew", true)]
    [InlineData(2, "gives up", true)]      // The relay hasn't noticed yet that her line is dead.
    [InlineData(0, "gives up", false)]     // They have played together, and he plays on.
    [InlineData(0, "sets out anew", false)]
    [InlineData(0, "loses her line again on the way back, and gives up", false)]
    public void A_guest_goes_home_when_his_leader_has_left_their_raid_before_he_came(int comes, string leaderThen, bool goesHome)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true, Leader: "leader")));
        var (leader, guest, farewell) = (new Visitor("leader", time), new Visitor("guest", time), new Visitor("", time));
        SetOut(time, relay, leader, new("leader", 9));
        leader.StartRaid(new FrameComparison());
        Pass(1, time, relay, leader);
        if (comes == 0) Come();
        Pass(3, time, relay, leader, guest);
        leader.Client.Drop();
        leader.EndRaid();
        Pass(comes, time, relay);
        if (comes > 0) Come();
        Pass(12, time, relay, guest);
        if (leaderThen.StartsWith("loses"))
        {
            Assert.True(leader.Client.ReconnectAndRejoin());
            Pass(1, time, relay, leader, guest);
            leader.Client.Drop();
            Pass(12, time, relay, guest);
        }

        if (leaderThen != "sets out anew") Assert.True(farewell.Client.GiveUp(leader.Client.ReconnectInformation!));
        else SetOut(time, relay, leader, new("leader", 9));
        Pass(1, time, relay, leader, guest, farewell);
        Assert.Equal(goesHome ? "disconnected LeaderGone" : "joined", guest.News[^1]);

        if (leaderThen != "sets out anew") SetOut(time, relay, leader, new("leader", 9));
        if (!goesHome) return;
        guest.EndRaid();
        SetOut(time, relay, guest, new("leader", 9));
        Assert.Equal(leader.Client.ReconnectInformation!.Raid, guest.Client.ReconnectInformation!.Raid);

        void Come()
        {
            SetOut(time, relay, guest, new("leader", 9));
            guest.StartRaid(new FrameComparison());
        }
    }

    /// He would else wait for his leader, or play another raid alone. Whose leader has lost his line does wait: that one may set out anew.
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    [InlineData(true, true)]
    public void Who_comes_when_the_raid_has_gone_on_for_a_minute_is_told_so(bool isLed, bool isLeaderAway = false)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, (user, _, _) => Task.FromResult<Pass?>(isLed ? new("squad", IsLed: true) : new(user, Matched: 2)));
        var (leader, late) = (new Visitor("leader", time), new Visitor("late", time));
        SetOut(leader);
        leader.StartRaid(new FrameComparison());
        Pass(61, time, relay, leader);
        if (isLeaderAway) leader.Client.Drop();
        Pass(isLeaderAway ? 11 : 0, time, relay);
        SetOut(late);
        Pass(isLeaderAway ? 20 : 0, time, relay, late);
        Assert.Equal("refused The raid has begun without you.", late.News[^1]);

        // For the squad's next one he is in time.
        leader.EndRaid();
        Pass(1, time, relay, leader, late);
        late.Client.JoinOrCreate(new("leader", 9));
        Pass(1, time, relay, leader, late);
        if (isLed) SetOut(leader);
        Assert.Equal("joined", late.News[^1]);
        leader.Client.Disconnect();
        late.Client.Disconnect();

        void SetOut(Visitor visitor)
        {
            RelayTests.SetOut(time, relay, visitor, new("leader", 9), leader, late);
        }
    }

    /// The server is asked each time.
    [Fact]
    public void Whoever_is_refused_and_asks_again_and_again_has_to_go()
    {
        var (asked, time) = (0, new HandClock());
        using var relay = Relay.StartByHand(time, (_, _, _) => Task.FromResult<Pass?>(Interlocked.Increment(ref asked) < 0 ? new("a") : null));
        var visitor = new Visitor("a", time);
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, ""));

        // Each question waits for the last one's answer.
        Serve(relay, visitor, time, "disconnected Kicked", _ =>
        {
            if (visitor.News.Count(static news => news.StartsWith("refused", StringComparison.Ordinal)) == asked) visitor.Client.JoinOrCreate(Room);
        });
        Assert.InRange(asked, 5, 40);
    }

    /// Or he would fill the relay's memory. Who is in no room yet has nothing long to say.
    [Fact]
    public void Large_messages_arrive_whole_and_whoever_never_ends_one_has_to_go()
    {
        var (guest, stranger) = (Connect("a"), Connect("b"));
        guest.Client.JoinOrCreate(Room);
        Until(() => guest.Client.Room != null);
        var large = new byte[2000];
        new Random(1).NextBytes(large);
        guest.Client.Send(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Byte(1).Written, Lane.Certain);
        guest.Client.Send(new MessageWriter().Begin(MessageKind.PlayerData).Bytes(large).Written, Lane.Certain);
        Until(() => guest.Client.TryReceive(out var message) && message.EndsWith(large));

        byte[] piece = [(byte)RoomMessage.Piece, .. large[..900]];
        stranger.Client.Send(piece, Lane.Certain);
        Until(() => stranger.News[^1] == "disconnected Kicked");
        for (var i = 0; i < 600; i++) guest.Client.Send(piece, Lane.Bulk);
        Until(() => guest.News[^1] == "disconnected Kicked");
    }

    /// A whole school may have one address.
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Idle_lines_keep_no_player_behind_the_same_address_out(bool waitForLeader)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time, static (_, _, room) => Task.FromResult<Pass?>(new("squad", IsLed: room == "nobody")));
        relay.MostStrangersFromOneNetwork = 16;
        var (back, player) = (new Visitor("back", time), new Visitor("player", time));
        SetOut(time, relay, back, Room);
        back.Client.Drop();
        var idle = Enumerable.Range(0, 16).Select(i => new Visitor($"idle {i}", time)).ToArray();
        foreach (var visitor in idle) Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, visitor.Client.UserId));
        Pass(1, time, relay, idle);
        if (waitForLeader) Assert.All(idle, visitor => Assert.True(visitor.Client.JoinOrCreate(new("nobody", 9))));

        // Who has a place in a raid comes first. The others have to wait until somebody could have spoken.
        Assert.True(back.Client.ReconnectAndRejoin());
        Pass(1, time, relay, [back, .. idle]);
        Assert.NotNull(back.Client.Room);
        Pass(1, time, relay, [back, .. idle]);
        SetOut(time, relay, player, Room, [player, back, .. idle]);
        Assert.NotNull(player.Client.Room);
        foreach (var visitor in (Visitor[])[back, player, .. idle]) visitor.Client.Disconnect();
    }

    [Fact]
    public void One_account_has_three_places()
    {
        using var relay = Relay.Start(0, false, (user, _, _) => Task.FromResult<Pass?>(new(user)));
        var own = Enumerable.Range(0, 4).Select(i => Connect("a", relay)).ToArray();
        foreach (var (i, visitor) in own[..3].Index())
        {
            visitor.Client.JoinOrCreate(Room with { Name = $"private_{i}" });
            Until(() => visitor.Client.Room != null);
        }

        own[3].Client.JoinOrCreate(Room);
        Until(() => own[3].News.Count == 3);
        Assert.Equal("refused You are in several raids already. Leave one of them first.", own[3].News[^1]);
        own[0].Client.Disconnect();
        var other = Connect("b", relay);
        other.Client.JoinOrCreate(Room);
        Until(() => other.Client.Room != null);
        own[3].Client.JoinOrCreate(Room);
        Until(() => own[3].Client.Room != null);
    }

    [Fact]
    public void Whoever_only_takes_up_a_place_leaves_it_after_a_minute()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var (plays, waits, onlyMoves) = (new Visitor("a", time), new Visitor("b", time), new Visitor("c", time));
        Visitor[] all = [plays, waits, onlyMoves];
        foreach (var visitor in all)
        {
            SetOut(time, relay, visitor, Room, all);
        }

        var frames = new FrameComparison();
        plays.StartRaid(frames);
        onlyMoves.StartRaid(frames, new Shadow());
        Pass(53, time, relay, all);
        Assert.All(all, static visitor => Assert.NotNull(visitor.Client.Room));
        Pass(12, time, relay, all);
        Assert.Equal("disconnected Kicked", waits.News[^1]);
        Assert.Equal("disconnected Kicked", onlyMoves.News[^1]);
        Assert.NotNull(plays.Client.Room);
        plays.Client.Disconnect();
    }

    /// Else whoever is first in a match would go and come again until he likes the raid. But a squad doesn't play the same one twice.
    [Fact]
    public void A_room_has_another_raid_only_after_one_was_played_there()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(time);
        var first = Visit("match", seconds: 1);
        Assert.Equal(first, Visit("match", seconds: 32));
        var second = Visit("match", seconds: 1);
        Assert.NotEqual(first, second);
        Assert.Equal(second, Visit("match", seconds: 1));
        Assert.NotEqual(second, Visit("another match", seconds: 1));

        int Visit(string room, int seconds)
        {
            var visitor = new Visitor("a", time);
            SetOut(time, relay, visitor, new(room, 3));
            visitor.StartRaid(new FrameComparison());
            Pass(seconds, time, relay, visitor);
            var seed = visitor.Raid!.Game!.Context.Config.Seed;
            visitor.Client.Disconnect();
            Pass(1, time, relay, visitor);
            return seed;
        }
    }

    /// As if somebody had written a foreign address on his packets: whoever lives there hears next to nothing.
    [Fact]
    public void An_address_that_never_answers_gets_less_than_was_sent()
    {
        using var silent = new UdpClient(AddressFamily.InterNetwork);
        var greeting = new byte[57];
        for (var i = 0; i < 200; i++)
        {
            greeting[0] = (byte)i;
            silent.Send(greeting, new IPEndPoint(IPAddress.Loopback, _relay.Port));
        }

        // By then the relay has read and answered all that.
        Connect("a").Client.JoinOrCreate(Room);
        Until(() => _visitors[0].Client.Room != null);
        var heard = 0;
        while (silent.Available > 0)
        {
            IPEndPoint? from = null;
            heard += silent.Receive(ref from).Length;
        }

        Assert.InRange(heard, 1, 200 * greeting.Length);
    }

    [Fact]
    public void A_relay_that_ends_or_was_never_there_is_told_as_such()
    {
        var visitor = Connect("a");
        _relay.Dispose();
        Until(() => visitor.News[^1] == "disconnected ServerClosed");

        var lost = new Visitor("b");
        Assert.True(lost.Client.Connect(new RelaySettings { Port = _relay.Port }, "b"));
        _visitors.Add(lost);
        Until(() => lost.News.Count > 0);
        Assert.Equal(["disconnected ConnectFailed"], lost.News);
    }

    [Fact]
    public void Regions_are_measured_and_reached_by_name()
    {
        using var far = Relay.Start(0, false, new Region("far", "", 0));
        using var near = Relay.Start(0, false, new Region("near", "", 0), new Region("far", "127.0.0.1", far.Port));
        var regions = new RegionList([new("near", "127.0.0.1", near.Port), new("far", "127.0.0.1", far.Port)]) { Patience = LongEnough };
        var measured = false;
        regions.PingAll(_ => measured = true);
        Until(() => measured);
        Assert.All(regions.All, region => Assert.NotNull(region.Ping));

        var visitor = new Visitor("a");
        _visitors.Add(visitor);
        visitor.Client.Connect(new RelaySettings { Port = near.Port, FixedRegion = "far" }, "a");
        Until(() => visitor.News.Contains("master far"));
    }

    private Visitor Connect(string user, string version = "1.0", Guid? key = null) => Connect(user, _relay, "", version, key);

    private Visitor Connect(string user, Relay relay, string token = "", string version = "1.0", Guid? key = null)
    {
        var visitor = new Visitor(user);
        visitor.Client.Token = token;
        if (key is { } known) visitor.Client.Key = known;
        _visitors.Add(visitor);
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port, AppVersion = version }, user));
        Until(() => visitor.Client.IsConnected);
        return visitor;
    }

    private static void SetOut(HandClock time, Relay relay, Visitor visitor, RoomOptions room, params Visitor[] all)
    {
        if (all.Length == 0) all = [visitor];
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, visitor.Client.UserId));
        Pass(1, time, relay, all);
        Assert.True(visitor.Client.JoinOrCreate(room));
        Pass(1, time, relay, all);
    }

    /// Two rivals see different raids, and the first one's line is dead when that comes out.
    private static void CallOff(HandClock time, Relay relay, Visitor breaks, Visitor other, string room)
    {
        foreach (var visitor in (Visitor[])[breaks, other])
        {
            SetOut(time, relay, visitor, new(room, 9));
            visitor.Client.Send(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Byte(1).Written, Lane.Certain);
            visitor.Client.Send(new MessageWriter().Begin(MessageKind.PlayerData).Byte(1).Written, Lane.Certain);
        }

        Pass(1, time, relay, breaks, other);
        Hash(breaks, 1);
        breaks.Client.Drop();
        Hash(other, 2);
        Assert.Equal("disconnected CalledOff", other.News[^1]);

        void Hash(Visitor visitor, ulong value)
        {
            visitor.Client.Send(new MessageWriter().Begin(MessageKind.Checksum).Tick(NetworkedSession.ChecksumInterval).Long(value).Written, Lane.Certain);
            Pass(1, time, relay, breaks, other);
        }
    }

    /// Time passes only here, and only for these.
    private static void Pass(int seconds, HandClock time, Relay relay, params Visitor[] visitors)
    {
        var step = TimeSpan.FromMilliseconds(10);
        for (var end = time.Now + TimeSpan.FromSeconds(seconds); time.Now < end;)
        {
            time.Now += step;
            relay.Service();
            foreach (var visitor in visitors)
            {
                visitor.Client.Service();
                visitor.Raid?.Update(step);
            }
        }
    }

    /// By hand, until the visitor has heard that.
    private static void Serve(Relay relay, Visitor visitor, HandClock time, string news, Action<int> act)
    {
        for (var i = 0; i < 2500 && !(visitor.News is [.., var last] && last == news); i++)
        {
            time.Now += TimeSpan.FromMilliseconds(10);
            relay.Service();
            visitor.Client.Service();
            act(i);
        }

        Assert.Equal(news, visitor.News[^1]);
    }

    /// Serves all clients until something has happened.
    private void Until(Func<bool> happened)
    {
        var clock = Stopwatch.StartNew();
        do
        {
            foreach (var visitor in _visitors) visitor.Client.Service();
            RegionList.Service();
            Assert.True(clock.Elapsed < LongEnough, "It never happened.");
            Thread.Sleep(1);
        }
        while (!happened());
    }

    /// Moves his hands, and never says what he brings along.
    private sealed class Shadow : ITrialPlayer
    {
        public void Begin(Game game) { }
        public void Act(Game game) { }
    }

    private sealed class Visitor : IRoomListener, ITickRecorder
    {
        private readonly Stopwatch _clock = new();
        private FrameComparison? _frames;

        /// With a clock he lives only while he is serviced.
        public Visitor(string user, TimeProvider? time = null)
        {
            Client = new(hasThread: time == null, time);
            Client.UserId = user;
            Client.AddListener(this);
        }

        public RoomClient Client { get; }
        public List<string> News { get; } = [];
        public NetworkedSession? Raid { get; private set; }

        public void StartRaid(FrameComparison frames, ITrialPlayer? player = null)
        {
            var raid = new TrialRaid();
            _frames = frames;
            Raid = new NetworkedSession(
                new SessionArguments
                {
                    Game = raid.Game,
                    Config = raid.CreateConfig(1),
                    Assets = raid.Assets,
                    Callbacks = new ScriptedHands(player ?? raid.CreatePlayer(1), 1),
                    Recorder = this,
                },
                Client);
        }

        public void EndRaid()
        {
            Raid!.Shutdown();
            Raid = null;
        }

        public void Play()
        {
            Raid!.Update(_clock.Elapsed);
            _clock.Restart();
        }

        void IRoomListener.OnConnected() => News.Add("connected");
        void IRoomListener.OnConnectedToMaster(string region) => News.Add($"master {region}");
        void IRoomListener.OnCreatedRoom() => News.Add("created");
        void IRoomListener.OnJoinedRoom() => News.Add("joined");
        void IRoomListener.OnJoinRoomFailed(string? message) => News.Add($"refused {message}");
        void IRoomListener.OnLeftRoom() => News.Add("left");
        void IRoomListener.OnDisconnected(DisconnectCause cause) => News.Add($"disconnected {cause}");

        void ITickRecorder.Started(Frame frame) { }
        void ITickRecorder.Stepped(Frame frame, TickData data) => _frames!.Check(frame, isDamaged: false);
    }
}
