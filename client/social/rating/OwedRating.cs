namespace Draskel.Client;

/// What raids have changed and the server hasn't confirmed, the oldest first. `Before`: the rating when that one was sent. None: it wasn't.
/// `Raid`: the last one that has changed it, also when nothing is owed any more.
public sealed record OwedRating(string UserId, int? Before, long[] Changes, string Raid = "");
