using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>The relay's connection to one member of a room.</summary>
public interface IMemberConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel channel);

    /// <summary>Ends the member's connection. The room goes on without it. <c>why</c>: for the relay's log. Null: the member has said that it goes.</summary>
    void Kick(string? why);

    /// <summary>The raid is over for the member, who has lost nothing there.</summary>
    void SendHome(DisconnectCause why) => Kick(null);
}
