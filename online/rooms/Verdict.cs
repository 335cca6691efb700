using Draskel.Lockstep;

namespace Draskel.Online;

/// What a player's machine says of its frame: its hash, one bit for each player for whom the raid is over, and one more while all wait for its beginning.
internal readonly record struct Sight(ulong Checksum, int Over)
{
    public bool IsWaiting => (Over & IKnowsEnds.Waiting) != 0;

    public bool IsOver(Slot slot) => (Over & (1 << slot.Index)) != 0;
}

/// A tick of which players have seen the same. `Squads`: those that had a say in it, where so many said nothing that they could
/// have changed it. For the others it decides nothing. None: it counts for all but those that have yet to see how the raid has `Ended` for them.
internal sealed record Verdict(Sight Sight, IReadOnlyCollection<string>? Squads, IReadOnlyCollection<string> Ended)
{
    public bool IsFor(Slot slot) => Squads?.Contains(slot.Squad) != false && !Ended.Contains(slot.Squad);
}
