namespace Draskel.Lockstep;

/// How a message travels.
public enum MessageChannel
{
    /// Soon or never.
    Quick,

    /// Certainly, and in order.
    Certain,

    /// Certainly, but beside the other lane, so that nothing waits behind something large.
    Bulk,
}

/// The way between a session and its relay.
public interface ISessionConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel lane);

    /// The next message that has come, or false.
    bool TryReceive(out ReadOnlySpan<byte> message);

    /// No relay says what has come over it. The player finds it broken, and can ask for another one.
    void Break() { }
}
