using System.Buffers.Binary;
using System.Text;

namespace Draskel.Online.Tests;

/// <summary>An attacker reads what a player sends to the relay, as anybody can in an open network.</summary>
public sealed class TapTests : IDisposable
{
    private const string OfRelays = "the relays' secret";

    private readonly HandClock _time = new();
    private readonly Visitor _player, _mate;
    private readonly Tap _tap, _elsewhere;
    private Relay _relay;

    public TapTests()
    {
        _relay = Open();
        (_tap, _elsewhere) = (new(_relay.Port), new(_relay.Port));
        (_player, _mate) = (Visit("player"), Visit("mate"));
    }

    [Fact]
    public void Who_has_read_all_that_a_player_said_does_not_get_in_as_him()
    {
        SetOut(_player, _tap.Port);
        var said = _tap.Read.ToArray();
        Assert.All(said, Repeat);
        Assert.Equal("joined", _player.News[^1]);

        // Waits 12 seconds: for ten seconds after the player's farewell, the sockets' library itself refuses old packets.
        _player.Client.Disconnect();
        Pass(12);
        Assert.All(said, packet =>
        {
            Repeat(packet);
            Assert.Empty(_relay.Rooms);
        });

        var thief = new Visitor("player", _time) { Client = { Key = _player.Client.Key } };
        Connect(thief, _relay.Port);
        Pass(6, thief);
        Assert.Equal("disconnected ConnectFailed", thief.News[^1]);

        // Sends the packet again, from the player's address and from another one.
        void Repeat(byte[] packet)
        {
            _tap.WriteToRelay(packet);
            _elsewhere.WriteToRelay(packet);
            Pass(0);
        }
    }

    [Fact]
    public void What_others_write_into_a_connection_counts_for_nothing()
    {
        SetOut(_player, _tap.Port);
        SetOut(_mate, _relay.Port);
        Say(_player, MessageKind.Join, [SessionArguments.GameRate, .. PlayedRoom.Mode]);
        Say(_mate, MessageKind.Join, [SessionArguments.GameRate, .. PlayedRoom.Mode]);
        Say(_player, MessageKind.PlayerData, 1);
        Pass(1);

        // The attacker forges a farewell. It has to say when the player's connection began, which he copies from her greeting. Then he sends her greeting
        // again, as if for a newer connection.
        var greeting = _tap.Read[1];
        byte[] farewell = [8, .. greeting[5..13], (byte)DisconnectCause.CalledOff, .. greeting[^PacketSeal.Size..]];
        _tap.WriteToRelay(farewell);
        _tap.WriteToPlayer(farewell);
        BinaryPrimitives.WriteInt64LittleEndian(greeting.AsSpan(5), BinaryPrimitives.ReadInt64LittleEndian(greeting.AsSpan(5)) + 1);
        _tap.WriteToRelay(greeting);
        Pass(1);
        Assert.Equal(("joined", "joined"), (_player.News[^1], _mate.News[^1]));

        // The attacker changes the player's command on its way, three times. Each time, the relay drops it, and the sockets' library sends it again as it was.
        var changes = 3;
        _tap.Change = packet =>
        {
            var at = packet.AsSpan().IndexOf("order"u8);
            return at < 0 || changes-- <= 0 ? packet : [.. packet[..at], .. "ORDER"u8, .. packet[(at + 5)..]];
        };
        Say(_player, MessageKind.Command, [.. "order"u8]);
        var heard = "";
        Until(() =>
        {
            while (_mate.Client.TryReceive(out var message)) heard += Encoding.ASCII.GetString(message);
            return heard.Contains("order", StringComparison.Ordinal);
        });
        Assert.True(changes < 0);
        Assert.DoesNotContain("ORDER", heard, StringComparison.Ordinal);
    }

    /// <summary>The attacker has an account of his own, and greets before the player and again while she plays.</summary>
    [Fact]
    public void Who_greets_as_himself_from_a_players_address_neither_keeps_her_out_nor_ends_her_connection()
    {
        byte[]? greeting = null;
        _tap.Change = packet =>
        {
            if (greeting == null && _tap.Number != null) _tap.WriteToRelay(GreetAsThief(greeting = packet));
            return packet;
        };
        SetOut(_player, _tap.Port);
        SetOut(_mate, _relay.Port);
        _tap.WriteToRelay(GreetAsThief(greeting!));
        Pass(12);
        Assert.Equal(("joined", "joined"), (_player.News[^1], _mate.News[^1]));
    }

    [Fact]
    public void A_lost_answer_keeps_nobody_out()
    {
        _tap.Losses = 10;
        Connect(_player, _tap.Port);
        Until(() => _player.Client.IsConnected);
        Assert.True(_tap.Losses < 0);
    }

