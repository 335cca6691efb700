namespace Draskel.Client;

/// What raids have changed and the server hasn't confirmed, the oldest first.
/// `Raid`: the last one that has changed it, also when nothing is owed any more.
public sealed record OwedRating(string UserId, long[] Changes, string Raid = "")
{
    /// Of the first change. The server counts it once, however often it is told.
    public string Id { get; init; } = NewId();

    public static string NewId() => Guid.NewGuid().ToString("n");
}
