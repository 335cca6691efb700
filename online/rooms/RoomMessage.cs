namespace Draskel.Online;

/// <summary>What clients and the relay say about rooms. The raid's own messages have lower numbers.</summary>
internal enum RoomMessage : byte
{
    First = 128,

    /// <summary>From the relay, as an answer to <c>Here</c>: its own region, then all others, each with its address.</summary>
    Welcome = First,

    /// <summary>A client asks for a room: the room's name, how many players fit in, its properties, then the hash of the rules (64 bits).</summary>
    JoinOrCreate,

    /// <summary>The player is in the room: whether the room is new, the player's number, then the room and the raid's name.</summary>
    Joined,

    /// <summary>The relay doesn't let the player into the room: the reason, in words for the player.</summary>
    JoinRefused,

    /// <summary>The same as <c>JoinOrCreate</c>, from a player who was there before: a room that has closed since then isn't made again.</summary>
    Rejoin,

    /// <summary>A question what has become of a raid: name, most players, properties, the raid's name, and whether the player stays away.</summary>
    AskAfter,

    /// <summary>A piece of a message that is too large for one packet. More pieces follow on the same channel.</summary>
    Piece,
    LastPiece,

    /// <summary>A client's first message on a new connection. Before it, the relay sends nothing that has to be acknowledged. If the client's address is
    /// forged, the relay would repeat such messages to an uninvolved machine.</summary>
    Here,

    /// <summary>Tells a player who has left a raid how long his character still waits for him, and what the raid leaves him. Answers <c>AskAfter</c>.</summary>
    Fate,
}
