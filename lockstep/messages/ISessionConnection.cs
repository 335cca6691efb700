namespace Draskel.Lockstep;

/// How a message travels.
public enum MessageChannel
{
    /// It arrives soon or never.
    Quick,

    /// It certainly arrives, and in order.
    Reliable,

    /// It certainly arrives, but out of order with `Reliable` messages, so that these don't wait behind something large.
    Bulk,
}

/// A session's connection to its relay.
public interface ISessionConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel channel);

    /// The next message that has come, or false.
    bool TryReceive(out ReadOnlySpan<byte> message);

    /// Ends the connection after a message that no honest relay sends. For the player it is lost, and he can ask for another one.
    void Break() { }
}
