using Draskel.Lockstep;

namespace Draskel.Online;

/// What the peers' frames hashed to at one tick. Nobody owns the raid: what most have is true.
internal sealed class ChecksumPoll(Baseline baseline)
{
    private readonly List<(SessionMember Member, ulong Value)> _votes = [];

    public int Tick => baseline.Tick;

    /// The tick with its true checksum; none while it is open.
    public Baseline? Result { get; private set; }

    public IEnumerable<(SessionMember Member, ulong Value)> Votes => _votes;

    public void Add(SessionMember member, ulong value)
    {
        if (!_votes.Exists(vote => vote.Member == member)) _votes.Add((member, value));
    }

    /// Decides as soon as the missing votes can't change anything, or with those that are there when `isLate`.
    public bool TryDecide(int voters, bool isLate)
    {
        if (Result != null || _votes.Count == 0) return false;

        // At a tie the lowest slot's value counts.
        var best = _votes.GroupBy(vote => vote.Value).OrderByDescending(group => group.Count())
            .ThenBy(group => group.Min(vote => vote.Member.Slot.Index)).First();
        if (best.Count() * 2 <= voters && _votes.Count < voters && !isLate) return false;

        Result = baseline with { Checksum = best.Key };
        return true;
    }
}
