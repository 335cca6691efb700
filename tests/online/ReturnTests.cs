using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>Players who come back to their raid, and what the relay tells them of it.</summary>
public sealed class ReturnTests : RelayTest
{
    [Fact]
    public void Only_the_same_player_gets_back_into_his_place()
    {
        var (stays, goes) = (Connect("a"), Connect("b"));
        foreach (var visitor in Visitors)
        {
            visitor.Client.JoinOrCreate(Room);
            Until(() => visitor.Client.Room != null);
        }

        var thief = Connect("b");
        thief.Client.JoinOrCreate(Room);
        Until(() => thief.News.Count == 3);
        Assert.Equal("refused Somebody with this user id is in the room already.", thief.News[^1]);

        // The player comes back while the relay still takes his old connection for alive.
        var kept = goes.Client.ReconnectInformation!;
        Assert.True(kept is { Room: "match" });
        Assert.DoesNotContain($"{kept.Key}", $"{kept}");
        var back = new Visitor("");
        Visitors.Add(back);
        Assert.True(back.Client.ReconnectAndRejoin(kept));
        Until(() => back.Client.Room != null && goes.News[^1] == "disconnected Kicked");

        back.Client.Drop();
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

        // Once another player has connected, the relay has noticed that this one left.
        Connect("b");
        player.Client.ReconnectAndRejoin();
        Until(() => player.News[^1].StartsWith("refused"));
        Assert.Equal("refused This raid is over.", player.News[^1]);
    }

    /// <summary>A laptop's clock stands still while it sleeps, so the game doesn't notice how long it was away. It has to learn at once that its connection is
    /// dead. Otherwise, its player would go on alone for ten seconds.</summary>
    [Theory]
    [InlineData(15)]
    [InlineData(300)]
    public void Who_wakes_from_sleep_hears_at_once_that_his_connection_is_dead(int seconds)
    {
        var (time, own) = (new HandClock(), new HandClock());
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (sleeper, other) = (new Visitor("a", own), new Visitor("b", time));
        Assert.True(sleeper.Client.Connect(new RelaySettings { Port = relay.Port }, "a"));
        Wake();
        Assert.True(sleeper.Client.JoinOrCreate(Room));
        Wake();
        Assert.Equal("joined", sleeper.News[^1]);

        Pass(seconds, time, relay);
        SetOut(time, relay, other, Room);
        Wake();
        Assert.Equal("disconnected Timeout", sleeper.News[^1]);
        other.Client.Disconnect();

        void Wake()
        {
            for (var i = 0; i < 200; i++)
            {
                own.Now += TimeSpan.FromMilliseconds(10);
                time.Now += TimeSpan.FromMilliseconds(10);
                relay.Service();
                sleeper.Client.Service();
            }
        }
    }

    /// <summary>While the player was away, the other players have gone home, and perhaps into their next raid.</summary>
    [Fact]
    public void A_raid_waits_for_whose_connection_broke_also_when_nobody_else_is_left()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (leader, breaks, back) = (new Visitor("a", time), new Visitor("b", time), new Visitor("", time));
        SetOut(time, relay, leader, Room);
        SetOut(time, relay, breaks, Room);
        leader.StartRaid(new FrameComparison());
        breaks.StartRaid(new FrameComparison());
        Pass(3, time, relay, leader, breaks);
        Assert.True(breaks.Raid!.Game!.Verified.Number > 60);

        // Nothing is sent for a client that isn't serviced. After ten seconds, the relay takes its connection for dead.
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

    /// <summary>A player has come back, and his machine still loads the raid. If the raid went on without others, his character would stand there for everybody
    /// to hit. But if others play, the raid doesn't wait: the player may only pretend to be slow.</summary>
    [Theory]
    [InlineData(70, false, 2)]    // as long as the relay waits for a silent machine
    [InlineData(100, false, 12)]
    [InlineData(70, true, 82)]
    public void A_raid_waits_for_a_slow_machine_unless_others_play(int secondsToLoad, bool areOthersThere, int secondsMissed)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var told = new List<string>();
        relay.Log = told.Add;
        var (player, other) = (new Visitor("a", time), new Visitor("b", time));
        Visitor[] others = areOthersThere ? [other] : [];
        foreach (var visitor in (Visitor[])[player, .. others])
        {
            SetOut(time, relay, visitor, Room);
            visitor.StartRaid(new FrameComparison());
        }

