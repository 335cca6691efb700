using System.Net;
using System.Net.Sockets;
using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

// What comes over the lines, and which of them end. One that fails harms no other.
public sealed partial class Relay : INetEventListener
{
    /// In all rooms.
    private const int MostMembers = 4096;

    /// Of messages from one line whose end hasn't come. What a player brings has half of it. Who asks for a room needs none.
    private const int MostUnfinished = 4 << 10;

    private readonly TokenBucket _toldEnds = new(most: 1000, perSecond: 1);
    private TimeSpan _lastLook;

    /// Of bytes that one line hasn't taken. Whoever comes late to rivals who have said all that they may gets one megabyte at once, and perhaps
    /// the largest frame.
    internal int MostWaiting { get; set; } = 3 << 20;

    internal long MostWaitingInAll { get; set; } = 128 << 20;

    internal TimeSpan TimeUntilDeaf { get; set; } = Acknowledgements.TimeUntilDeaf;

    /// Of lines from one network that are in no room yet.
    internal int MostStrangersFromOneNetwork
    {
        set => _lines.Outside.MostOfOneNetwork = value;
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
        _net.DisconnectPeerForce(peer);
        Log?.Invoke($"The line of \"{(peer.Tag as RelayMember)?.UserId}\" failed and was cut: {error}");
    }

    /// Without a farewell: lines on which nobody answers would stay for ten seconds, in any number.
    private void CutEnded()
    {
        foreach (var line in _lines.TakeEnded())
        {
            if (line.Peer is { } peer) _net.DisconnectPeerForce(peer);
            line.Peer = null;
        }
    }

    /// Whether somebody may open a line was asked at the door.
    void INetEventListener.OnConnectionRequest(ConnectionRequest request)
    {
        var line = _lines.Find(request.RemoteEndPoint);

        // Each is good for one connection. A second one would be counted nowhere.
        if (line != null && (line.Peer != null || !_lines.Outside.Contains(line)))
        {
            request.RejectForce();
            return;
        }

        if (line == null || _net.ConnectedPeersCount - _lines.Outside.Count >= MostMembers)
        {
            // A crowd would fill the memory.
            request.RejectForce();
            if (line != null) _lines.Forget(line);
            return;
        }

        line.Peer = request.Accept();
        line.Peer.Tag = new RelayMember(line.Peer, line, TellEnd);
    }

    void INetEventListener.OnPeerConnected(NetPeer peer) => peer.ResendSoon();

    void INetEventListener.OnPeerDisconnected(NetPeer peer, DisconnectInfo info) => Guard(peer, () => Lose(peer, info.Reason));

    private void Lose(NetPeer peer, DisconnectReason reason)
    {
        _early.RemoveAll(early => early.Peer == peer);
        if (peer.Tag is not RelayMember member) return;
        _lines.Outside.Remove(member.Line);
        _newcomers.RemoveAll(newcomer => newcomer.Member == member);
        var (room, session) = (member.Room, member.Session);
        member.Forget();
        if (room == null || session == null) return;

        // Who closes his connection wants to go. A line that falls silent says nothing about its player.
        if (reason == DisconnectReason.RemoteConnectionClose) room.Session.Leave(session);
        else room.Session.Lose(session);
        CloseIfEmpty(room);
    }

    void INetEventListener.OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channel, DeliveryMethod method)
    {
        // `Guard` would make an object for each message.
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
        // What was on its way when the line was ended.
        if (peer.ConnectionState != ConnectionState.Connected) return;
        if (!member.Fragments.TryJoin(ref bytes, channel, member.Room == null ? 0 : MostUnfinished)) Drop(member, "It never ends a message.");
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

    /// Those whom nothing reaches, and who may come back. Those for whom too much waits, and when it is too much for all together, those for whom
    /// most does. Without a farewell, which they wouldn't take either.
    private void DropDeaf(TimeSpan now)
    {
        if (now - _lastLook < TimeSpan.FromSeconds(0.1)) return;
        _lastLook = now;
        var peers = new List<NetPeer>();
        _net.GetConnectedPeers(peers);
        var members = peers.Where(static peer => peer.Tag != null).Select(static peer => (Peer: peer, Member: (RelayMember)peer.Tag))
            .OrderByDescending(static line => line.Member.Waiting).ToArray();
        var all = members.Sum(static line => (long)line.Member.Waiting);
        foreach (var (peer, member) in members)
        {
            var isDeaf = member.Line.Acknowledgements.Missing(now, isHeard: peer.TimeSinceLastPacket < 1000) > TimeUntilDeaf;
            if (!isDeaf && member.Waiting <= MostWaiting && all <= MostWaitingInAll) continue;
            all -= member.Waiting;
            if (!isDeaf) member.Room?.Session.Leave(member.Session!);
            _net.DisconnectPeerForce(peer);
            TellEnd(member, isDeaf ? "Nothing certain arrives there." : "It doesn't take what it is sent.");
        }
    }

    /// Whoever comes again and again fills no disk with it.
    private void TellEnd(RelayMember member, string why)
    {
        if (_toldEnds.TryTake(1, Now)) Log?.Invoke($"The line of \"{member.UserId}\" was ended: {why}");
    }

    void INetEventListener.OnNetworkReceiveUnconnected(IPEndPoint from, NetPacketReader reader, UnconnectedMessageType type) { }
    void INetEventListener.OnNetworkError(IPEndPoint endPoint, SocketError error) { }
    void INetEventListener.OnNetworkLatencyUpdate(NetPeer peer, int latency) { }
    void INetEventListener.OnMessageDelivered(NetPeer peer, object arrived) => Guard(peer, (Action)arrived);
    void INetEventListener.OnNtpResponse(LiteNetLib.Utils.NtpPacket packet) { }
    void INetEventListener.OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }
}
