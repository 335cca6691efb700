namespace Draskel.Online;

/// Somebody in a room, as the raid's relay sees it.
public sealed class SessionMember(Slot slot, IMemberConnection line)
{
    public Slot Slot => slot;

    internal IMemberConnection Line => line;

    /// It gets every tick.
    internal bool IsPlaying { get; set; }

    /// An input of it has come. Before that it only listens.
    internal bool HasPlayed { get; set; }

    /// It plays, or steps the raid, however far behind.
    internal bool IsAtWork => HasPlayed || ClaimedTick > 0;

    /// It has come back to its player's character. So long the raid may wait until it has caught up.
    internal TimeSpan CatchesUpUntil { get; init; }

    /// What it said of the ticks that have reached it.
    internal int Have { get; set; }
    internal int Missing { get; set; }
    internal int RoundTrip { get; set; }

    /// So early the input for a tick came, in 64ths of a tick. Told once.
    internal short? Early { get; set; }
    internal int EarlyTick { get; set; }

    /// The tick in which it was heard last.
    internal int HeardAt { get; set; }

    /// Missing ticks aren't sent again before this one.
    internal int NextRepetition { get; set; }

    /// The newest tick of which it has said what it sees.
    internal int ClaimedTick { get; set; }

    /// Its frame is wrong, or it has none yet: from this tick on it is sent the next one. None: it has the true one.
    internal int? NextFrame { get; set; }

    /// So many were sent to it that it hasn't taken.
    internal int Frames { get; set; }

    /// Its frame was wrong, and it hasn't told yet where.
    internal bool OwesReport { get; set; }
}
