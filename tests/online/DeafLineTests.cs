using System.Net;
using Draskel.Lockstep;
using LiteNetLib;
using LiteNetLib.Layers;
using LiteNetLib.Utils;

namespace Draskel.Online.Tests;

/// A changed client can answer all the time, and never say that anything certain has come.
public sealed class DeafLineTests
{
    private static readonly TimeSpan Step = TimeSpan.FromMilliseconds(10);

    private readonly HandClock _time = new();

    [Theory]
    [InlineData(true)]
    [InlineData(false)]    // who only listens may stay, however much his rivals say
    public void Whoever_takes_nothing_fills_nobodys_memory(bool isDeaf)
    {
        using var relay = Relay.StartByHand(_time);
        var lines = Enumerable.Range(0, RoomOptions.Places).Select(user => new RawLine($"{user}", relay.Port)).ToArray();
        Pass(1);
        Tell(new MessageWriter().Begin((MessageKind)RoomMessage.JoinOrCreate).Text("match").Byte(RoomOptions.Places).Byte(0));
        Pass(1);
        Tell(new MessageWriter().Begin(MessageKind.Join).Byte(SessionArguments.GameRate).Bytes([1]));
        Tell(new MessageWriter().Begin(MessageKind.PlayerData).Bytes([1]));
        Pass(1);
        Assert.All(lines, line => Assert.True(line.HasStarted));

        lines[0].IsDeaf = isDeaf;

        // As much as nobody is dropped for.
        var words = new MessageWriter().Begin(MessageKind.Command).Bytes(new byte[60]);
        for (var i = 0; i < 280; i++) Tell(words);
        for (var second = 0; second < 50; second++)
        {
            for (var i = 0; i < 14; i++) Tell(words);
            Pass(1);
        }

        Pass(4);    // nobody tells him: his line falls silent
        Assert.All(lines[1..], line => Assert.True(line.IsOpen));
        Assert.Equal(!isDeaf, lines[0].IsOpen);
        foreach (var line in lines) line.Dispose();

        void Tell(MessageWriter message)
        {
            foreach (var line in lines) line.Send(message.Written);
        }

        void Pass(int seconds)
        {
            for (var passed = TimeSpan.Zero; passed.TotalSeconds < seconds; passed += Step)
            {
                _time.Now += Step;
                relay.Service();
                foreach (var line in lines) line.Service();
            }
        }
    }

    private sealed class RawLine : PacketLayerBase, IDisposable
    {
        private readonly OwnNumber _number = new();
        private readonly NetManager _net;
        private readonly NetPeer _relay;

        public RawLine(string user, int port) : base(OwnNumber.Size)
        {
            var events = new EventBasedNetListener();
            _net = new NetManager(events, this)
            {
                ChannelsCount = Lanes.Channels, AutoRecycle = true, UnconnectedMessagesEnabled = true, ReconnectDelay = 100, MaxConnectAttempts = 50, DisconnectTimeout = 3000,
            };
            events.NetworkReceiveUnconnectedEvent += (_, reader, _) => _number.Value = reader.GetULong();
            events.NetworkReceiveEvent += (_, reader, _, _) => HasStarted |= reader.PeekByte() == (byte)MessageKind.Start;
            _net.StartInManualMode(0);
            _relay = _net.Connect("127.0.0.1", port, NetDataWriter.FromBytes(new Hello(user, Guid.NewGuid(), "1", "").ToBytes(), copy: false));
        }

        public bool IsDeaf { get; set; }
        public bool HasStarted { get; private set; }
        public bool IsOpen => _relay.ConnectionState == ConnectionState.Connected;

        public void Send(ReadOnlySpan<byte> message) => _relay.Send(message, Lane.Certain);

        public void Service()
        {
            _net.PollEvents();
            _net.ManualUpdate((float)Step.TotalMilliseconds);
        }

        /// The lowest bits say what a packet holds: something certain, some of that, or several things at once.
        public override void ProcessInboundPacket(ref IPEndPoint from, ref byte[] data, ref int length)
        {
            if (IsDeaf && (data[0] & 31) is 1 or 2 or 13) length = 0;
        }

        public override void ProcessOutBoundPacket(ref IPEndPoint to, ref byte[] data, ref int offset, ref int length) =>
            _number.ProcessOutBoundPacket(ref to, ref data, ref offset, ref length);

        public void Dispose() => _net.Stop();
    }
}
