using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

// Receives messages from the connections, and ends connections. A fault on one connection doesn't affect the others.
public sealed partial class Relay : INetEventListener
{
    /// <summary>While this many players are in rooms, the relay accepts no further connections.</summary>
    private const int MostMembers = 4096;

    /// <summary>At most how many bytes of unfinished messages one connection may have. A player's
    /// data has half of that. Outside of rooms, no message needs several pieces.</summary>
    private const int MostUnfinished = 4 << 10;

    private readonly TokenBucket _loggedEnds = new(most: 1000, perSecond: 1);
    private TimeSpan _lastLook;

    /// <summary>At most how many bytes one connection may leave unacknowledged. A player who joins late gets up to one megabyte at once, if the other players
    /// have sent all that they may, and perhaps the largest frame as well.</summary>
    internal int MostWaiting { get; set; } = 3 << 20;

    internal long MostWaitingInAll { get; set; } = 128 << 20;

    internal TimeSpan TimeUntilDeaf { get; set; } = AcknowledgementWatchdog.TimeUntilDeaf;

    /// <summary>At most how many connections from one network may be in no room yet.</summary>
    internal int MostStrangersFromOneNetwork
    {
        set => _connections.Outside.MostOfOneNetwork = value;
    }

    /// <summary>Does work for one connection. If it throws, only this connection ends, and the messages of all others are still read.</summary>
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
        _net.DisconnectPeerForce(peer);
        Log?.Invoke($"The connection of \"{(peer.Tag as RelayMember)?.UserId}\" failed and was cut: {error}");
    }

    /// <summary>Ends connections without notifying their clients. Otherwise, the sockets' library would keep each dead connection for ten more
    /// seconds.</summary>
    private void CutEnded()
    {
        foreach (var connection in _connections.TakeEnded())
        {
            if (connection.Peer is { } peer) _net.DisconnectPeerForce(peer);
            connection.Peer = null;
        }
    }

    /// <summary><c>RelayPacketLayer</c> has already checked whether the client may connect.</summary>
    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        var connection = _connections.Find(request.RemoteEndPoint);

        // Each connection may send only one request to the library. The library would make another peer for a second one, and no limit would count it.
        if (connection != null && (connection.Peer != null || !_connections.Outside.Contains(connection)))
        {
            request.RejectForce();
            return;
        }

        if (connection == null || _net.ConnectedPeersCount - _connections.Outside.Count >= MostMembers)
        {
            // Either the relay has already forgotten this connection, or it has as many players as it can hold: more would fill its memory.
            request.RejectForce();
            if (connection != null) _connections.Forget(connection);
            return;
        }

        connection.Peer = request.Accept();
        connection.Peer.Tag = new RelayMember(connection.Peer, connection, LogEnd);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) => peer.ResendSoon();

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info) => Guard(peer, () => Lose(peer, info.Reason));

    private void Lose(NetPeer peer, DisconnectReason reason)
    {
        _early.RemoveAll(early => early.Peer == peer);
        if (peer.Tag is not RelayMember member) return;
        _connections.Outside.Remove(member.Connection);
        _newcomers.RemoveAll(newcomer => newcomer.Member == member);
        var room = member.Room;
        var session = member.Session;
        member.Forget();
        if (room == null || session == null) return;

        // A player who closes his connection wants to go. One whose connection falls silent may come back.
        if (reason == DisconnectReason.RemoteConnectionClose) room.Session.Leave(session);
        else room.Session.Lose(session);
        CloseIfEmpty(room);
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        // The same as `Guard`, written out: `Guard` would allocate an object for each message.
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
        // The message was on its way when the connection was ended.
        if (peer.ConnectionState != ConnectionState.Connected) return;
        var mostUnfinished = member.Room == null ? 0 : MostUnfinished;
        if (!member.Fragments.TryJoin(ref bytes, channel, mostUnfinished)) Drop(member, "It never ends a message.");
        else if (bytes.IsEmpty) return;
        else if (member.Room is { } room) Receive(room, member, bytes);
        else Ask(peer, member, new MessageReader(bytes));
    }

    private void Drop(RelayMember member, string why)
    {
        member.Room?.Session.Leave(member.Session!);
        member.Kick(why);
        if (member.Room is { } room) CloseIfEmpty(room);
    }

    /// <summary>Ends connections that don't acknowledge what they are sent. If no reliable message arrives, the player may come back. If too many bytes wait
    /// for him, he may not. If too many bytes wait for all players together, the connections with the most are ended first. The clients aren't notified, since
    /// they wouldn't take that message either.</summary>
    private void DropDeaf(TimeSpan now)
    {
        if (now - _lastLook < TimeSpan.FromSeconds(0.1)) return;
        _lastLook = now;
        var peers = new List<NetPeer>();
        _net.GetConnectedPeers(peers);
        var members = peers.Where(static peer => peer.Tag != null).Select(static peer => (Peer: peer, Member: (RelayMember)peer.Tag))
            .OrderByDescending(static member => member.Member.Waiting).ToArray();
        var all = members.Sum(static member => (long)member.Member.Waiting);
        foreach (var (peer, member) in members)
        {
            var isDeaf = member.Connection.Acknowledgements.Missing(now, isHeard: peer.TimeSinceLastPacket < 1000) > TimeUntilDeaf;
            if (!isDeaf && member.Waiting <= MostWaiting && all <= MostWaitingInAll) continue;
            all -= member.Waiting;
            if (!isDeaf) member.Room?.Session.Leave(member.Session!);
            _net.DisconnectPeerForce(peer);
            LogEnd(member, isDeaf ? "Nothing certain arrives there." : "It doesn't take what it is sent.");
        }
    }

    /// <summary>Logs why a connection was ended. A client that comes again and again must not fill the disk with that.</summary>
    private void LogEnd(RelayMember member, string why)
    {
        if (_loggedEnds.TryTake(1, Now)) Log?.Invoke($"The connection of \"{member.UserId}\" was ended: {why}");
    }

    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object arrived) => Guard(peer, (Action)arrived);
    void INetEventListener.OnNtpResponse(LiteNetLib.Utils.NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }
}
