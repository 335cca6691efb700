using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// Carries the inputs of many rooms, on a thread of its own. It can run in a program of its own or inside the game.
public sealed class Relay : INetEventListener, IDisposable
{
    private const int MostMembers = 4096;

    /// Who has joined no room by then isn't a player.
    private static readonly TimeSpan TimeToJoin = TimeSpan.FromSeconds(30);

    /// Commands and the like wait no longer than this for the next tick of any room.
    private static readonly TimeSpan LongestWait = TimeSpan.FromMilliseconds(5);

    private readonly NetManager _net;
    private readonly Thread _thread;
    private readonly Region[] _regions;
    private readonly Dictionary<(string, string), Room> _rooms = [];
    private readonly Dictionary<NetPeer, TimeSpan> _outside = [];
    private readonly Stopwatch _clock = Stopwatch.StartNew();
    private readonly MessageWriter _out = new();
    private volatile bool _isStopping;

    private Relay(Region[] regions)
    {
        SilentLog.Use();
        _regions = regions;
        _net = new NetManager(this)
        {
            ChannelsCount = Lanes.Channels,
            MaxFragmentsCount = Lanes.MostFragments,
            DisconnectTimeout = 10_000,
            AutoRecycle = true,
            UseNativeSockets = true,
            UnconnectedMessagesEnabled = true,
            MaxPacketPerManualReceive = 2000,
        };
        _thread = new Thread(Run) { Name = "Relay", IsBackground = true };
    }

    public int Port => _net.LocalPort;

    /// Takes what the relay has to say to whoever runs it.
    public Action<string>? Log { get; set; }

    /// Starts a relay for the first of the regions. Port 0 takes any that is free. Without `isPublic` only this machine can reach it.
    public static Relay Start(int port, bool isPublic, params Region[] regions)
    {
        var relay = new Relay(regions.Length > 0 ? regions : [new Region("local", "", 0)]);
        var address = isPublic ? IPAddress.Any : IPAddress.Loopback;
        if (!relay._net.StartInManualMode(address, isPublic ? IPAddress.IPv6Any : IPAddress.IPv6Loopback, port))
            throw new IOException($"Port {port} is taken. Choose another one with --port.");
        relay._thread.Start();
        return relay;
    }

    public void Dispose()
    {
        _isStopping = true;
        _thread.Join();
    }

    private void Run()
    {
        var last = _clock.Elapsed;
        while (!_isStopping)
        {
            _net.PollEvents();
            var now = _clock.Elapsed;
            var hasNews = now - last > LongestWait;
            foreach (var room in _rooms.Values) hasNews |= Advance(room, now);
            if (!hasNews)
            {
                Thread.Sleep(1);
                continue;
            }

            // Sends what waits, and looks at every connection: too much work for each round.
            _net.ManualUpdate((float)(now - last).TotalMilliseconds);
            last = now;
            DropStrangers(now);
        }

        _net.DisconnectAll([(byte)DisconnectCause.ServerClosed]);
        _net.Stop(sendDisconnectMessages: true);
    }

    private void DropStrangers(TimeSpan now)
    {
        foreach (var (peer, since) in _outside)
        {
            if (now - since > TimeToJoin) peer.Disconnect([(byte)DisconnectCause.Kicked]);
        }
    }

    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        if (_net.ConnectedPeersCount >= MostMembers || Hello.Read(request.Data.GetRemainingBytesSpan()) is not { } hello)
        {
            request.RejectForce();
            return;
        }

        var peer = request.Accept();
        peer.Tag = new RelayMember(peer, hello.UserId, hello.Key, hello.Version);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer)
    {
        peer.ResendSoon();
        _outside[peer] = _clock.Elapsed;
        _out.Begin((MessageKind)RoomMessage.Welcome);
        foreach (var region in _regions) _out.Text(region.Code).Text(region.Address).Short(region.Port);
        peer.Send(_out.Written, Lane.Certain);
    }

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info)
    {
        _outside.Remove(peer);
        if (peer.Tag is not RelayMember { Room: { } room, Session: { } session }) return;
        room.Session.Leave(session);
        CloseIfEmpty(room);
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        var member = (RelayMember)peer.Tag;
        var bytes = reader.GetRemainingBytesSpan();
        if (member.Room is { } room) Receive(room, member, bytes);
        else if (bytes.Length > 0 && bytes[0] == (byte)RoomMessage.JoinOrCreate) Join(peer, member, new MessageReader(bytes));
    }

    private bool Advance(Room room, TimeSpan now)
    {
        try
        {
            return room.Session.Advance(now);
        }
        catch (Exception error)
        {
            Abandon(room, error);
            return true;
        }
    }

    private void Receive(Room room, RelayMember member, ReadOnlySpan<byte> message)
    {
        try
        {
            room.Session.Receive(member.Session!, message, _clock.Elapsed);
            CloseIfEmpty(room);
        }
        catch (Exception error)
        {
            Abandon(room, error);
        }
    }

    /// A fault in one room must not end the others.
    private void Abandon(Room room, Exception error)
    {
        Log?.Invoke($"Room \"{room.Address.Name}\" failed and was closed: {error}");
        foreach (var member in room.Session.Members.ToArray())
        {
            room.Session.Leave(member);
            member.Line.Kick();
        }

        CloseIfEmpty(room);
    }

    private void CloseIfEmpty(Room room)
    {
        // Its name may belong to a newer one already.
        if (room.Session.Members.Count == 0 && _rooms.GetValueOrDefault(room.Address) == room) _rooms.Remove(room.Address);
    }

    private void Join(NetPeer peer, RelayMember member, MessageReader message)
    {
        if (RoomOptions.Read(ref message) is not { } wanted) return;

        var isNew = !_rooms.TryGetValue((member.Version, wanted.Name), out var room);
        room ??= new Room(member.Version, wanted);
        if (room.Enter(member) is { } refusal)
        {
            peer.Send(_out.Begin((MessageKind)RoomMessage.JoinRefused).Text(refusal).Written, Lane.Certain);
            return;
        }

        _rooms[room.Address] = room;
        _outside.Remove(peer);
        _out.Begin((MessageKind)RoomMessage.Joined).Byte(isNew ? 1 : 0).Short(member.Number);
        room.Options.Write(_out);
        peer.Send(_out.Written, Lane.Certain);
    }

    /// Somebody measures how far away this region is. The answer is no longer than the question.
    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) =>
        _net.SendUnconnectedMessage([0], from);

    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object userData) { }
    void INetEventListener.OnNtpResponse(LiteNetLib.Utils.NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }
}
