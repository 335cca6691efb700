using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// A connected client on the relay. `tellEnd`: takes the reason when the relay has ended its connection.
internal sealed class RelayMember(NetPeer peer, RelayConnection connection, Action<RelayMember, string> tellEnd) : IMemberConnection
{
    private readonly NetPeer _peer = peer;
    private readonly Outbox _certain = new(peer, MessageChannel.Reliable, connection.Acknowledgements);
    private readonly Outbox _bulk = new(peer, MessageChannel.Bulk, connection.Acknowledgements);

    // Games ask for one room on each connection.
    private readonly TokenBucket _questions = new(most: 20, perSecond: 1);

    public string UserId => connection.Hello.UserId;
    public Guid Key => connection.Hello.Key;
    public string Version => connection.Hello.Version;

    /// Tells the player from others who use the same id, and lets him back into his place.
    public string Secret => connection.Secret;

    /// False: the client asks all the time. The server has work with each question.
    public bool MayAsk(TimeSpan now) => _questions.TryTake(1, now);

    /// How many bytes it hasn't acknowledged yet.
    public int Waiting => _certain.Bytes + _bulk.Bytes;

    public Fragments Fragments { get; } = new();

    public RelayConnection Connection => connection;

    /// It has asked for a room, and the answer isn't there yet.
    public bool IsAsking { get; set; }

    /// It has come before the leader of its squad.
    public bool IsEarly { get; set; }

    /// See `SessionRules.Hash`.
    public ulong Rules { get; set; }

    /// Null: it is in no room.
    public Room? Room { get; private set; }

    public SessionMember? Session { get; private set; }

    public void Enter(Room room, SessionMember member)
    {
        Room = room;
        Session = member;
        connection.RateLimits!.Remember(connection);
    }

    public void Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        if (channel == MessageChannel.Quick) _peer.Send(message, channel);
        else (channel == MessageChannel.Bulk ? _bulk : _certain).Send(message);
    }

    /// Its connection has ended. The sockets' library keeps this object for some seconds more, and a room takes much memory.
    public void Forget()
    {
        Room = null;
        Session = null;
        _certain.Clear();
        _bulk.Clear();
    }

    public void Kick(string? why)
    {
        Disconnect(DisconnectCause.Kicked);
        if (why != null) tellEnd(this, why);
    }

    public void SendHome(DisconnectCause why)
    {
        Disconnect(why);

        // The reason why a raid was called off is in the log already.
        if (why != DisconnectCause.CalledOff) tellEnd(this, $"{why}");
    }

    private void Disconnect(DisconnectCause cause) => _peer.Disconnect([(byte)cause]);
}
