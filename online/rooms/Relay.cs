using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// Carries the inputs of many rooms. It can run in a program of its own or inside the game.
public sealed partial class Relay : INetEventListener, IDisposable
{
    /// In all rooms.
    private const int MostMembers = 4096;

    /// Of messages from one line whose end hasn't come. A slice of the largest frame has a fifth of it. Who asks for a room needs none.
    private const int MostUnfinished = 32 << 10;

    /// Commands and the like wait no longer than this for the next tick of any room.
    private static readonly TimeSpan LongestWait = TimeSpan.FromMilliseconds(5);

    /// Rooms end with their relay, and the next one at the same address knows nothing of them.
    private readonly string _id = Guid.NewGuid().ToString("N");

    private readonly NetManager _net;
    private readonly Doorstep _door;
    private readonly Thread? _thread;
    private readonly TimeProvider _time;
    private readonly long _start;
    private readonly Region[] _regions;
    private readonly Doorkeeper _mayEnter;

    /// In the order in which they were made. Some have the same name: squads meet under that of their leader, who may have left his last raid to others.
    private readonly List<Room> _rooms = [];
    private readonly RaidSeeds _seeds = new();
    private readonly MessageWriter _out = new();
    private volatile string[] _openRooms = [];
    private volatile bool _isStopping;
    private TimeSpan _lastUpdate, _lastLook;

    private Relay(Doorkeeper mayEnter, Region[] regions, TimeProvider? time = null)
    {
        SilentLog.Use();
        _mayEnter = mayEnter;
        _regions = regions.Length > 0 ? regions : [new Region("local", "", 0)];
        _time = time ?? TimeProvider.System;
        _start = _time.GetTimestamp();
        _door = new Doorstep(() => Now, (to, number) => _net!.SendUnconnectedMessage(number, to)) { HasPlace = (user, secret) => _rooms.Exists(room => room.Knows(user, secret)) };
        _net = new NetManager(this, _door)
        {
            ChannelsCount = Lanes.Channels,
            MaxFragmentsCount = Lanes.MostFragments,
            DisconnectTimeout = Lanes.LongestSilence,
            AutoRecycle = true,
            UseNativeSockets = true,
            MaxPacketPerManualReceive = 2000,
        };
        if (time == null) _thread = new Thread(Run) { Name = "Relay", IsBackground = true };
    }

    public int Port => _net.LocalPort;

    /// The names of those that somebody is in, or may come back to. For any thread.
    public string[] Rooms => _openRooms;

    private TimeSpan Now => _time.GetElapsedTime(_start);

    /// Of bytes that one line hasn't taken. Whoever comes late to rivals who have said all that they may gets one megabyte at once, and perhaps
    /// the largest frame.
    internal int MostWaiting { get; set; } = 3 << 20;

    internal long MostWaitingInAll { get; set; } = 128 << 20;

    /// Of lines from one network that are in no room yet.
    internal int MostStrangersFromOneNetwork
    {
        set => _door.Outside.MostOfOneNetwork = value;
    }

    /// What the server has told all its relays: it gives each player his own part of it, with which he proves who he is. Nobody gets in before that.
    /// Empty where no server answers for the players.
    public string? Secret
    {
        get => _door.Secret;
        set => _door.Secret = value;
    }

    /// Takes what the relay has to say to whoever runs it.
    public Action<string>? Log { get; set; }

    /// Starts a relay for the first of the regions. Port 0 takes any that is free. Without `isPublic` only this machine can reach it.
    public static Relay Start(int port, bool isPublic, params Region[] regions) =>
        new Relay(AdmitAnybody, regions) { Secret = "" }.Open(port, isPublic);

    /// The same for a server, which says who may enter a room, and also has to tell the `Secret`.
    public static Relay Start(int port, bool isPublic, Doorkeeper mayEnter, params Region[] regions) =>
        new Relay(mayEnter, regions).Open(port, isPublic);

    /// Without a thread of its own, for this machine: it lives only while it is serviced, and goes by another clock than the true one.
    public static Relay StartByHand(TimeProvider time, Doorkeeper? mayEnter = null) =>
        new Relay(mayEnter ?? AdmitAnybody, [], time) { Secret = "" }.Open(port: 0, isPublic: false);

