using System.Net;
using System.Net.Sockets;
using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>Which players get into a room.</summary>
public sealed class EnteringTests : RelayTest
{
    /// <summary>The relay sends more than the game's session reads, so the messages pile up in the game. Without the other player, the raid would wait.</summary>
    [Fact]
    public void A_game_leaves_a_relay_that_would_fill_its_memory()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (visitor, other) = (new Visitor("a", time), new Visitor("b", time));
        foreach (var player in (Visitor[])[visitor, other])
        {
            SetOut(time, relay, player, Room);
            player.StartRaid(new FrameComparison());
        }

        Pass(2, time, relay, visitor, other);
        Assert.Equal("joined", visitor.News[^1]);
        visitor.IsLoading = true;
        visitor.Client.MostWaiting = 4000;
        Pass(20, time, relay, visitor, other);
        Assert.Equal("disconnected Timeout", visitor.News[^1]);
    }

    /// <summary>If the relay sends a message at the wrong time, the game gives up the connection, and the player can come back to his place. Once, such
    /// messages cost players their kits.</summary>
    [Theory]
    [InlineData((int)RoomMessage.Welcome, true)]
    [InlineData((int)RoomMessage.Joined, true)]
    [InlineData((int)RoomMessage.JoinRefused, true)]
    [InlineData((int)RoomMessage.Here, true)]
    [InlineData((int)RoomMessage.Welcome, false)]
    [InlineData((int)RoomMessage.Joined, false)]
    [InlineData((int)RoomMessage.JoinRefused, false)]
    [InlineData((int)MessageKind.Ticks, false)]
    public void A_relay_that_speaks_out_of_turn_has_broken_the_connection_and_the_place_is_kept(int word, bool isInside)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var visitor = new Visitor("a", time);
        SetOut(time, relay, visitor, Room);
        if (!isInside)
        {
            visitor.Client.Disconnect();
            Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, "a"));
            Pass(1, time, relay, visitor);
        }

        // At another stage, this message would be valid.
        var said = new MessageWriter().Begin((MessageKind)word);
        if (word == (int)RoomMessage.Joined) Room.Write(said.Byte(0).Short(2));
        visitor.Client.Hear(said.Text("match").Text("").Short(5).Written);
        Pass(1, time, relay, visitor);
        Assert.Equal("disconnected Timeout", visitor.News[^1]);
        Assert.DoesNotContain(visitor.News, static news => news.StartsWith("refused"));
        if (!isInside) return;
        Assert.True(visitor.Client.ReconnectAndRejoin());
        Pass(1, time, relay, visitor);
        Assert.Equal("joined", visitor.News[^1]);
    }

    /// <summary>A relay once put a player who had set out for a match into another room. He lost his kit in a raid that other players had chosen.</summary>
    [Theory]
    [InlineData("match", "joined")]
    [InlineData("private_1.0", "disconnected Timeout")]
    public void A_relay_lets_a_player_only_into_the_room_for_which_he_has_set_out(string name, string news)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (_, _, _) => new TaskCompletionSource<Pass?>().Task);
        var visitor = new Visitor("a", time);
        SetOut(time, relay, visitor, Room);
        var said = new MessageWriter().Begin((MessageKind)RoomMessage.Joined).Byte(0).Short(1);
        (Room with { Name = name }).Write(said);
        visitor.Client.Hear(said.Text("").Text("").Written);
        visitor.Client.Service();
        Assert.Equal(news, visitor.News[^1]);
    }

    /// <summary>The relay's refusal is logged, and shown in a dialog. With many lines of text, the dialog's button would lie outside the window.</summary>
    [Fact]
    public void A_refusal_is_one_line()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (_, _, _) => new TaskCompletionSource<Pass?>().Task);
        var visitor = new Visitor("a", time);
        SetOut(time, relay, visitor, Room);
        visitor.Client.Hear(new MessageWriter().Begin((MessageKind)RoomMessage.JoinRefused).Text("No\nroom\u001b[31m!").Text("").Byte(0).Long(0).Written);
        Pass(1, time, relay, visitor);
        Assert.Equal("refused No room [31m!", visitor.News[^1]);
    }

    [Fact]
    public void Whom_a_relay_never_answers_does_not_wait_for_good()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (_, _, _) => new TaskCompletionSource<Pass?>().Task);
        var visitor = new Visitor("a", time);
        visitor.Client.LongestAnswer = TimeSpan.FromSeconds(5);
        SetOut(time, relay, visitor, Room);
        Pass(3, time, relay, visitor);
        Assert.StartsWith("master", visitor.News[^1]);
        Pass(2, time, relay, visitor);
        Assert.Equal("disconnected Timeout", visitor.News[^1]);
    }

    /// <summary>The relay limits how many ends of connections it logs. A client that is logged for each of its questions would leave no room for the
    /// others.</summary>
    [Fact]
    public void Whoever_asks_all_the_time_is_told_of_once()
    {
        var time = new HandClock();
        var told = new List<string>();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        relay.Log = told.Add;
        var visitor = new Visitor("a", time);
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, "a"));
        Pass(1, time, relay, visitor);
        for (var i = 0; i < 300; i++) visitor.Client.Send([(byte)RoomMessage.Here], MessageChannel.Reliable);
        Pass(2, time, relay, visitor);
        Assert.Single(told);
    }

    /// <summary>If the first player could set the room's size, he could keep his opponents out.</summary>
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
    public void Whoever_guards_the_rooms_says_who_enters_and_may_take_his_time()
    {
        var answer = new TaskCompletionSource<Pass?>();
        var (a, d) = (Guid.NewGuid(), Guid.NewGuid());
        using var relay = Guarded((user, game, room) => (user, room) switch
        {
            ("a", "match") when game == a => answer.Task,
            ("b", _) => throw new InvalidOperationException("Nobody is at the door."),
            _ => Task.FromResult(game == d ? new Pass("d") : null),
        });
        var (guest, unlucky, stranger) = (Connect("a", relay, key: a), Connect("b", relay), Connect("c", relay));
        var friend = Connect("d", relay, key: d);
        foreach (var visitor in Visitors) visitor.Client.JoinOrCreate(Room);
        Until(() => unlucky.News.Count == 3 && stranger.News.Count == 3 && friend.Client.Room != null);
        Assert.All([unlucky, stranger], refused => Assert.Equal("refused The server knows nothing of this match. Search again.", refused.News[^1]));
        Assert.Null(guest.Client.Room);

        answer.SetResult(new("a"));
        Until(() => guest.Client.Room != null);

        // The server isn't asked again about a player who comes back.
        answer = null!;
        guest.Client.Drop();
        Assert.True(guest.Client.ReconnectAndRejoin());
        Until(() => guest.Client.Room != null);
    }

    /// <summary>The leader has sent a player away while he waited for her next raid. If he could go on waiting, he would get into that raid, and into her
    /// team.</summary>
    [Fact]
    public void Whoever_was_sent_away_does_not_wait_in_the_squads_room()
    {
        var asked = 0;
        var isSentAway = false;
        using var relay = Guarded((user, _, _) =>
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
        Until(() => mate.Client.Room != null && leader.Client.Room != null);
        Until(() => pest.News[^1] == "refused The server knows nothing of this match. Search again.");
        Assert.Equal((1, 2), (leader.Client.ActorNumber, mate.Client.ActorNumber));
    }

    /// <summary>A guest who leaves his squad keeps his place in its raid. The squad's next guest can only come in once that place is free.</summary>
    [Fact]
    public void No_more_of_a_squad_play_in_a_raid_than_it_has_places()
    {
        using var relay = Guarded(static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
        var (leader, guest, next) = (Connect("leader", relay), Connect("guest", relay), Connect("next", relay));
        foreach (var visitor in (Visitor[])[leader, guest])
        {
            visitor.Client.JoinOrCreate(new("leader", 9));
            Until(() => visitor.Client.Room != null);
        }

        next.Client.JoinOrCreate(new("leader", 9));
        Until(() => next.News[^1] == "refused Others of your squad have its places in this raid.");
        guest.Client.Disconnect();

        // Once another player has connected, the relay has noticed that the guest is gone.
        Connect("somebody", relay);
        next.Client.JoinOrCreate(new("leader", 9));
        Until(() => next.Client.Room != null);
    }

    /// <summary>If a player could be in many raids, one account could fill the relay. The raid that he has left last waits for him, as if his connection had
    /// broken.</summary>
    [Fact]
    public void A_player_is_in_one_raid_at_a_time()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (user, _, _) => Task.FromResult<Pass?>(new(user)));
        var mate = new Visitor("mate", time);
        var key = Guid.NewGuid();
        var lines = Enumerable.Range(0, 3).Select(_ => new Visitor("a", time) { Client = { Key = key } }).ToArray();
        SetOut(time, relay, mate, new("private_0", 9));
        foreach (var (i, line) in lines.Index()) SetOut(time, relay, line, new($"private_{i}", 9), [mate, .. lines]);
        Assert.Equal(["disconnected Kicked", "disconnected Kicked", "joined"], lines.Select(static line => line.News[^1]));

        foreach (var line in lines[..2])
        {
            Assert.True(line.Client.ReconnectAndRejoin());
            Pass(2, time, relay, [mate, .. lines]);
        }

        Assert.Equal(["refused This raid is over.", "joined", "disconnected Kicked"], lines.Select(static line => line.News[^1]));
        Assert.Equal("joined", mate.News[^1]);
        foreach (var visitor in (Visitor[])[mate, .. lines]) visitor.Client.Disconnect();
    }

    [Fact]
    public void Whose_leader_does_not_come_is_told_so()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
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
    public void A_guest_may_come_while_his_leaders_connection_is_broken()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time, static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true)));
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

    /// <summary>The leader has left the raid before her guest comes. He has to go home, too: otherwise, he would be alone there while she plays another
    /// raid.</summary>
    [Theory]
    [InlineData(12, "gives up", true)]
    [InlineData(12, "sets out anew", true)]
    [InlineData(2, "gives up", true)]      // the relay hasn't noticed yet that her connection is dead
    [InlineData(0, "gives up", false)]     // they have played together, and the guest plays on
    [InlineData(0, "sets out anew", false)]
    [InlineData(0, "loses her connection again on the way back, and gives up", false)]
    public void A_guest_goes_home_when_his_leader_has_left_their_raid_before_he_came(int comes, string leaderThen, bool goesHome)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            static (_, _, _) => Task.FromResult<Pass?>(new("squad", IsLed: true, Leader: "leader")));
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

        if (leaderThen != "sets out anew") Assert.True(farewell.Client.AskAfter(leader.Client.ReconnectInformation!, staysAway: true));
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

    /// <summary>Squads meet under their leader's name. The last squad may still be in the raid that the leader has just left.</summary>
    [Fact]
    public void A_leader_who_sets_out_anew_meets_his_next_squad_and_not_his_last_one()
    {
        var named = new RoomOptions("a", 3);
        var left = Connect("a");
        var (mate, next) = (Connect("b"), Connect("c"));
        Enter(left);
        Enter(mate);
        left.Client.Disconnect();

        // Once the leader is connected again, the relay has noticed that he had left.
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

    /// <summary>A player comes too late for a raid. He must neither wait for his leader, who plays already, nor get another raid alone. But if the leader's
    /// connection has broken, he does wait for a while, since the leader may begin another raid.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    [InlineData(true, true)]
    public void Who_comes_when_the_raid_has_gone_on_for_a_minute_is_told_so(bool isLed, bool isLeaderAway = false)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            (user, _, _) => Task.FromResult<Pass?>(isLed ? new("squad", IsLed: true) : new(user, IsMatch: true)));
        var (leader, late) = (new Visitor("leader", time), new Visitor("late", time));
        SetOut(leader);
        leader.StartRaid(new FrameComparison());
        Pass(61, time, relay, leader);
        if (isLeaderAway) leader.Client.Drop();
        Pass(isLeaderAway ? 11 : 0, time, relay);
        SetOut(late);
        Pass(isLeaderAway ? 20 : 0, time, relay, late);
        Assert.Equal("refused The raid has begun without you.", late.News[^1]);

        // The late player is in time for the squad's next raid.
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
            RelayTest.SetOut(time, relay, visitor, new("leader", 9), leader, late);
        }
    }

    /// <summary>If the relay took on more raids than it can run, all of them would go in slow motion. After it has refused one player of a match, it refuses
    /// the others too: they would wait for a player who has gone home.</summary>
    [Fact]
    public void A_relay_that_cannot_keep_up_makes_no_new_room()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        relay.Stepping = static (_, _) => new TaskCompletionSource().Task;
        Visitor[] players = [new("a", time), new("b", time), new("c", time)];
        foreach (var player in players)
        {
            SetOut(time, relay, player, new(player.Client.UserId, 9), players);
            player.StartRaid(new FrameComparison());
        }

        Pass(1, time, relay, players);
        Assert.Equal("joined", Ask("early", "other match"));
        Pass(2, time, relay, players);
        Assert.Equal("refused This server is full. Try again in a minute.", Ask("first", "match"));
        Assert.Equal("joined", Ask("friend", "a"));
        players[1].Client.Drop();
        Assert.True(players[1].Client.ReconnectAndRejoin());
        Pass(1, time, relay, players);
        Assert.Equal("joined", players[1].News[^1]);

        foreach (var player in players) player.Client.Disconnect();
        Assert.Equal("refused This server is full. Try again in a minute.", Ask("second", "match"));
        Assert.Equal("joined", Ask("somebody", "next match"));
        Pass(60, time, relay);
        Assert.Equal("joined", Ask("second", "match"));

        string Ask(string user, string room)
        {
            var visitor = new Visitor(user, time);
            SetOut(time, relay, visitor, new(room, 9), [visitor, .. players]);
            return visitor.News[^1];
        }
    }

    /// <summary>If late raids counted against every network, one attacker could keep all other players out.</summary>
    [Fact]
    public void A_network_whose_raids_are_late_keeps_out_only_its_own_players()
    {
        Assert.SkipUnless(Socket.OSSupportsIPv6, "This machine has only one network.");
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        relay.Stepping = static (network, work) => network.Equals(IPAddress.Loopback) ? SteppedRaid.AtOnce(work) : new TaskCompletionSource().Task;
        var players = new List<Visitor>();
        for (var i = 0; i < 4; i++) SetOut($"crowd {i}", "::1").StartRaid(new FrameComparison());
        Pass(3, time, relay, [.. players]);
        Assert.Equal("refused This server is full. Try again in a minute.", SetOut("late", "::1").News[^1]);
        for (var i = 0; i < 3; i++) Assert.Equal("joined", SetOut($"other {i}", "127.0.0.1").News[^1]);
        players.ForEach(static player => player.Client.Disconnect());

        Visitor SetOut(string user, string address)
        {
            var player = new Visitor(user, time);
            players.Add(player);
            Assert.True(player.Client.Connect(new RelaySettings { Address = address, Port = relay.Port }, user));
            Pass(1, time, relay, [.. players]);
            Assert.True(player.Client.JoinOrCreate(new(user, 9)));
            Pass(1, time, relay, [.. players]);
            return player;
        }
    }

    /// <summary>A game with other rules computes another raid. Its player would get frame after frame, and never see the other players' raid.</summary>
    [Theory]
    [InlineData(1, "joined")]
    [InlineData(2, $"refused {Relay.OtherRules}")]
    public void Whose_game_or_data_is_another_one_is_told_so(ulong rules, string answer)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules with { Hash = 1 }, time);
        var visitor = new Visitor("a", time) { Client = { Rules = rules } };
        SetOut(time, relay, visitor, Room);
        Assert.Equal(answer, visitor.News[^1]);
        visitor.Client.Disconnect();
    }

    /// <summary>The relay asks the backend at each attempt, so a refused player could keep the backend busy.</summary>
    [Fact]
    public void Whoever_is_refused_and_asks_again_and_again_has_to_go()
    {
        var asked = 0;
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            (_, _, _) => Task.FromResult<Pass?>(Interlocked.Increment(ref asked) < 0 ? new("a") : null));
        var visitor = new Visitor("a", time);
        Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, ""));

        // The client asks again only once the last question is answered.
        Serve(relay, visitor, time, "disconnected Kicked", _ =>
        {
            if (visitor.News.Count(static news => news.StartsWith("refused", StringComparison.Ordinal)) == asked) visitor.Client.JoinOrCreate(Room);
        });
        Assert.InRange(asked, 5, 40);
    }

    /// <summary>A fault that isn't caught would end the relay, and with it all raids.</summary>
    [Fact]
    public void A_fault_in_one_connection_ends_only_that_one()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            static (user, _, _) => user == "fault" ? throw new IOException("No answer.") : Task.FromResult<Pass?>(new(user)));
        var log = new List<string>();
        relay.Log = text =>
        {
            log.Add(text);
            if (log.Count == 1) throw new InvalidOperationException("A fault.");
        };
        Visitor[] visitors = [new("stays", time), new("fault", time), new("next", time)];
        foreach (var visitor in visitors) SetOut(time, relay, visitor, Room, visitors);
        Pass(10, time, relay, visitors);
        Assert.Equal([true, false, true], visitors.Select(static visitor => visitor.Client.Room != null));
        Assert.Equal("disconnected Timeout", visitors[1].News[^1]);
        Assert.Equal(2, log.Count);
        foreach (var visitor in visitors) visitor.Client.Disconnect();
    }

    /// <summary>Many players may share one address, such as a whole school.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Idle_connections_keep_no_player_behind_the_same_address_out(bool waitForLeader)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            static (_, _, room) => Task.FromResult<Pass?>(new("squad", IsLed: room == "nobody")));
        relay.MostStrangersFromOneNetwork = 16;
        var (back, player) = (new Visitor("back", time), new Visitor("player", time));
        SetOut(time, relay, back, Room);
        back.Client.Drop();
        var idle = Enumerable.Range(0, 16).Select(i => new Visitor($"idle {i}", time)).ToArray();
        foreach (var visitor in idle) Assert.True(visitor.Client.Connect(new RelaySettings { Port = relay.Port }, visitor.Client.UserId));
        Pass(1, time, relay, idle);
        if (waitForLeader) Assert.All(idle, visitor => Assert.True(visitor.Client.JoinOrCreate(new("nobody", 9))));

        // A player who has a place in a raid gets in at once. Any other player has to wait until the idle connections have had time to show which players they
        // belong to.
        Assert.True(back.Client.ReconnectAndRejoin());
        Pass(1, time, relay, [back, .. idle]);
        Assert.NotNull(back.Client.Room);
        Pass(1, time, relay, [back, .. idle]);
        SetOut(time, relay, player, Room, [player, back, .. idle]);
        Assert.NotNull(player.Client.Room);
        foreach (var visitor in (Visitor[])[back, player, .. idle]) visitor.Client.Disconnect();
    }

    /// <summary>Runs the relay by hand until the visitor has got this news.</summary>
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
}
