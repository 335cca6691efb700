using Draskel.Lockstep;

namespace Draskel.Online;

/// The relay's connection to one member of a room.
public interface IMemberConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel channel);

    /// Ends the member's connection. The room goes on without it. `why`: for the relay's log. Null: the member has said that it goes.
    void Kick(string? why);

    /// The raid is over for the member, who has lost nothing there.
    void SendHome(DisconnectCause why) => Kick(null);
}
