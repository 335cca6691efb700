namespace Draskel.Online;

/// <summary>A connected player in a room, as the raid's relay sees him. If he comes back, he is a new member with the same <c>Slot</c>.</summary>
public sealed class SessionMember(Slot slot, IMemberConnection connection)
{
    public Slot Slot => slot;

    internal IMemberConnection Connection => connection;

    /// <summary>Whether the member has been sent the raid's start, and gets every tick.</summary>
    internal bool IsPlaying { get; set; }

    /// <summary>Whether an input of this member has come. Before that it only receives ticks.</summary>
    internal bool HasPlayed { get; set; }

    /// <summary>Whether the member's machine runs the raid, however far behind it is.</summary>
    internal bool IsAtWork => HasPlayed || ClaimedTick > 0;

    /// <summary>The raid may wait until this time for a player who has come back to his character, while his machine catches up.</summary>
    internal TimeSpan CatchesUpUntil { get; init; }

    /// <summary>What the member's input messages say about the ticks that it was sent. <c>Have</c>: it has all ticks up to this one. <c>Missing</c>: how many
    /// ticks right after that were lost on the way. <c>RoundTrip</c>: how many ticks pass until the relay learns that a tick has arrived.</summary>
    internal int Have { get; set; }
    internal int Missing { get; set; }
    internal int RoundTrip { get; set; }

    /// <summary>How early the input for <c>EarlyTick</c> came, in 64ths of a tick. Null: there is nothing new to tell the member.</summary>
    internal short? Early { get; set; }
    internal int EarlyTick { get; set; }

    /// <summary>The tick in which the member's last input message came.</summary>
    internal int HeardAt { get; set; }

    /// <summary>Missing ticks aren't sent again before this one.</summary>
    internal int NextRepetition { get; set; }

    /// <summary>The newest tick for which the member has sent a checksum.</summary>
    internal int ClaimedTick { get; set; }

    /// <summary>From this tick on, the member is sent the relay's next frame, since its own is wrong or missing. Null: it isn't waiting for a frame.</summary>
    internal int? NextFrame { get; set; }

    /// <summary>How many frames the member was sent since it last confirmed one.</summary>
    internal int Frames { get; set; }

    /// <summary>Whether the member's frame was wrong, and it hasn't reported the difference yet.</summary>
    internal bool OwesReport { get; set; }
}
