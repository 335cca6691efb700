namespace Draskel.Lockstep;

/// <summary>How a message travels.</summary>
public enum MessageChannel
{
    /// <summary>The message arrives soon or never: if it gets lost, it isn't sent again.</summary>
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

    /// <summary>Takes the next message that has arrived. False: there is none.</summary>
    bool TryReceive(out ReadOnlySpan<byte> message);

    /// <summary>Ends the connection after a message that no honest relay sends. The player sees that the connection is lost, and can connect again.</summary>
    void Break() { }
}
