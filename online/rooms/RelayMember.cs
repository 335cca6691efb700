using Draskel.Lockstep;
using LiteNetLib;

namespace Draskel.Online;

/// A connected client on the relay.
internal sealed class RelayMember(NetPeer peer, Hello hello) : IMemberLine
{
    /// What a message costs beside its own bytes until it has arrived.
    private const int Envelope = 100;

    // Games ask for one room on each line.
    private readonly Allowance _questions = new(most: 20, perSecond: 1);

    public string UserId => hello.UserId;
    public Guid Key => hello.Key;
    public string Version => hello.Version;
    public string Token => hello.Token;

    /// False for whoever asks all the time. Others are asked about each question.
    public bool MayAsk(TimeSpan now) => _questions.TryTake(1, now);

    /// The bytes of everything certain that it hasn't taken yet. Whoever answers, but never says that something has come, lets them grow.
    public int Waiting { get; private set; }

    public Pieces Pieces { get; } = new();

    /// It has asked for a room, and the answer isn't there yet.
    public bool IsAsking { get; set; }

    /// None before it has joined one.
    public Room? Room { get; private set; }

    public SessionMember? Session { get; private set; }
    public int Number { get; private set; }

    public void Enter(Room room, SessionMember member, int number) => (Room, Session, Number) = (room, member, number);

    public void Send(ReadOnlySpan<byte> message, Lane lane)
    {
        if (lane == Lane.Quick)
        {
            peer.Send(message, lane);
            return;
        }

        var cost = message.Length + Envelope;
        Waiting += cost;
        peer.Send(message, lane, receipt: cost);
    }

    public void Take(object receipt) => Waiting -= (int)receipt;

    public void Kick() => Disconnect(DisconnectCause.Kicked);

    public void CallOff() => Disconnect(DisconnectCause.CalledOff);

    public void Disconnect(DisconnectCause cause, bool hadOthers = false) => peer.Disconnect([(byte)cause, hadOthers ? (byte)1 : (byte)0]);
}