        Pass(5, time, relay, [player, .. others]);
        player.Client.Drop();
        Pass(11, time, relay, others);
        var before = player.Raid!.Game!.Verified.Number;
        Assert.True(player.Client.ReconnectAndRejoin());
        Pass(1, time, relay, [player, .. others]);

        // The game is connected, and shows the raid only much later.
        player.StartRaid(new FrameComparison());
        player.IsLoading = true;
        Pass(secondsToLoad, time, relay, [player, .. others]);
        Assert.Equal(("joined", 0), (player.News[^1], told.Count));
        player.IsLoading = false;
        Pass(1, time, relay, [player, .. others]);
        var back = player.Raid!.Game!.Verified.Number;
        Assert.InRange((back - before) / 60, secondsMissed, secondsMissed + 2);
        Pass(2, time, relay, [player, .. others]);
        Assert.InRange(player.Raid.Game.Verified.Number - back, 100, 140);
        player.Client.Disconnect();
        other.Client.Disconnect();
    }

    /// <summary>A game has hung for a moment. If it predicted more ticks from then on, its player would see the others where they may be a second later.</summary>
    [Fact]
    public void A_game_that_has_hung_soon_predicts_no_more_than_before()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (player, other) = (new Visitor("a", time), new Visitor("b", time));
        foreach (var visitor in (Visitor[])[player, other])
        {
            SetOut(time, relay, visitor, Room);
            visitor.StartRaid(new FrameComparison());
        }

        Pass(5, time, relay, player, other);
        player.IsLoading = true;
        Pass(3, time, relay, player, other);
        player.IsLoading = false;
        Pass(2, time, relay, player, other);
        var raid = player.Raid!.Game!;
        Assert.InRange(raid.Predicted.Number - raid.Verified.Number, 1, 6);
        player.Client.Disconnect();
        other.Client.Disconnect();
    }

    /// <summary>The relay tells an absent player what his raid has left him. If no other player was in it, he has lost nothing.</summary>
    [Theory]
    [InlineData(3, false, true, 60, false)]
    [InlineData(15, false, true, 46, false)]
    [InlineData(15, true, true, 0, true)]
    [InlineData(75, false, true, 0, true)]
    [InlineData(15, true, false, 0, false)]
    [InlineData(75, false, false, 0, false)]
    public void Whoever_was_away_hears_what_has_become_of_his_raid(int seconds, bool staysAway, bool isRivalThere, int left, bool hasEnded)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (player, rival) = Begin(time, relay);
        Pass(5, time, relay, player, rival);
        var brought = rival.Raid!.Game!.Verified.GetPlayerData<TrialPlayerData>(PlayerHandle.OfSlot(0))!.Health;
        if (!isRivalThere) rival.EndRaid();
        Pass(1, time, relay, player, rival);
        player.Client.Drop();
        Pass(seconds, time, relay, rival);
        var asks = new Visitor("", time);
        Assert.True(asks.Client.AskAfter(player.Client.ReconnectInformation!, staysAway));
        Pass(1, time, relay, rival, asks);
        var answer = asks.Client.Answer!;
        Assert.InRange(answer.SecondsLeft, Math.Max(left - 12, 0), left + 12 * Math.Sign(left));
        var fate = new TrialPlayerData { Health = 0 };
        Assert.Equal(hasEnded, answer.SecondsLeft == 0 && fate.TryRead(answer.Fate));
        if (hasEnded) Assert.Equal(brought, fate.Health);
        rival.Client.Disconnect();
    }

    /// <summary>The player's program has restarted, and he gives up his raid at once. The relay hasn't noticed yet that his old connection is dead, since that
    /// takes ten seconds.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_gives_up_before_his_dead_connection_is_noticed_has_gone_at_once(bool isRivalThere)
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (player, rival) = Begin(time, relay);
        var farewell = new Visitor("", time);
        player.Client.Drop();
        Pass(11, time, relay, rival);
        Assert.True(player.Client.ReconnectAndRejoin());
        Pass(1, time, relay, player, rival);
        player.StartRaid(new FrameComparison());
        Pass(5, time, relay, player, rival);
        if (!isRivalThere) rival.EndRaid();
        Pass(1, time, relay, player, rival);
        player.Client.Drop();
        Pass(3, time, relay, rival);

        Assert.True(farewell.Client.AskAfter(player.Client.ReconnectInformation!, staysAway: true));
        Pass(1, time, relay, rival, farewell);
        if (isRivalThere) Assert.False(rival.Raid!.Game!.Verified.IsPresent(0));
        else Assert.Empty(relay.Rooms);
        rival.Client.Disconnect();
    }

    /// <summary>A squad's raids have the same room name, one after the other. When the player asks about an earlier one, the relay must not take him out of his
    /// present raid.</summary>
    [Fact]
    public void Who_asks_what_an_earlier_raid_has_left_him_stays_in_the_one_that_he_plays()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
        var (earlier, now, farewell) = (new Visitor("a", time), new Visitor("a", time), new Visitor("", time));
        now.Client.Key = earlier.Client.Key;
        foreach (var visitor in (Visitor[])[earlier, now])
        {
            SetOut(time, relay, visitor, new("a", 9));
            visitor.StartRaid(new FrameComparison());
            Pass(2, time, relay, visitor);
            if (visitor == earlier) visitor.Client.Drop();
            Pass(11, time, relay, now);
        }

        Assert.True(farewell.Client.AskAfter(earlier.Client.ReconnectInformation!, staysAway: true));
        Pass(2, time, relay, now, farewell);
        Assert.StartsWith("disconnected", farewell.News[^1]);
        Assert.Equal("joined", now.News[^1]);
        now.Client.Disconnect();
    }

    /// <summary>A changed client can make raids fail. If a failed raid kept its players' places, the client could keep them out of all further raids.</summary>
    [Fact]
    public void Raids_that_were_called_off_take_up_nobodys_places()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            static (user, _, _) => Task.FromResult<Pass?>(new(user, IsMatch: true)));
        var (victim, pest) = (new Visitor("a", time), new Visitor("b", time));
        foreach (var match in (string[])["1", "2", "3"]) CallOff(time, relay, victim, pest, match);
        SetOut(time, relay, victim, new("4", 9));
        Assert.Equal("joined", victim.News[^1]);
        Assert.Equal("4", Assert.Single(relay.Rooms));
        victim.Client.Disconnect();
    }

    /// <summary>The first player of a match has lost his connection before the second one comes. Both have to meet in the same room. Otherwise, each would be
    /// alone in a raid of his own.</summary>
    [Fact]
    public void Those_who_were_matched_meet_also_when_the_first_one_has_lost_his_connection_before()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time,
            static (user, _, _) => Task.FromResult<Pass?>(new(user, IsMatch: true)));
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

    private static (Visitor Player, Visitor Rival) Begin(HandClock time, Relay relay)
    {
        Visitor[] both = [new("a", time), new("b", time)];
        foreach (var visitor in both)
        {
            SetOut(time, relay, visitor, Room);
            visitor.StartRaid(new FrameComparison());
        }

        Pass(2, time, relay, both);
        Pass(1, time, relay, both);
        return (both[0], both[1]);
    }

    /// <summary>Makes a raid fail: both players ask for a mode that doesn't exist. By the time the relay notices, the first player's connection is
    /// dead.</summary>
    private static void CallOff(HandClock time, Relay relay, Visitor breaks, Visitor other, string room)
    {
        foreach (var visitor in (Visitor[])[breaks, other])
        {
            SetOut(time, relay, visitor, new(room, 9));
            visitor.Client.Send(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Text(PlayedRoom.Unknown).Written, MessageChannel.Reliable);
        }

        Pass(1, time, relay, breaks, other);
        breaks.Client.Drop();
        other.Client.Send(new MessageWriter().Begin(MessageKind.PlayerData).Byte(1).Written, MessageChannel.Reliable);
        Pass(1, time, relay, breaks, other);
        Assert.Equal("disconnected CalledOff", other.News[^1]);
    }
}
