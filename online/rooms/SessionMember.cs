namespace Draskel.Online;

/// Somebody in a room, as the raid's relay sees it.
public sealed class SessionMember
{
    internal SessionMember(Slot slot, IMemberLine line)
    {
        Slot = slot;
        Line = line;
    }

    public Slot Slot { get; }

    internal IMemberLine Line { get; }

    /// It has said with which configuration it would start, and gets every tick since.
    internal bool IsPlaying { get; set; }

    /// An input of it has come. Before that it only listens.
    internal bool HasPlayed { get; set; }

    /// It steps the raid, however far behind.
    internal bool HasStepped { get; set; }

    internal bool IsAtWork => HasPlayed || HasStepped;

    /// It has come back to its player's character. So long the raid may wait until it has caught up.
    internal TimeSpan AwaitedUntil { get; init; }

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

    /// The newest tick at which its frame was right.
    internal int AgreedTick { get; set; }

    /// Its frame was wrong, or it has none yet. Its checksums don't count until one is right.
    internal bool NeedsFrame { get; set; }

    /// It has none of its own and hasn't taken one of the others yet.
    internal bool IsWithoutFrame => !HasFrame && HelpedAt == int.MaxValue;

    /// It steps frames that came from the start of the raid or from somebody else, right or not.
    internal bool HasFrame { get; set; }

    /// It gets every tick after this one. Of older frames it can't go on.
    internal int Start { get; set; }

    /// It has just come back, and goes on from its player's own frame. Otherwise it takes the one on which most agree.
    internal bool TrustsItself { get; set; }

    /// No other frame is sent to it before this tick.
    internal int NextFrame { get; set; }

    /// Its frame was wrong, and it hasn't told yet where.
    internal bool OwesReport { get; set; }

    /// It has gone on from a frame of the others when the raid was there. What it says of later ticks counts again.
    internal int HelpedAt { get; set; } = int.MaxValue;

    /// So many frames were sent to it that it hasn't taken, or couldn't be had.
    internal int Useless { get; set; }
}
