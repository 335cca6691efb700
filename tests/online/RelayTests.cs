using System.Net;
using System.Net.Sockets;
using Draskel.Trials.Sync;

namespace Draskel.Online.Tests;

/// <summary>Connections, rooms and what travels between them.</summary>
public sealed class RelayTests : RelayTest
{
    [Theory]
    [InlineData("", false)]
    [InlineData("127.0.0.1", false)]
    [InlineData("a label that is longer than any name of a machine may be, which nobody can look up", true)]
    public async Task Whoever_names_a_relay_that_nobody_can_find_is_told(string address, bool isTold) =>
        Assert.Equal(isTold, await new Region("here", address, 5055).FindFault() is { } fault && fault.Contains(address));

    [Fact]
    public void Players_of_one_version_meet_in_a_room()
    {
        var (first, second, other) = (Connect("a"), Connect("b"), Connect("c", version: "2.0"));
        foreach (var visitor in Visitors)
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
            stranger.Send(nonsense, new IPEndPoint(IPAddress.Loopback, Relay.Port));
            return players.All(player => player.Raid!.Game?.Verified.Number > 120);
        });

        Assert.Null(frames.FirstDifference);
    }

    /// <summary>A client could fill the relay's memory with the beginnings of large messages. Outside of rooms, clients have nothing long to send, so there
    /// even the first piece ends the connection.</summary>
    [Fact]
    public void Large_messages_arrive_whole_and_whoever_never_ends_one_has_to_go()
    {
        var (guest, stranger) = (Connect("a"), Connect("b"));
        guest.Client.JoinOrCreate(Room);
        Until(() => guest.Client.Room != null);
        var large = new byte[2000];
        new Random(1).NextBytes(large);
        guest.Client.Send(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Bytes(PlayedRoom.Mode).Written, MessageChannel.Reliable);
        guest.Client.Send(new MessageWriter().Begin(MessageKind.PlayerData).Bytes(large).Written, MessageChannel.Reliable);
        Until(() => guest.Client.TryReceive(out var message) && message.EndsWith(large));

        byte[] piece = [(byte)RoomMessage.Piece, .. large[..900]];
        stranger.Client.Send(piece, MessageChannel.Reliable);
        Until(() => stranger.News[^1] == "disconnected Kicked");
        for (var i = 0; i < 600; i++) guest.Client.Send(piece, MessageChannel.Bulk);
        Until(() => guest.News[^1] == "disconnected Kicked");
    }

    [Fact]
    public void Whoever_only_takes_up_a_place_leaves_it_after_a_minute()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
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

    /// <summary>If each new room had another raid, the first player of a match could leave and enter again until he likes the raid. But after a raid was
    /// played, the next one has to be different.</summary>
    [Fact]
    public void A_room_has_another_raid_only_after_one_was_played_there()
    {
        var time = new HandClock();
        using var relay = Relay.StartByHand(PlayedRoom.Rules, time);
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

    /// <summary>An attacker may write a victim's address on his packets. The relay must not send the victim more than the attacker has sent.</summary>
    [Fact]
    public void An_address_that_never_answers_gets_less_than_was_sent()
    {
        using var silent = new UdpClient(AddressFamily.InterNetwork);
        byte[] greeting = [.. new Hello("b", default, "", default).ToBytes(), .. new byte[PacketSeal.Size]];
        for (var i = 0; i < 200; i++) silent.Send(greeting, new IPEndPoint(IPAddress.Loopback, Relay.Port));

        // Once another client is in a room, the relay has read and answered all greetings.
        Connect("a").Client.JoinOrCreate(Room);
        Until(() => Visitors[0].Client.Room != null);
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
        Relay.Dispose();
        Until(() => visitor.News[^1] == "disconnected ServerClosed");

        // The second name is longer than any host's name can be.
        foreach (var address in (string[])["127.0.0.1", new('x', 300)])
        {
            var lost = new Visitor("b");
            Assert.True(lost.Client.Connect(new RelaySettings { Address = address, Port = Relay.Port }, "b"));
            Visitors.Add(lost);
            Until(() => lost.News.Count > 0);
            Assert.Equal(["disconnected ConnectFailed"], lost.News);
        }
    }

    [Fact]
    public void Regions_are_measured_and_reached_by_name()
    {
        using var far = Relay.Start(Task.FromResult(PlayedRoom.Rules), 0, false, mayEnter: null, new Region("far", "", 0));
        Region[] known = [new("near", "", 0), new("far", "localhost", far.Port)];
        using var near = Relay.Start(Task.FromResult(PlayedRoom.Rules), 0, false, mayEnter: null, known);
        var regions = new RegionList([new("near", "127.0.0.1", near.Port), new("far", "127.0.0.1", far.Port)]) { TimeToAnswer = LongEnough };
        var measured = false;
        regions.PingAll(_ => measured = true);
        Until(() => measured);
        Assert.All(regions.All, region => Assert.NotNull(region.Ping));

        var visitor = new Visitor("a");
        Visitors.Add(visitor);
        visitor.Client.Connect(new RelaySettings { Port = near.Port, FixedRegion = "far" }, "a");
        Until(() => visitor.News.Contains("master far"));
    }

    /// <summary>The relay's name may have an address that this machine can't reach: most rented servers have both an IPv4 and an IPv6 address, and many players
    /// can only use one kind.</summary>
    [Fact]
    public async Task A_relay_is_found_though_its_name_also_leads_nowhere()
    {
        (IPEndPoint Address, TimeSpan)? found = null;

        // On a busy machine, even a relay that can be reached may not answer in time. So the test asks again.
        while (found == null) found = await RelayPing.Ping([IPAddress.Parse("127.0.0.2"), IPAddress.Loopback], Relay.Port, RelayPing.TimeToAnswer);
        Assert.Equal(new IPEndPoint(IPAddress.Loopback, Relay.Port), found.Value.Address);
    }

    /// <summary>A player whose inputs arrive, but who never sends his data, so that his character never appears.</summary>
    private sealed class Shadow : ITrialPlayer
    {
        public void Begin(Game game) { }
        public void Act(Game game) { }
    }
}
