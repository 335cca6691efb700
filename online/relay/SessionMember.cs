namespace Draskel.Online;

/// <summary>A connected player in a room, as the raid's relay sees him. If he comes back, he is a new member with the same <c>Slot</c>.</summary>
public sealed class SessionMember(Slot slot, IMemberConnection connection)
{
    public Slot Slot => slot;

    internal IMemberConnection Connection => connection;

    /// <summary>It gets every tick.</summary>
    internal bool IsPlaying { get; set; }

    /// <summary>An input of it has come. Before that it only listens.</summary>
    internal bool HasPlayed { get; set; }

    /// <summary>It plays, or steps the raid, however far behind.</summary>
    internal bool IsAtWork => HasPlayed || ClaimedTick > 0;

    /// <summary>Its player has come back to his character: until then the raid may wait for it to catch up.</summary>
    internal TimeSpan CatchesUpUntil { get; init; }

    /// <summary>See <c>InputMessage</c>: which ticks have reached it, as it has said.</summary>
    internal int Have { get; set; }
    internal int Missing { get; set; }
    internal int RoundTrip { get; set; }

    /// <summary>How early the input for <c>EarlyTick</c> came, in 64ths of a tick. Null: there is nothing new to tell the member.</summary>
    internal short? Early { get; set; }
    internal int EarlyTick { get; set; }

    /// <summary>The tick in which it was heard last.</summary>
    internal int HeardAt { get; set; }

    /// <summary>Missing ticks aren't sent again before this one.</summary>
    internal int NextRepetition { get; set; }

    /// <summary>The newest tick for which it has sent a checksum.</summary>
    internal int ClaimedTick { get; set; }

    /// <summary>From this tick on it is sent the next frame, since its own is wrong or missing. Null: it has the true one.</summary>
    internal int? NextFrame { get; set; }

    /// <summary>How many frames it was sent since it last took one.</summary>
    internal int Frames { get; set; }

    /// <summary>Its frame was wrong, and it hasn't reported yet where.</summary>
    internal bool OwesReport { get; set; }
}