    private static Task<Pass?> AdmitAnybody(string userId, Guid game, string room) => Task.FromResult<Pass?>(Pass.Unchecked);

    private Relay Open(int port, bool isPublic)
    {
        var address = isPublic ? IPAddress.Any : IPAddress.Loopback;
        if (!_net.StartInManualMode(address, isPublic ? IPAddress.IPv6Any : IPAddress.IPv6Loopback, port))
            throw new IOException($"Port {port} is taken.");
        _thread?.Start();
        return this;
    }

    public void Dispose()
    {
        if (_isStopping) return;
        _isStopping = true;
        if (_thread == null) End();
        else _thread.Join();
    }

    private void Run()
    {
        while (!_isStopping)
        {
            try
            {
                if (!Service()) Thread.Sleep(1);
            }
            catch (Exception error)
            {
                // All raids would end with it.
                Log?.Invoke($"The relay goes on after a fault: {error}");
                Thread.Sleep(LongestWait);
            }
        }

        End();
    }

    private void End()
    {
        _net.DisconnectAll([(byte)DisconnectCause.ServerClosed]);
        _net.Stop(sendDisconnectMessages: true);
    }

    /// Hears what has come, and does what is due. False when that was nothing.
    public bool Service()
    {
        _net.PollEvents();
        CutEnded();
        LetIn();
        var now = Now;
        var hasNews = now - _lastUpdate > LongestWait;

        // Backwards, because one may close.
        for (var i = _rooms.Count - 1; i >= 0; i--) hasNews |= Advance(_rooms[i], now);
        if (!hasNews) return false;

        // Sends what waits, and looks at every connection: too much work for each round.
        _net.ManualUpdate((float)(now - _lastUpdate).TotalMilliseconds);
        _lastUpdate = now;
        DropStrangers(now);
        SendHome(now);
        DropIdlers(now);
        DropDeaf(now);
        CloseForgotten(now);
        _door.ForgetSilent();
        CutEnded();
        return true;
    }

    /// A fault in one line must not end the others, nor keep their words from being heard.
    private void Guard(NetPeer peer, Action work)
    {
        try
        {
            work();
        }
        catch (Exception error)
        {
            Cut(peer, error);
        }
    }

    private void Cut(NetPeer peer, Exception error)
    {
        Log?.Invoke($"The line of \"{(peer.Tag as RelayMember)?.UserId}\" failed and was cut: {error}");
        _net.DisconnectPeerForce(peer);
    }

    /// Without a farewell: lines on which nobody answers would stay for ten seconds, in any number.
    private void CutEnded()
    {
        foreach (var line in _door.TakeEnded())
        {
            if (line.Peer is { } peer) _net.DisconnectPeerForce(peer);
            line.Peer = null;
        }
    }

    /// Whether somebody may open a line was asked at the door.
    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        var line = _door.Find(request.RemoteEndPoint);
        if (line == null || _net.ConnectedPeersCount - _door.Outside.Count >= MostMembers)
        {
            // A crowd would fill the memory.
            request.RejectForce();
            if (line != null) _door.Forget(line);
            return;
        }

