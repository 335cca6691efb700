using System.Text.Json.Serialization;

namespace Draskel.Client;

// These records are the messages between squad members. They are sent as JSON, so the names in quotes must not change. `PartyMessage` has the messages'
// numbers.

/// <summary>The leader searches for opponents. <c>SoloMode</c>: there is no search, and the raid begins in a few seconds.</summary>
internal sealed record PartyMatchmakingInfo(
    [property: JsonPropertyName("PartyID")] string? PartyId,
    [property: JsonPropertyName("playID")] string? PlayId,
    [property: JsonPropertyName("region")] string? Region,
    string? RemoteTicket,
    [property: JsonPropertyName("soloMode")] bool SoloMode);

/// <summary>The search has ended. <c>Automatic</c>: no opponents were found, and the squad begins alone.</summary>
internal sealed record PlayCancel([property: JsonPropertyName("automatic")] bool Automatic);

/// <summary>The raid begins at once, in the room <c>MatchId</c>. <c>Duration</c>: how many seconds the search took. <c>SoloMode</c>: the squad plays without
/// other players. <c>SelectedRaid</c> has said so before, but that message may have got lost.</summary>
internal sealed record PartyMatchmakingForceStart(
    [property: JsonPropertyName("MatchID")] string? MatchId,
    [property: JsonPropertyName("playID")] string? PlayId,
    [property: JsonPropertyName("region")] string? Region,
    [property: JsonPropertyName("duration")] float Duration,
    [property: JsonPropertyName("soloMode")] bool SoloMode);

/// <summary><c>StaysHome</c>: the others are on their way into a raid, and this member doesn't follow them. <c>HasOtherRules</c>: he can't, since his game plays by
/// other rules than the server.</summary>
internal sealed record SetReadyStatus(
    [property: JsonPropertyName("userID")] string? UserId,
    [property: JsonPropertyName("ready")] bool Ready,
    [property: JsonPropertyName("staysHome")] bool StaysHome = false,
    [property: JsonPropertyName("otherRules")] bool HasOtherRules = false);

/// <summary>The leader has chosen a raid. <c>SoloMode</c>: the squad plays it without other players.</summary>
internal sealed record SelectedRaid([property: JsonPropertyName("raidID")] string? RaidId, [property: JsonPropertyName("soloMode")] bool SoloMode);

/// <summary><c>Status</c>: the number of a <c>PlayerStatusCode</c>.</summary>
internal sealed record SetStatus([property: JsonPropertyName("userID")] string? UserId, [property: JsonPropertyName("status")] string? Status);

internal sealed record KickInfo([property: JsonPropertyName("userID")] string? UserId);
