using System.Diagnostics.CodeAnalysis;
using System.Net;

namespace Draskel.Online.Tests;

/// <summary>Which packets the relay takes from the net and sends into it. This is decided below the sockets' library, which never sees a refused
/// packet.</summary>
public sealed class RelayPacketLayerTests
{
    private const string OfRelays = "of the relays";

    private static readonly IPEndPoint Home = new(IPAddress.Parse("10.0.0.1"), 4000);

    private readonly List<(IPEndPoint To, byte[] Number)> _answers = [];
    private readonly Guest _player = new("a"), _other = new("b");
    private RelayConnections _connections;
    private RelayPacketLayer _packetLayer;
    private TimeSpan _now;

    public RelayPacketLayerTests() => Open();

    [Theory]
    [InlineData("10.0.0.1", 4000, 0, true)]
    [InlineData("10.0.0.1", 4000, 9, true)]
    [InlineData("10.0.0.1", 4000, 20, false)]
    [InlineData("10.0.0.1", 4001, 0, false)]
    [InlineData("10.0.0.2", 4000, 0, false)]
    public void A_number_opens_only_to_the_address_that_was_told_it_and_not_for_long(string address, int port, int secondsLater, bool isLetIn)
    {
        Assert.Null(Greet(_player));
        _now += TimeSpan.FromSeconds(secondsLater);
        Assert.Equal(isLetIn, Greet(_player, new IPEndPoint(IPAddress.Parse(address), port)) != null);
    }

    [Fact]
    public void Who_greets_without_a_number_gets_one_answer_shorter_than_his_greeting()
    {
        var greeting = _player.Say(_player.Greeting);
        Assert.Null(Arrive(greeting, Home));
        Assert.InRange(Assert.Single(_answers).Number.Length + 1 + PacketSeal.Size, 1, greeting.Length - 1);
    }

    /// <summary>Two players may use the same address. An attacker who reads a player's packets can greet from her address in his own name, before or after she
    /// does. Or a router has given the address to the next player.</summary>
    [Fact]
    public void Several_players_at_one_address_have_a_connection_each()
    {
        var (first, second) = (Enter(_player)!, Enter(_other)!);
        Assert.Equal(first, Arrive(_player.Say(1), Home));
        Assert.Equal(second, Arrive(_other.Say(1), Home));
        Assert.NotEqual(first, second);
        foreach (var (name, hears, doesNot) in new[] { (first, _player, _other), (second, _other, _player) })
        {
            var (to, packet) = Leave(name, 7);
            Assert.Equal(Home, to);
            Assert.Empty(doesNot.Hear(packet));
            Assert.Equal([7], hears.Hear(packet));
        }
    }

    /// <summary>Two hundred pings fit into one packet, and the relay would answer each. So messages are limited, not only packets.</summary>
    [Theory]
    [InlineData(130, 1, 12, true)]       // a game
    [InlineData(3000, 0, 1, true)]       // a game that hands over a frame, or makes up for a pause
    [InlineData(30, 199, 12, false)]
    [InlineData(2000, 1, 12, false)]
    public void Whoever_sends_too_much_is_not_listened_to_and_loses_his_connection_in_the_end(int packets, int pings, int seconds, bool isFine)
    {
        byte[] packet = [13, .. Enumerable.Repeat<byte[]>([3, 0, 4, 0, 0], pings).SelectMany(static ping => ping)];
        var name = Enter(_player)!;
        var connection = _connections.Find(name);
        var heard = 0;
        for (var second = 0; second < seconds; second++)
        {
            Assert.True(second > 4 || _connections.TakeEnded().Length == 0);
            for (var i = 0; i < packets; i++) heard += Arrive(_player.Say(packet), Home) != null ? 1 : 0;
            _now += TimeSpan.FromSeconds(1);
        }

        Assert.Equal(isFine, heard == packets * seconds);
        Assert.Equal(isFine, !_connections.TakeEnded().Contains(connection));
    }

    /// <summary>A client may never acknowledge anything, so that the sockets' library repeats everything again and again. An attacker could also do this from
    /// another player's address, to flood that player.</summary>
    [Theory]
    [InlineData(60, 60, true)]
    [InlineData(2100, 30, false)]
    public void Nobody_has_himself_sent_more_than_a_raid_needs(int packets, int seconds, bool isFine)
    {
        var name = Enter(_player)!;
        var sent = 0L;
        for (var second = 0; second < seconds; second++, _now += TimeSpan.FromSeconds(1))
        {
            for (var i = 0; i < packets; i++) sent += Leave(name, new byte[1000]).Packet.Length;
        }

        var all = (1000L + PacketSeal.Size) * packets * seconds;
        if (isFine) Assert.Equal(all, sent);
        else Assert.InRange(sent, 1, all / 8);
    }

