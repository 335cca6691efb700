namespace Draskel.Backend;

/// The player may not do this, or not now. He reads the message as it is.
[GenerateSerializer]
public sealed class Refused(int code, string message) : Exception(message)
{
    // Without its number, a refusal from another host would arrive as a fault.
    [Id(0)]
    public int Code { get; private set; } = code;

    public static Refused Malformed => new(400, "The server can't read this. Please update the game.");
    public static Refused NotLoggedIn => new(401, "You are not logged in.");
    public static Refused NotLeader => new(403, "Only the squad's leader can do that.");
    public static Refused UnknownPlayer => new(404, "Player not found.");
    public static Refused UnknownSquad => new(404, "This squad no longer exists.");
    public static Refused TooFast => new(429, "Too fast! Please wait a moment.");
}
