using System.Text.Json.Serialization;

namespace Draskel.Client;

/// Rating changes that the server hasn't confirmed yet, the oldest first.
/// `Raid`: the last raid that has changed the rating, also when nothing is owed any more.
public sealed record OwedRating(string UserId, long[] Changes, string Raid = "")
{
    /// The server on which the player has earned the changes. Another one could claim to know him by the same id. Empty: an older game hasn't saved it.
    public string Server { get; init; } = "";

    /// The id of the first change. With it, the server counts the change only once, however often it is sent.
    public string Id { get; init; } = NewId();

    /// The rating when an older game sent the first change, to which it gave no id. Null: no older game has sent it.
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? Before { get; init; }

    public static string NewId() => Guid.NewGuid().ToString("n");
}
