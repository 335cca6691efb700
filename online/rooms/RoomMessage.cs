namespace Draskel.Online;

/// What clients and the relay say about rooms. The raid's own messages have lower numbers.
internal enum RoomMessage : byte
{
    First = 128,

    /// From the relay, as an answer to `Here`: its region, then all regions, each with its address.
    Welcome = First,

    /// Name, most players, properties, then the hash of the rules (64 bits).
    JoinOrCreate,

    /// Made or found, the member's number, then the room and the raid's name.
    Joined,

    /// Why not.
    JoinRefused,

    /// The same as `JoinOrCreate`, from somebody who was there before: a room that has closed meanwhile isn't made anew.
    Rejoin,

    /// Name, most players, properties, the raid's name, and whether he stays away: from somebody who wants to know what has become of it.
    AskAfter,

    /// Of a message that is too large for one packet. More of it follows on the same lane.
    Piece,
    LastPiece,

    /// A client's first words on a line that stands. Before them the relay says nothing that it would have to repeat: somebody else's address
    /// would get all of it.
    Here,

    /// The answer: see `RaidAnswer`.
    Fate,
}
