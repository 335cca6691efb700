namespace Draskel.Lockstep;

/// <summary>The kinds of messages between a session and its relay, and what follows in each. This number is the first byte of every message.</summary>
public enum MessageKind : byte
{
    None,

    // Messages from a session to its relay.

    /// <summary>Update rate (8 bits), then the mode that this machine would like to play.</summary>
    Join,

    /// <summary>The player's newest inputs, and which confirmed ticks his machine has received (see <c>InputMessage</c>).</summary>
    Input,
    Command,
    PlayerData,

    /// <summary>Tick and hash of this machine's frame.</summary>
    Checksum,

    /// <summary>The tick of a frame that the relay has sent, and that this machine can't use.</summary>
    SnapshotRefused,

    /// <summary>The tick of a frame that the relay has sent. This session continues from that frame, or already had the same one.</summary>
    SnapshotTaken,

    /// <summary>Text for the engineers: where this machine's frame differed.</summary>
    Report,

    /// <summary>The player leaves the session. It ends for him at once, even if the connection stays open.</summary>
    Leave,

    // Messages from the relay to a session.

    /// <summary>The session begins. Contains the player's slot, the number of slots, the update rate, the tick after which to begin, the tick up to which
    /// events aren't shown, the seed (64 bits) and the <c>RaidPlan</c>. If the tick to begin after isn't 0, the relay also sends the frame of that
    /// tick.</summary>
    Start,

    /// <summary>Confirmed ticks: the number of the first one, then a measurement for the receiver's clock, then a <c>TickRecord</c> for each confirmed tick.
    /// The measurement is the tick of one of the receiver's inputs, and how early that input has reached the relay (see <c>SteeredClock.Heard</c>).</summary>
    Ticks,

    /// <summary>A player's command: his slot, a running number, then the command. The record of the tick in which it runs only says that the slot's next
    /// command belongs to it.</summary>
    SlotCommand,

    /// <summary>What a player has brought into the raid: his slot, a running number, then the data as <c>SessionContext.DecodeSentPlayer</c> reads
    /// it.</summary>
    SlotPlayerData,

    /// <summary>The tick for which the receiver has sent a wrong checksum.</summary>
    Differs,

    /// <summary>A frame from which the receiver continues: first its <c>Baseline</c>, then the frame itself.</summary>
    SnapshotArrived,

    /// <summary>What another player's machine has sent as its <c>Report</c>: his slot, then the text.</summary>
    PeerReport,
}
