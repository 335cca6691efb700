using Draskel.Lockstep;

namespace Draskel.Online;

/// The relay's way to one member of a room.
public interface IMemberLine
{
    void Send(ReadOnlySpan<byte> message, Lane lane);

    /// The member sent more than any player can: the room goes on without it.
    void Kick();
}
