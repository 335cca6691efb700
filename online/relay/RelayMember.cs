using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// <summary>A connected client on the relay. <c>tellEnd</c>: takes the reason when the relay has ended its connection.</summary>
internal sealed class RelayMember(NetPeer peer, RelayConnection connection, Action<RelayMember, string> tellEnd) : IMemberConnection
{
    private readonly NetPeer _peer = peer;
    private readonly Outbox _certain = new(peer, MessageChannel.Reliable, connection.Acknowledgements);
    private readonly Outbox _bulk = new(peer, MessageChannel.Bulk, connection.Acknowledgements);

    // Limits the client's messages while it is in no room. Games send only a few then.
    private readonly TokenBucket _questions = new(most: 20, perSecond: 1);

    public string UserId => connection.Hello.UserId;
    public Guid Key => connection.Hello.Key;
    public string Version => connection.Hello.Version;

    /// <summary>The player's secret. It distinguishes him from other players who use the same id, and lets him back into his place.</summary>
    public string Secret => connection.Secret;

    /// <summary>False: the client asks the relay too often. Its questions may be work for the server, too.</summary>
    public bool MayAsk(TimeSpan now) => _questions.TryTake(1, now);

    /// <summary>How many bytes the client hasn't acknowledged yet.</summary>
    public int Waiting => _certain.Bytes + _bulk.Bytes;

    public FragmentAssembler Fragments { get; } = new();

    public RelayConnection Connection => connection;

    /// <summary>Whether the client has asked for a room, and has no answer yet.</summary>
    public bool IsAsking { get; set; }

    /// <summary>Whether the player is a guest who has come before the leader of his squad, and waits for him.</summary>
    public bool IsEarly { get; set; }

    /// <summary>The hash of the rules by which the client's game plays: see <c>SessionRules.Hash</c>.</summary>
    public ulong Rules { get; set; }

    /// <summary>Null: the client is in no room.</summary>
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

    /// <summary>Drops the room and the waiting messages once the connection has ended. The sockets' library keeps this object for some more seconds, and a room
    /// takes much memory.</summary>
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
