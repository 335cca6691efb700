using Draskel.Lockstep;
using Draskel.Online;

namespace Draskel.Trials.Sync;

/// <summary>The connection between one machine and the relay. <c>Up</c> carries messages to the relay, and <c>Down</c> carries them to the machine. The machine
/// sets the time of <c>Up</c>, and the trial that of <c>Down</c>.</summary>
public class TrialConnection : ISessionConnection, IMemberConnection
{
    private readonly List<Packet> _arriving = [];
    private bool _isCut;
    private int _read;

    public TrialConnection(int seat, int seed, TimeSpan start, ConnectionQuality quality)
    {
        Seat = seat;

        // Each packet to the relay also holds the sender's number.
        Up = new SimulatedConnection(quality, seat, seed + 1, moreBytes: 8) { Now = start };
        Down = new SimulatedConnection(quality, seat, seed + 2) { Now = start };
    }

    public int Seat { get; }
    public SimulatedConnection Up { get; }
    public SimulatedConnection Down { get; }

    /// <summary>What is on its way to the relay.</summary>
    public List<Packet> ToRelay { get; } = [];

    /// <summary>The session member that the relay has created for this machine.</summary>
    public SessionMember? Member { get; set; }

    public bool IsKicked { get; private set; }

    public bool IsCalledOff { get; private set; }

    /// <summary>Replaces each message that a changed client sends. If the function returns null, nothing is sent. Null: the client is honest.</summary>
    public Func<byte[], byte[]?>? Forgery { get; set; }

    /// <summary>Whether the machine's session is over. After that, the machine isn't counted as kicked.</summary>
    protected virtual bool IsOver => false;

    /// <summary>Takes over all packets that the machine and the relay have sent, so that they can arrive.</summary>
    public void Exchange()
    {
        Up.MoveTo(ToRelay);
        Down.MoveTo(_arriving);
    }

    /// <summary>Removes the messages that were read. Called after each stretch of time.</summary>
    public void DropRead()
    {
        _arriving.RemoveRange(0, _read);
        _read = 0;
    }

    /// <summary>The machine is gone: nothing is sent or kept any more.</summary>
    public virtual void ReleaseConnection()
    {
        _isCut = true;
        _read = 0;
        ToRelay.Clear();
        _arriving.Clear();
    }

    void ISessionConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        if (Forgery == null) Up.Send(message, channel);
        else if (Forgery(message.ToArray()) is { } forged) Up.Send(forged, channel);
    }

    void IMemberConnection.Send(ReadOnlySpan<byte> message, MessageChannel channel)
    {
        if (!_isCut) Down.Send(message, channel);
    }

    void IMemberConnection.Kick(string? why) => IsKicked |= !_isCut && !IsOver;

    void IMemberConnection.SendHome(DisconnectCause why)
    {
        if (why == DisconnectCause.CalledOff) IsCalledOff |= !_isCut;
        else ((IMemberConnection)this).Kick(null);
    }

    bool ISessionConnection.TryReceive(out ReadOnlySpan<byte> message)
    {
        var has = _read < _arriving.Count && _arriving[_read].Arrival <= Up.Now;
        message = has ? _arriving[_read++].Message : default;
        return has;
    }
}