    /// <summary>If no server vouches for the players, all players behind one address share its limits. Here one of them sends as much as he can, and has as
    /// much sent to him. His neighbour still has to be able to play.</summary>
    [Fact]
    public void A_neighbour_who_uses_up_all_that_their_address_may_cost_throws_nobody_out()
    {
        Open("");
        var (player, neighbour, there) = (new Guest("a", ""), new Guest("b", ""), new IPEndPoint(Home.Address, 4001));
        var (name, other) = (Enter(player)!, Enter(neighbour, there)!);
        var connection = _connections.Find(name)!;
        var heard = 0;
        var sent = 0;
        for (var tick = 0; tick < 20 * 60; tick++, _now += TimeSpan.FromSeconds(1) / 60)
        {
            for (var i = 0; i < 200; i++)
            {
                Arrive(neighbour.Say(1), there);
                Leave(other, new byte[1000]);
            }

            // The player sends as much as a game does.
            heard += Arrive(player.Say(1), Home) != null ? 1 : 0;
            heard += Arrive(player.Say(1), Home) != null ? 1 : 0;
            sent += Leave(name, new byte[70]).Packet.Length > 0 ? 1 : 0;
        }

        Assert.Equal((20 * 120, 20 * 60), (heard, sent));
        Assert.DoesNotContain(connection, _connections.TakeEnded());
    }

    /// <summary>Each connection costs the relay memory and time until it is forgotten.</summary>
    [Fact]
    public void One_player_opens_few_connections_and_those_that_stay_silent_end_soon()
    {
        var lines = Enumerable.Range(0, 100).Count(i => Enter(_player.Again(), new(Home.Address, i + 1)) != null);
        Assert.InRange(lines, 10, 30);
        Assert.NotNull(Enter(_other));
        Assert.NotNull(Arrive(_other.Say(1), Home));

        _now += TimeSpan.FromSeconds(3);
        _connections.ForgetSilent();
        Assert.Equal(lines, _connections.TakeEnded().Length);
        Assert.Equal(1, _connections.Outside.Count);
        Assert.NotNull(Arrive(_other.Say(1), Home));

        // The end of all his connections doesn't reset the player's limits, so he can open only a few new ones.
        Assert.InRange(Enumerable.Range(100, 100).Count(i => Enter(_player.Again(), new(Home.Address, i + 1)) != null), 1, 4);
    }

    /// <summary>Players choose their own keys. If no server vouches for them, they also choose their ids. Neither may raise their limits.</summary>
    [Theory]
    [InlineData(OfRelays, "one player", "everywhere", 20, 4)]
    [InlineData(OfRelays, "many players", "at home", 300, 300)]
    [InlineData("", "many players", "at home", 200, 40)]
    [InlineData("", "one player", "everywhere", 300, 300)]
    public void Nobody_may_cost_more_for_having_many_keys(string relays, string who, string from, int lines, int packets)
    {
        _packetLayer.Secret = relays;
        byte[] almostThousand = [13, .. Enumerable.Repeat<byte[]>([3, 0, 4, 0, 0], 989).SelectMany(static ping => ping)];
        var guests = Enumerable.Range(0, 300).Select(i => (
            Guest: new Guest(who == "one player" ? "a" : $"{i}", relays),
            Place: new IPEndPoint(from == "at home" ? Home.Address : new IPAddress([10, 1, (byte)(i / 100), (byte)(i % 100)]), 5000 + i))).ToList();
        guests.RemoveAll(guest => Enter(guest.Guest, guest.Place) == null);
        Assert.Equal(lines, guests.Count);

        var heard = 0;
        for (var round = 0; round < 300 / lines; round++)
            heard += guests.Count(guest => Arrive(guest.Guest.Say(almostThousand), guest.Place) != null);
        Assert.Equal(packets, heard);
    }

    /// <summary>The relay remembers ended connections that were in a room, so that a machine that wakes from a long sleep learns that its connection has ended.
    /// But a player could come and go all day, so their number is limited.</summary>
    [Fact]
    public void Of_a_players_old_connections_from_rooms_only_the_last_few_are_remembered()
    {
        var names = new List<IPEndPoint>();
        for (var i = 1; i <= 10; i++)
        {
            var guest = _player.Again();
            var from = new IPEndPoint(Home.Address, i);
            names.Add(Enter(guest, from)!);
            Arrive(guest.Say(1), from);
            var connection = _connections.Find(from)!;
            connection.RateLimits!.Remember(connection);
        }

        _now += TimeSpan.FromMinutes(1);
        _connections.ForgetSilent();
        Assert.Equal(names[^4..], names.Where(name => _connections.Find(name) != null));
        _now += TimeSpan.FromMinutes(20);
        _connections.ForgetSilent();
        Assert.All(names, name => Assert.Null(_connections.Find(name)));
    }

    [Fact]
    public void Nothing_but_a_request_for_a_connection_opens_one()
    {
        Greet(_player);
        Assert.Null(Arrive(_player.Say([1, .. _player.Greeting[1..]]), Home));
        Assert.NotNull(Greet(_player));
    }

