using Draskel.Lockstep;

namespace Draskel.Online;

/// The relay's way to one member of a room.
public interface IMemberConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel lane);

    /// The room goes on without the member. Why: for whoever runs the relay. None: it has said that it goes.
    void Kick(string? why);

    /// The raid is over for the member, who has lost nothing there.
    void SendHome(DisconnectCause why) => Kick(null);
}
