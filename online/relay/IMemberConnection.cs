using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>The relay's connection to one member of a room.</summary>
public interface IMemberConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel channel);

    /// <summary>Ends the member's connection. The room goes on without the member. <c>why</c>: for the relay's log. Null: nothing is logged.</summary>
    void Kick(string? why);

    /// <summary>Ends the member's connection because the raid is over for its player, who loses nothing.</summary>
    void SendHome(DisconnectCause why) => Kick(null);
}
