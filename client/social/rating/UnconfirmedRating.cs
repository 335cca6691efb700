using System.Text.Json.Serialization;

namespace Draskel.Client;

/// <summary>Rating changes that the server hasn't confirmed yet, the oldest first.
/// <c>Raid</c>: the last raid that has changed the rating, also when nothing is owed any more.</summary>
public sealed record UnconfirmedRating(string UserId, long[] Changes, string Raid = "")
{
    /// <summary>The server on which the player has earned the changes. Another server could claim to know him by the same id. Empty: an older game hasn't saved
    /// it.</summary>
    public string Server { get; init; } = "";

    /// <summary>The id of the first change. With it, the server counts the change only once, however often it is sent.</summary>
    public string Id { get; init; } = NewId();

    /// <summary>Older games sent changes without an id. If one has sent the first change, this is the player's rating before it: if the rating is another now,
    /// the server has counted the change. Null: no older game has sent it.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public int? Before { get; init; }

    public static string NewId() => Guid.NewGuid().ToString("n");
}
