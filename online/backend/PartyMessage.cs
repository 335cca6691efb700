namespace Draskel.Online;

/// <summary>The kinds of messages that squad members send to each other. <c>[From]</c> says which members may send a message. They are sent as numbers, so the
/// numbers must not change.</summary>
public enum PartyMessage : long
{
    [From(Speaker.Leader)] OpcodeSentMatchmakingSearch = 1,
    [From(Speaker.Seeker)] OpcodeSentMatchmakingCancel = 2,
    [From(Speaker.Leader)] OpcodeForceMatchmakingStart = 3,
    [From(Speaker.AboutHimself)] OpcodeSetReadyStatus = 4,    // otherwise, a guest could begin the leader's raid
    [From(Speaker.Leader)] OpcodeSetSelectedRaid = 5,
    [From(Speaker.Leader)] OpcodeSentCancelRaid = 6,
    [From(Speaker.Anybody)] OpcodeRequestReadyStatus = 7,
    [From(Speaker.Anybody)] OpcodeRequestStatus = 8,
    [From(Speaker.AboutHimself)] OpcodeSetStatus = 9,
    [From(Speaker.Leader)] OpcodeForceLeave = 10,
    [From(Speaker.AboutHimself)] OpcodeLoadoutChanged = 20,
    [From(Speaker.Anybody)] OpcodeRequestLoadout = 21,
    [From(Speaker.Anybody)] OpcodeRequestSelectedRaid = 22,
}

/// <summary>Which squad members may send a message. <c>AboutHimself</c>: every member, but only about himself. <c>Seeker</c>: the leader, or the member who led
/// the squad when the search for opponents began.</summary>
internal enum Speaker { Anybody, AboutHimself, Seeker, Leader }

[AttributeUsage(AttributeTargets.Field)]
internal sealed class FromAttribute(Speaker speaker) : Attribute
{
    public Speaker Speaker => speaker;
}
