using Draskel.Lockstep;

namespace Draskel.Online;

/// The relay's way to one member of a room.
public interface IMemberLine
{
    void Send(ReadOnlySpan<byte> message, Lane lane);

    /// The room goes on without the member. Why: for whoever runs the relay. None: it has said that it goes.
    void Kick(string? why);

    /// The member's raid can't go on, through nobody's doing.
    void CallOff() => Kick(null);

    /// The raid has begun, and the member never had a character there.
    void TurnAway() => Kick(null);

    /// The leader has given the raid up before his guest met him there.
    void SendHome() => Kick(null);
}