        line.Peer = request.Accept();
        line.Peer.Tag = new RelayMember(line.Peer, line);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) => peer.ResendSoon();

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info) => Guard(peer, () => Lose(peer, info.Reason));

    private void Lose(NetPeer peer, DisconnectReason reason)
    {
        _early.RemoveAll(early => early.Peer == peer);
        if (peer.Tag is not RelayMember member) return;
        _door.Outside.Remove(member.Line);
        _newcomers.RemoveAll(newcomer => newcomer.Member == member);
        var (room, session) = (member.Room, member.Session);
        member.Forget();
        if (room == null || session == null) return;

        // Who closes his connection wants to go. A line that falls silent says nothing about its player.
        if (reason == DisconnectReason.RemoteConnectionClose) room.Session.Leave(session);
        else
        {
            room.Session.Lose(session);
            if (member.Ended is { } why) _absences.End(room.Raid, member.Secret, why, Now);
            else if (room.HasOthersThan(member.UserId)) _absences.Miss(room.Raid, member.Secret, Now);
            else if (session.HasPlayed) _absences.Forget(room.Raid, member.Secret);
        }

        CloseIfEmpty(room);
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        try
        {
            Receive(peer, (RelayMember)peer.Tag, reader.GetRemainingBytesSpan(), channel);
        }
        catch (Exception error)
        {
            Cut(peer, error);
        }
    }

    private void Receive(NetPeer peer, RelayMember member, ReadOnlySpan<byte> bytes, byte channel)
    {
        if (!member.Pieces.TryJoin(ref bytes, channel, member.Room == null ? 0 : MostUnfinished)) Drop(member);
        else if (bytes.IsEmpty) return;
        else if (member.Room is { } room) Receive(room, member, bytes);
        else Ask(peer, member, new MessageReader(bytes));
    }

    private void Drop(RelayMember member)
    {
        member.Room?.Session.Leave(member.Session!);
        member.Kick();
        if (member.Room is { } room) CloseIfEmpty(room);
    }

    /// Those for whom too much waits, and when it is too much for all together, those for whom most does. Without a farewell, which they
    /// wouldn't take either.
    private void DropDeaf(TimeSpan now)
    {
        if (now - _lastLook < TimeSpan.FromSeconds(0.1)) return;
        _lastLook = now;
        var peers = new List<NetPeer>();
        _net.GetConnectedPeers(peers);
        var members = peers.Where(static peer => peer.Tag != null).Select(static peer => (Peer: peer, Member: (RelayMember)peer.Tag)).OrderByDescending(static line => line.Member.Waiting).ToArray();
        var all = members.Sum(static line => (long)line.Member.Waiting);
        foreach (var (peer, member) in members)
        {
            if (member.Waiting <= MostWaiting && all <= MostWaitingInAll) return;
            all -= member.Waiting;
            member.Room?.Session.Leave(member.Session!);
            _net.DisconnectPeerForce(peer);
        }
    }

    private bool Advance(Room room, TimeSpan now)
    {
        try
        {
            if (room is { IsCounted: false, Session.IsEarly: false }) CountPlayed(room);
            return room.Session.Advance(now);
        }
        catch (Exception error)
        {
            Abandon(room, error);
            return true;
        }
    }

    private void CountPlayed(Room room)
    {
        room.IsCounted = true;
        _seeds.CountPlayed(room.Address);
    }

    private void Receive(Room room, RelayMember member, ReadOnlySpan<byte> message)
    {
        try
        {
            room.Session.Receive(member.Session!, message, Now);
        }
        catch (Exception error)
        {
            // One member's message never ends a raid for the others.
            Log?.Invoke($"Room \"{room.Address.Name}\" goes on without {member.UserId}, whose message failed: {error}");
            room.Session.CallOff(member.Session!);
        }

        CloseIfEmpty(room);
    }

    /// A fault in one room must not end the others.
    private void Abandon(Room room, Exception error)
    {
        Log?.Invoke($"Room \"{room.Address.Name}\" failed and was closed: {error}");
        foreach (var member in room.Session.Members.ToArray())
        {
            room.Session.Leave(member);
            member.Line.CallOff();
        }

        CallOff(room);
        _rooms.Remove(room);
        ListRooms();
    }

    private void CallOff(Room room)
    {
        foreach (var secret in room.Secrets) _absences.End(room.Raid, secret, DisconnectCause.CalledOff, Now);
    }

    private void CloseIfEmpty(Room room)
    {
        if (room.Session.Members.Count > 0) return;
        if (room.Session.IsCalledOff) CallOff(room);
        if (room.Session.IsAwaited) room.EmptySince ??= Now;
        else if (_rooms.Remove(room)) ListRooms();
    }

    private void CloseForgotten(TimeSpan now)
    {
        var forgotten = EmptyRooms.FindForgotten(_rooms, now);
        if (forgotten.Length > 0 && _rooms.RemoveAll(forgotten.Contains) > 0) ListRooms();
    }

    private void ListRooms() => _openRooms = [.. _rooms.Select(room => room.Address.Name).Distinct()];

    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object arrived) => Guard(peer, (Action)arrived);
    void INetEventListener.OnNtpResponse(LiteNetLib.Utils.NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }
}
