namespace Draskel.Online;

/// What clients and the relay say about rooms. The raid's own messages have lower numbers.
internal enum RoomMessage : byte
{
    First = 128,

    /// From the relay, as an answer to `Here`: its region, then all regions, each with its address.
    Welcome = First,

    /// Name, most players, properties, then the hash of the rules (64 bits).
    JoinOrCreate,

    /// Whether the room is new, the member's number, then the room and the raid's name.
    Joined,

    /// The reason, in words for the player.
    JoinRefused,

    /// The same as `JoinOrCreate`, from a player who was there before: a room that has closed since then isn't made again.
    Rejoin,

    /// A question what has become of a raid: name, most players, properties, the raid's name, and whether the player stays away.
    AskAfter,

    /// A piece of a message that is too large for one packet. More pieces follow on the same channel.
    Piece,
    LastPiece,

    /// A client's first message on a new connection. Before it, the relay sends nothing that it would have to repeat: if the client's address is forged, all of
    /// it would go to somebody else.
    Here,

    /// The answer to `AskAfter`: see `RaidAnswer`.
    Fate,
}
