namespace Draskel.Lockstep;

/// <summary>How a message travels.</summary>
public enum MessageChannel
{
    /// <summary>It arrives soon or never.</summary>
    Quick,

    /// <summary>It certainly arrives, and in order.</summary>
    Reliable,

    /// <summary>It certainly arrives, but out of order with <c>Reliable</c> messages, so that these don't wait behind something large.</summary>
    Bulk,
}

/// <summary>A session's connection to its relay.</summary>
public interface ISessionConnection
{
    void Send(ReadOnlySpan<byte> message, MessageChannel channel);

    /// <summary>The next message that has come, or false.</summary>
    bool TryReceive(out ReadOnlySpan<byte> message);

    /// <summary>Ends the connection after a message that no honest relay sends. The player sees that the connection is lost, and can connect again.</summary>
    void Break() { }
}
