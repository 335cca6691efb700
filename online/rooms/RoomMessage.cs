namespace Draskel.Online;

/// What clients and the relay say about rooms. The raid's own messages have lower numbers.
internal enum RoomMessage : byte
{
    First = 128,

    /// From the relay, as an answer to `Here`: its region, then all regions, each with its address.
    Welcome = First,

    /// Name, most players, properties, then the hash of the rules (64 bits).
    JoinOrCreate,

    /// Made or found, the member's number, then the room, the relay's own name, and the raid's.
    Joined,

    /// Why not, the relay's own name, and whether others were there without him.
    JoinRefused,

    /// The same as `JoinOrCreate`, the raid's name before the hash, from somebody who was there before: a room that has closed meanwhile isn't made anew.
    Rejoin,

    /// The same words, from somebody who was there before and won't come back. The relay ends the connection, and says with it
    /// whether others were there without him.
    GiveUp,

    /// Of a message that is too large for one packet. More of it follows on the same lane.
    Piece,
    LastPiece,

    /// A client's first words on a line that stands. Before them the relay says nothing that it would have to repeat: somebody else's address
    /// would get all of it.
    Here,

    /// From the relay, to whoever was away: what the raid has left him, in the game's own words.
    Fate,
}
