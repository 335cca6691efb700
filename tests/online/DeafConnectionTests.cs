using System.Net;
using LiteNetLib;
using LiteNetLib.Layers;
using LiteNetLib.Utils;

namespace Draskel.Online.Tests;

/// <summary>Clients that never acknowledge a reliable message. A changed client can do that, although it answers all the time.</summary>
public sealed class DeafConnectionTests : IDisposable
{
    private static readonly TimeSpan Step = TimeSpan.FromMilliseconds(10);

    private static readonly MessageWriter Words = new MessageWriter().Begin(MessageKind.Command).Bytes(new byte[60]);

    private readonly HandClock _time = new();
    private readonly Relay _relay;
    private readonly RawConnection[] _connections;

    /// <summary>Brings all clients into one raid.</summary>
    public DeafConnectionTests()
    {
        _relay = Relay.StartByHand(PlayedRoom.Rules, _time);
        _connections = [.. Enumerable.Range(0, RoomOptions.Places).Select(user => new RawConnection($"{user}", _relay.Port))];
        Pass(1);
        Tell(new MessageWriter().Begin((MessageKind)RoomMessage.JoinOrCreate).Text("match").Byte(RoomOptions.Places).Byte(0).Long(0));
        Pass(1);
        Tell(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Bytes(PlayedRoom.Mode));
        Tell(new MessageWriter().Begin(MessageKind.PlayerData).Bytes(PlayedRoom.Mode));
        Pass(1);
        Assert.All(_connections, connection => Assert.True(connection.HasStarted));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // a player who only listens may stay, however much his rivals send
    public void Whoever_takes_nothing_fills_nobodys_memory(bool isDeaf)
    {
        _relay.MostWaiting = 1 << 20;
        _relay.TimeUntilDeaf = TimeSpan.MaxValue;
        _connections[0].IsDeaf = isDeaf;

        // Sends almost as many messages as a client may send without being dropped.
        Tell(Words, 280);
        Talk(50);
        Pass(4);    // the relay ends a deaf connection without a farewell
        Assert.All(_connections[1..], connection => Assert.True(connection.IsOpen));
        Assert.Equal(!isDeaf, _connections[0].IsOpen);

        // Many of these messages had to wait in the relay. They have still arrived in the right order.
        Assert.Equal(Enumerable.Range(1, 280 + (50 * 14)), _connections[1].HeardOfLast);
    }

    /// <summary>An attacker could fill the relay's memory with many accounts, each of which stays just below its own limit. An honest player who waits for a
    /// frame has less than half a megabyte to acknowledge.</summary>
    [Fact]
    public void When_too_much_waits_for_all_those_go_first_for_whom_most_does()
    {
        _relay.MostWaitingInAll = 700_000;
        _relay.TimeUntilDeaf = TimeSpan.MaxValue;
        _connections[0].IsDeaf = true;
        Talk(10);
        _connections[1].IsDeaf = true;
        Talk(5);
        Pass(4);
        Assert.All(_connections, connection => Assert.True(connection.IsOpen));

        Talk(10);
        Pass(4);
        Assert.False(_connections[0].IsOpen);
        Assert.All(_connections[1..], connection => Assert.True(connection.IsOpen));
    }

    /// <summary>A client receives packets, but no longer acknowledges reliable messages. An honest client may seem to do that when its system clock was set
    /// back: the sockets' library then doesn't repeat lost messages for a while.</summary>
    [Fact]
    public void A_connection_on_which_nothing_certain_arrives_ends_though_the_other_end_speaks()
    {
        _connections[0].IsDeaf = true;
        Talk(16);
        Assert.True(_connections[0].IsOpen);
        Talk(8);
        Assert.False(_connections[0].IsOpen);
        Assert.All(_connections[1..], connection => Assert.True(connection.IsOpen));
    }

    /// <summary>The relay wouldn't count a connection's second request. With many of them, a few accounts could take all its places.</summary>
    [Fact]
    public void A_connection_is_good_for_one_request()
    {
        _connections[0].GreetAgain();
        Pass(3);
        Assert.False(_connections[0].IsOpen);
        Assert.All(_connections[1..], connection => Assert.True(connection.IsOpen));
    }

    public void Dispose()
    {
        foreach (var connection in _connections) connection.Dispose();
        _relay.Dispose();
    }

    private void Talk(int seconds)
    {
        for (var second = 0; second < seconds; second++)
        {
            Tell(Words, 14);
            Pass(1);
        }
    }

    private void Tell(MessageWriter message, int times = 1)
    {
        for (var i = 0; i < times; i++)
        {
            foreach (var connection in _connections) connection.Send(message.Written);
        }
    }

    private void Pass(int seconds)
    {
        for (var passed = TimeSpan.Zero; passed.TotalSeconds < seconds; passed += Step)
        {
            _time.Now += Step;
            _relay.Service();
            foreach (var connection in _connections) connection.Service();
        }
    }

    private sealed class RawConnection : PacketLayerBase, IDisposable
    {
        private readonly ClientPacketLayer _packetLayer;
        private readonly NetManager _net;
        private readonly int _port;
        private readonly byte[] _greeting;
        private NetPeer _relay;

        public RawConnection(string user, int port) : base(PacketSeal.Size)
        {
            var hello = new Hello(user, Guid.NewGuid(), "1", Guid.NewGuid());
            _port = port;
            _greeting = hello.ToBytes();
            _packetLayer = new(PacketSeal.SecretOf(user, hello.Key, relays: ""), hello.Connection);
            var events = new EventBasedNetListener();
            _net = new NetManager(events, this)
            {
                ChannelsCount = PeerChannels.Channels, AutoRecycle = true, ReconnectDelay = 100, MaxConnectAttempts = 50, DisconnectTimeout = 3000,
            };
            events.NetworkReceiveEvent += (_, reader, _, method) => Hear(new MessageReader(reader.GetRemainingBytesSpan()), method);
            _net.StartInManualMode(0);
            _relay = Greet();
        }

        public bool IsDeaf { get; set; }
        public bool HasStarted { get; private set; }

        /// <summary>The numbers of the last player's commands that have arrived.</summary>
        public List<int> HeardOfLast { get; } = [];

        public bool IsOpen => _relay.ConnectionState == ConnectionState.Connected;

        public void GreetAgain()
        {
            _net.DisconnectPeerForce(_relay);
            _relay = Greet();
        }

        public void Send(ReadOnlySpan<byte> message) => _relay.Send(message, MessageChannel.Reliable);

        public void Service()
        {
            _net.PollEvents();
            _net.ManualUpdate((float)Step.TotalMilliseconds);
        }

        private NetPeer Greet() => _net.Connect("127.0.0.1", _port, NetDataWriter.FromBytes(_greeting));

        private void Hear(MessageReader message, DeliveryMethod method)
        {
            HasStarted |= message.Kind == MessageKind.Start;
            if (message.Kind != MessageKind.SlotCommand || method == DeliveryMethod.Unreliable) return;
            if (message.Byte() == RoomOptions.Places - 1) HeardOfLast.Add(message.Tick());
        }

        /// <summary>The lowest bits say what a packet holds: a reliable message, several of those, or several packets at once.</summary>
        public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
        {
            _packetLayer.ProcessInboundPacket(ref from, ref data, ref length);
            if (IsDeaf && (data[0] & 31) is 1 or 2 or 13) length = 0;
        }

        public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length) =>
            _packetLayer.ProcessOutBoundPacket(ref to, ref data, ref offset, ref length);

        public void Dispose() => _net.Stop();
    }
}
