namespace Draskel.Online;

/// <summary>Thrown when the server refuses a request. The exception's message is written for players.</summary>
public sealed class BackendException(long statusCode, string message) : Exception(message)
{
    public long StatusCode { get; } = statusCode;

    /// <summary>The server is busy or has a fault just now: the same request may succeed later.</summary>
    public bool IsPassing => StatusCode is 429 or >= 500;

    /// <summary>The server's protocol, which the server sends when it refuses a login with code 401. Null: it has sent none.</summary>
    internal int? Protocol { get; init; }
}

/// <summary>Thrown when no answer came: no server listens at the address, the connection broke, or the answer took too long.</summary>
public sealed class BackendUnreachableException(string message, Exception? cause = null) : Exception(message, cause);
