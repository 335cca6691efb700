namespace Draskel.Online;

/// The server has refused. Its message is written for players.
public sealed class BackendException(long statusCode, string message) : Exception(message)
{
    public long StatusCode { get; } = statusCode;

    /// The server is busy or has a fault just now: the same request may succeed later.
    public bool IsPassing => StatusCode is 429 or >= 500;

    /// The server's protocol, if it isn't this game's. Null: the refusal has another reason.
    internal int? Protocol { get; init; }
}

/// No answer: nobody listens there, the connection broke, or it took too long.
public sealed class BackendUnreachableException(string message, Exception? cause = null) : Exception(message, cause);
