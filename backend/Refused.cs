using System.Text.Json;

namespace Draskel.Backend;

/// <summary>The server refuses a request. The player reads <c>message</c> as it is.</summary>
[GenerateSerializer]
public sealed class Refused(int code, string message) : Exception(message)
{
    // The code is serialized, since another host may have refused the request. Without the code, the refusal would look like a fault.
    [Id(0)]
    public int Code { get; private set; } = code;

    public static Refused Malformed => Of(Refusal.Malformed);
    public static Refused ForOthers => Of(Refusal.ForOthers);
    public static Refused NotLoggedIn => new(401, "You are not logged in.");
    public static Refused NotLeader => Of(Refusal.NotLeader);
    public static Refused UnknownPlayer => new(404, "Player not found.");
    public static Refused UnknownSquad => new(404, "This squad no longer exists.");
    public static Refused TooFast => new(429, "Too fast! Please wait a moment.");

    /// <summary>The refusal that the player gets for this error. Null: the error is a fault of the server, whose details players don't see.</summary>
    internal static Refused? Of(Exception error) => error as Refused ?? (IsUnreadable(error) ? Malformed : null);

    internal static Refused Of(Refusal refusal) => new((int)refusal.Code, refusal.Message);

    /// <summary>Malformed JSON. Text with half a surrogate pair is parsed without an error, and only fails when it is read.</summary>
    private static bool IsUnreadable(Exception error) =>
        error is JsonException || (error is InvalidOperationException && error.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true);
}