    /// <summary>Packets overtake each other, and an attacker who reads them can send them again.</summary>
    [Fact]
    public void Each_packet_counts_once_in_any_order()
    {
        var name = Enter(_player)!;
        var said = Enumerable.Range(0, 300).Select(_ => _player.Say(1)).ToArray();
        var told = Enumerable.Range(0, 300).Select(_ => Leave(name, 1).Packet).ToArray();
        foreach (var (i, counts) in new[] { (2, true), (1, true), (2, false), (200, true), (0, true), (1, false), (299, true), (200, false), (3, true), (3, false) })
            Assert.Equal((counts, counts), (Arrive(said[i], Home) != null, _player.Hear(told[i]).Length > 0));
    }

    [Fact]
    public void False_numbers_keep_nobody_out()
    {
        var other = new PacketSeal("another secret", _player.Hello.Connection, ClientPacketLayer.NoNumber, isRelay: true);
        byte[] lie = [0, 1, 2, 3, 4, 5, 6, 7, 8, .. new byte[PacketSeal.Size]];
        other.Close(lie);
        _player.Hear(lie);
        Assert.NotNull(Enter(_player));
    }

    [Fact]
    public void Who_was_greeting_when_the_relay_began_anew_gets_in()
    {
        Greet(_player);
        Open();
        Assert.Contains(Enumerable.Range(0, 20), _ => Greet(_player) != null);
    }

    /// <summary>A game reads no messages while it loads its map. In that time, a relay could fill the game's memory.</summary>
    [Theory]
    [InlineData(1, 10)]
    [InlineData(5, 4)]    // short messages that travel together
    public void What_a_game_has_no_room_for_is_lost_until_it_looks_again(int messages, int most)
    {
        var name = Enter(_player)!;
        byte[] packet = [13, .. Enumerable.Repeat<byte[]>([1, 0, 1], messages).SelectMany(static message => message)];
        _player.ClientPacketLayer.MostWaiting = 30_000;
        Assert.Equal(most, Enumerable.Range(0, 50).Count(_ => Hears()));
        _player.ClientPacketLayer.Empty();
        Assert.True(Hears());

        bool Hears() => _player.Hear(Leave(name, packet).Packet).Length > 0;
    }

    [MemberNotNull(nameof(_connections), nameof(_packetLayer))]
    private void Open(string relays = OfRelays)
    {
        _connections = new(() => _now);
        _packetLayer = new(_connections, () => _now, (to, number) => _answers.Add((to, number))) { Secret = relays };
    }

    private IPEndPoint? Enter(Guest guest, IPEndPoint? from = null)
    {
        Assert.Null(Greet(guest, from));
        return Greet(guest, from);
    }

    /// <summary>Sends the guest's greeting to the relay. If the relay answers, the guest reads the answer.</summary>
    private IPEndPoint? Greet(Guest guest, IPEndPoint? from = null)
    {
        _answers.Clear();
        var name = Arrive(guest.Say(guest.Greeting), from ?? Home);

        // The sockets' library puts one byte before the number.
        foreach (var (to, number) in _answers) guest.Hear(Leave(to, [0, .. number]).Packet);
        return name;
    }

    /// <summary>Returns the address by which the sockets' library knows the connection. Null: the packet is dropped.</summary>
    private IPEndPoint? Arrive(byte[] packet, IPEndPoint from)
    {
        var (data, length) = (packet.ToArray(), packet.Length);
        _packetLayer.ProcessInboundPacket(ref from, ref data, ref length);
        return length > 0 ? from : null;
    }

    private (IPEndPoint To, byte[] Packet) Leave(IPEndPoint to, params byte[] words)
    {
        var (offset, length) = (0, words.Length);
        byte[] packet = [.. words, .. new byte[PacketSeal.Size]];
        _packetLayer.ProcessOutBoundPacket(ref to, ref packet, ref offset, ref length);
        return (to, packet[..length]);
    }

    private sealed class Guest
    {
        public Guest(string user, string relays = OfRelays) : this(new Hello(user, Guid.NewGuid(), "1", Guid.NewGuid()), relays)
        {
        }

        private Guest(Hello hello, string relays = OfRelays)
        {
            Hello = hello;
            ClientPacketLayer = new(PacketSeal.SecretOf(hello.UserId, hello.Key, relays), hello.Connection);
        }

        /// <summary>The same player on another connection.</summary>
        public Guest Again() => new(Hello with { Connection = Guid.NewGuid() });

        public Hello Hello { get; }
        public ClientPacketLayer ClientPacketLayer { get; }
        public byte[] Greeting => [6, .. Hello.ToBytes()];

        public byte[] Say(params byte[] words)
        {
            var (to, offset, length) = (Home, 0, words.Length);
            byte[] packet = [.. words, .. new byte[PacketSeal.Size]];
            ClientPacketLayer.ProcessOutBoundPacket(ref to, ref packet, ref offset, ref length);
            return packet;
        }

        public byte[] Hear(byte[] packet)
        {
            var (from, data, length) = (Home, packet.ToArray(), packet.Length);
            ClientPacketLayer.ProcessInboundPacket(ref from, ref data, ref length);
            return data[..length];
        }
    }
}
