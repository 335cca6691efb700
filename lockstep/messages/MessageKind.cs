namespace Draskel.Lockstep;

/// What sessions and their relay say to each other. The first byte of every message.
public enum MessageKind : byte
{
    None,

    // From a session.

    /// Update rate (8 bits), then the mode that this machine would like to play.
    Join,

    /// See `InputMessage`.
    Input,
    Command,
    PlayerData,

    /// Tick and hash of this machine's frame.
    Checksum,

    /// Tick: the frame that came can't be used.
    SnapshotRefused,

    /// Tick: the session goes on from the frame that came.
    SnapshotTaken,

    /// Text for the engineers: where this machine's frame differed.
    Report,

    /// The session ends here, whatever becomes of the connection.
    Leave,

    // From the relay.

    /// Slot, number of slots, update rate, the tick to begin after, the tick up to which events aren't shown, the seed (64 bits), then the
    /// `RaidPlan`. Tick 0 is the session's start; for any other one a frame follows.
    Start,

    /// First tick, then how early an input of the receiver came (see `SteeredClock.Heard`), then one `TickRecord` after the other.
    Ticks,

    /// Slot, running number, then the command. The tick that runs it only says "the slot's next one".
    SlotCommand,

    /// Slot, running number, then a player's data as `SessionContext.DecodeSentPlayer` reads it.
    SlotPlayerData,

    /// Tick: the receiver's checksum was wrong.
    Differs,

    /// See `Baseline`, then the frame.
    SnapshotArrived,

    /// Slot and text of another player's report.
    PeerReport,
}
