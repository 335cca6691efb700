namespace Draskel.Lockstep;

/// <summary>What sessions and their relay say to each other. The first byte of every message.</summary>
public enum MessageKind : byte
{
    None,

    // From a session.

    /// <summary>Update rate (8 bits), then the mode that this machine would like to play.</summary>
    Join,

    /// <summary>See <c>InputMessage</c>.</summary>
    Input,
    Command,
    PlayerData,

    /// <summary>Tick and hash of this machine's frame.</summary>
    Checksum,

    /// <summary>Tick: the frame that came can't be used.</summary>
    SnapshotRefused,

    /// <summary>Tick: the session goes on from the frame that came.</summary>
    SnapshotTaken,

    /// <summary>Text for the engineers: where this machine's frame differed.</summary>
    Report,

    /// <summary>The session ends here, whatever becomes of the connection.</summary>
    Leave,

    // From the relay.

    /// <summary>Slot, number of slots, update rate, the tick to begin after, the tick up to which events aren't shown, the seed (64 bits), then the
    /// <c>RaidPlan</c>. Tick 0 is the session's start; for any other one a frame follows.</summary>
    Start,

    /// <summary>First tick, then how early an input of the receiver came (see <c>SteeredClock.Heard</c>), then one <c>TickRecord</c> after the other.</summary>
    Ticks,

    /// <summary>Slot, running number, then the command. The tick that runs it only says "the slot's next one".</summary>
    SlotCommand,

    /// <summary>Slot, running number, then a player's data as <c>SessionContext.DecodeSentPlayer</c> reads it.</summary>
    SlotPlayerData,

    /// <summary>Tick: the receiver's checksum was wrong.</summary>
    Differs,

    /// <summary>See <c>Baseline</c>, then the frame.</summary>
    SnapshotArrived,

    /// <summary>Slot and text of another player's report.</summary>
    PeerReport,
}
