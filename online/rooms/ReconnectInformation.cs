namespace Draskel.Online;

/// What a client needs to come back to its room, also after the program was closed: whoever runs it keeps this.
public sealed record ReconnectInformation(string UserId, Guid Key, string Region, string AppVersion, string Room, DateTime Until)
{
    /// No raid lasts longer.
    internal static readonly TimeSpan Lifetime = TimeSpan.FromMinutes(15);

    public bool IsValid => UserId != "" && DateTime.UtcNow < Until;
}
