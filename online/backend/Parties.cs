using System.Text.Json.Serialization;

namespace Draskel.Online;

/// <summary>A player who is online. Two presences of the same user are equal.</summary>
public sealed record Presence(string UserId, string Username, string? Status)
{
    public bool Equals(Presence? other) => other?.UserId == UserId;
    public override int GetHashCode() => UserId.GetHashCode();
}

/// <summary>Players who have come or gone. <c>PartyId</c>: the squad, or null if they are followed users. If a member leaves a squad and his presence has no
/// status, he has only lost his connection.</summary>
public sealed record PresenceChange(string? PartyId, IReadOnlyList<Presence>? Joins, IReadOnlyList<Presence>? Leaves);

/// <summary>A squad. Its presences stand in the order in which they joined.</summary>
public sealed record Party(string Id, bool Open, int MaxSize, Presence Self, Presence Leader, IReadOnlyList<Presence> Presences);

public sealed record PartyLeader(string PartyId, Presence Presence);

public sealed record PartyData(string PartyId, Presence Sender, PartyMessage OpCode, byte[] Data);

/// <summary>A squad's search for opponents. <c>AnybodyElse</c>: whether players outside the squad are online. False: there is no use in waiting.</summary>
public sealed record PartyTicket(string PartyId, string Ticket, bool AnybodyElse = true);

/// <summary>Opponents that a search has found. <c>PlayDataId</c>: the raid for which the squad's leader has searched. Its name in quotes is that of the
/// message, and must not change.</summary>
public sealed record Matched(string MatchId, string Ticket, string Token, [property: JsonPropertyName("PlayDataID")] string PlayDataId, IReadOnlyList<Presence> Users);

/// <summary>A match that the player has joined. <c>Id</c>: also the name of the relay's room in which the match is played.</summary>
public sealed record Match(string Id, IReadOnlyList<Presence> Users);
