namespace Draskel.Online;

/// A connected player in a room, as the raid's relay sees him. If he comes back, he is a new member with the same `Slot`.
public sealed class SessionMember(Slot slot, IMemberConnection connection)
{
    public Slot Slot => slot;

    internal IMemberConnection Connection => connection;

    /// It gets every tick.
    internal bool IsPlaying { get; set; }

    /// An input of it has come. Before that it only listens.
    internal bool HasPlayed { get; set; }

    /// It plays, or steps the raid, however far behind.
    internal bool IsAtWork => HasPlayed || ClaimedTick > 0;

    /// Its player has come back to his character: until then the raid may wait for it to catch up.
    internal TimeSpan CatchesUpUntil { get; init; }

    /// See `InputMessage`: which ticks have reached it, as it has said.
    internal int Have { get; set; }
    internal int Missing { get; set; }
    internal int RoundTrip { get; set; }

    /// How early the input for `EarlyTick` came, in 64ths of a tick. Null: there is nothing new to tell the member.
    internal short? Early { get; set; }
    internal int EarlyTick { get; set; }

    /// The tick in which it was heard last.
    internal int HeardAt { get; set; }

    /// Missing ticks aren't sent again before this one.
    internal int NextRepetition { get; set; }

    /// The newest tick for which it has sent a checksum.
    internal int ClaimedTick { get; set; }

    /// From this tick on it is sent the next frame, since its own is wrong or missing. Null: it has the true one.
    internal int? NextFrame { get; set; }

    /// How many frames it was sent since it last took one.
    internal int Frames { get; set; }

    /// Its frame was wrong, and it hasn't reported yet where.
    internal bool OwesReport { get; set; }
}
