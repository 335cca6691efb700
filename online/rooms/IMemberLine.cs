using Draskel.Lockstep;

namespace Draskel.Online;

/// The relay's way to one member of a room.
public interface IMemberLine
{
    void Send(ReadOnlySpan<byte> message, Lane lane);

    /// The room goes on without the member.
    void Kick();

    /// The member's raid can't go on, through nobody's doing.
    void CallOff() => Kick();

    /// The raid has begun, and the member never had a character there.
    void TurnAway() => Kick();

    /// The leader has given the raid up before his guest met him there.
    void SendHome() => Kick();
}
