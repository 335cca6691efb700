namespace Draskel.Online;

/// The server has refused. Its message is written for players.
public sealed class BackendException(long statusCode, string message) : Exception(message)
{
    public long StatusCode { get; } = statusCode;

    /// The server is busy or has a fault just then, and may say otherwise when it is asked again.
    public bool IsPassing => StatusCode is 429 or >= 500;

    /// The server's, when it speaks another one.
    internal int? Protocol { get; init; }
}

/// No answer: nobody listens there, the line broke, or it took too long.
public sealed class BackendUnreachableException(string message, Exception? cause = null) : Exception(message, cause);