    /// <summary>In the first two cases, the player's connection is dead, but a relay still answers new greetings. The game has to reconnect at once. Otherwise,
    /// the player's character would stand still for ten seconds. In the third case, the relay was only busy for some seconds, and the connection is
    /// kept.</summary>
    [Theory]
    [InlineData("new address", "joined")]
    [InlineData("new relay", "refused This raid is over.")]
    [InlineData("slow relay", "joined")]
    public void A_dead_connection_is_given_up_as_soon_as_the_relay_is_known_to_be_there(string what, string then)
    {
        SetOut(_player, _tap.Port);
        SetOut(_mate, _relay.Port);
        using var old = _relay;
        if (what == "new address") _tap.TakeNewAddress();
        else if (what == "new relay") _tap.RelayPort = (_relay = Open()).Port;
        else
        {
            for (var i = 0; i < 600; i++)
            {
                _time.Now += TimeSpan.FromMilliseconds(10);
                _tap.Service();
                _player.Client.Service();
            }

            _mate.Client.Service();
        }

        Pass(4);
        if (what != "slow relay")
        {
            Assert.Equal("disconnected Timeout", _player.News[^1]);
            Assert.True(_player.Client.ReconnectAndRejoin());
            Pass(1);
        }

        Assert.Equal(then, _player.News[^1]);
    }

    /// <summary>While the player waits in a room, the relay sends her only two packets a second. If a bad connection loses some of them, it must not count as
    /// dead.</summary>
    [Fact]
    public void A_bad_connection_on_which_nobody_plays_yet_is_no_dead_one()
    {
        SetOut(_player, _tap.Port);
        _tap.Losses = 8;
        Pass(6);
        Assert.True(_tap.Losses < 0);
        Assert.Equal("joined", _player.News[^1]);
    }

    /// <summary>If the player never learnt what has become of her place, she would lose what she wore.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Who_comes_back_gets_his_place_or_hears_that_the_relay_has_lost_it(bool isNewRelay)
    {
        SetOut(_player, _relay.Port);
        _player.Client.Drop();
        if (isNewRelay)
        {
            _relay.Dispose();
            _relay = Open();
        }

        var place = _player.Client.ReconnectInformation! with { Port = _relay.Port };
        var back = new Visitor("", _time);
        Assert.DoesNotContain(place.Secret, $"{place}");
        Assert.True(back.Client.ReconnectAndRejoin(place));
        Pass(1, back);
        Assert.Equal(isNewRelay ? "refused This raid is over." : "joined", back.News[^1]);
        back.Client.Disconnect();
    }

    public void Dispose()
    {
        foreach (var visitor in (Visitor[])[_player, _mate]) visitor.Client.Disconnect();
        _relay.Dispose();
        _tap.Dispose();
        _elsewhere.Dispose();
    }

    private Relay Open()
    {
        var relay = Relay.StartByHand(PlayedRoom.Rules, _time, static (user, _, _) => Task.FromResult<Pass?>(new(user)));
        relay.Secret = OfRelays;
        return relay;
    }

    /// <summary>Makes a player who has the secret that the server has given her.</summary>
    private Visitor Visit(string user)
    {
        var visitor = new Visitor(user, _time);
        visitor.Client.Secret = PacketSeal.SecretOf(user, visitor.Client.Key, OfRelays);
        return visitor;
    }

    private void SetOut(Visitor visitor, int port)
    {
        Connect(visitor, port);
        Pass(1);
        Assert.True(visitor.Client.JoinOrCreate(new("match", 9)));
        Pass(1);
    }

    /// <summary>Changes the player's greeting into an attacker's. For the sockets' library it looks like a newer connection from the same address.</summary>
    private byte[] GreetAsThief(byte[] hers)
    {
        var hello = new Hello("thief", Guid.NewGuid(), "", Guid.NewGuid());
        var library = hers.Length - PacketSeal.Size - BinaryPrimitives.ReadUInt16LittleEndian(hers.AsSpan(hers.Length - PacketSeal.Size - 2));
        byte[] his = [.. hers[..library], .. hello.ToBytes(), .. new byte[PacketSeal.Size]];
        BinaryPrimitives.WriteInt64LittleEndian(his.AsSpan(5), BinaryPrimitives.ReadInt64LittleEndian(his.AsSpan(5)) + 1);
        new PacketSeal(PacketSeal.SecretOf(hello.UserId, hello.Key, OfRelays), hello.Connection, _tap.Number!.Value, isRelay: false).Close(his);
        return his;
    }

    private static void Connect(Visitor visitor, int port) => Assert.True(visitor.Client.Connect(new RelaySettings { Port = port }, ""));

    private static void Say(Visitor visitor, MessageKind kind, params byte[] words) =>
        visitor.Client.Send(new MessageWriter().Begin(kind).Bytes(words).Written, MessageChannel.Reliable);

    private void Pass(int seconds, Visitor? other = null)
    {
        for (var end = _time.Now + TimeSpan.FromSeconds(seconds); _time.Now <= end;) Step(10, other);
    }

    /// <summary>Waits in real time, by which the sockets' library repeats what got lost.</summary>
    private void Until(Func<bool> happened)
    {
        for (var i = 0; !happened(); i++)
        {
            Assert.True(i < 9000, "It never happened.");
            Step(1);
            Thread.Sleep(1);
        }
    }

    private void Step(int milliseconds, Visitor? other = null)
    {
        _time.Now += TimeSpan.FromMilliseconds(milliseconds);
        _tap.Service();
        _relay.Service();
        _tap.Service();
        foreach (var visitor in (Visitor?[])[_player, _mate, other]) visitor?.Client.Service();
    }
}
