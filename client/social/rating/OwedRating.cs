using System.Text.Json.Serialization;

namespace Draskel.Client;

/// What raids have changed and the server hasn't confirmed, the oldest first.
/// `Raid`: the last one that has changed it, also when nothing is owed any more.
public sealed record OwedRating(string UserId, long[] Changes, string Raid = "")
{
    /// Where he has earned it. Any other could claim that it knows him by the same id. None: an older game hasn't written that down.
    public string Server { get; init; } = "";

    /// Of the first change. The server counts it once, however often it is told.
    public string Id { get; init; } = NewId();

    /// The rating when the first change was sent by an older game, which gave it no id. None: it wasn't.
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? Before { get; init; }

    public static string NewId() => Guid.NewGuid().ToString("n");
}
