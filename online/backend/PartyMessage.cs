namespace Draskel.Online;

/// <summary>The kinds of messages that squad members send to each other. <c>[From]</c> says which members may send a message. They are sent as numbers, so the
/// numbers must not change.</summary>
public enum PartyMessage : long
{
    [From(Speaker.Leader)] OPCODE_SENT_MATCHMAKING_SEARCH = 1,
    [From(Speaker.Seeker)] OPCODE_SENT_MATCHMAKING_CANCEL = 2,
    [From(Speaker.Leader)] OPCODE_FORCE_MATCHMAKING_START = 3,
    [From(Speaker.AboutHimself)] OPCODE_SET_READY_STATUS = 4,    // otherwise, a guest could begin the leader's raid
    [From(Speaker.Leader)] OPCODE_SET_SELECTED_RAID = 5,
    [From(Speaker.Leader)] OPCODE_SENT_CANCEL_RAID = 6,
    [From(Speaker.Anybody)] OPCODE_REQUEST_READY_STATUS = 7,
    [From(Speaker.Anybody)] OPCODE_REQUEST_STATUS = 8,
    [From(Speaker.AboutHimself)] OPCODE_SET_STATUS = 9,
    [From(Speaker.Leader)] OPCODE_FORCE_LEAVE = 10,
    [From(Speaker.AboutHimself)] OPCODE_LOADOUT_CHANGED = 20,
    [From(Speaker.Anybody)] OPCODE_REQUEST_LOADOUT = 21,
    [From(Speaker.Anybody)] OPCODE_REQUEST_SELECTED_RAID = 22,
}

/// <summary>Which squad members may send a message. <c>AboutHimself</c>: every member, but only about himself. <c>Seeker</c>: the leader, or the member who led
/// the squad when the search for opponents began.</summary>
internal enum Speaker { Anybody, AboutHimself, Seeker, Leader }

[AttributeUsage(AttributeTargets.Field)]
internal sealed class FromAttribute(Speaker speaker) : Attribute
{
    public Speaker Speaker => speaker;
}
