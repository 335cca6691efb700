using Draskel.Lockstep;

namespace Draskel.Online;

/// Finds who plays another raid than the rest, be it a cheater: what the peers' raids hashed to at one tick. Nobody owns the raid: what
/// more than half of its squads have is true. Where nobody says who belongs together, all are one squad.
internal sealed class ChecksumPoll(Baseline baseline)
{
    private readonly List<(SessionMember Member, Sight Sight)> _votes = [];

    public int Tick => baseline.Tick;
    public Baseline Baseline => baseline;

    /// None while it is open.
    public Verdict? Result { get; private set; }

    /// The verdict leaves some out, and whoever has yet to speak may change that.
    public bool MaySettle { get; private set; }

    /// Squads play different raids, and nobody can say which one is true.
    public bool IsSplit { get; private set; }

    public IEnumerable<(SessionMember Member, Sight Sight)> Votes => _votes;

    /// Whoever goes and comes again has said it already.
    public bool HasVoteOf(Slot slot) => _votes.Exists(vote => vote.Member.Slot == slot);

    /// They have seen the frame that hashes to this.
    public IEnumerable<SessionMember> WhoSaw(ulong checksum) =>
        _votes.Where(vote => vote.Sight.Checksum == checksum).Select(static vote => vote.Member);

    /// None: he hasn't said it.
    public ulong? SeenBy(Slot slot) => _votes.Where(vote => vote.Member.Slot == slot).Select(static vote => (ulong?)vote.Sight.Checksum).FirstOrDefault();

    public void Add(SessionMember member, Sight sight) => _votes.Add((member, sight));

    /// Decides as soon as more than half of all squads say the same. Where that left some out, later words may still settle it for all.
    /// `players`: also those who are away. `all`: so many squads they would be with those who have been silent for too long. `ended`: squads for
    /// which the raid is over, and that have yet to see how. `coming`: who may still come, each with a squad of his own. Whoever is there would
    /// else decide what these find. `isLate`: where nobody knows the squads, those who have voted speak for all.
    public bool TryDecide(List<Slot> players, int all, List<string> ended, int coming, bool isLate)
    {
        if (Result is { Squads: null } || IsSplit) return false;
        var squads = coming + players.DistinctBy(static player => player.Squad).Count();
        var voices = players.GroupBy(static player => player.Squad).Select(mates => (Squad: mates.Key, Says: VoiceOf([.. mates], isLate)))
            .Where(static voice => voice.Says != null).ToList();
        if (voices.GroupBy(static voice => voice.Says!.Value, static voice => voice.Squad).MaxBy(static same => same.Count()) is not { } best) return false;

        var count = best.Count();
        var isDecided = count * 2 > squads && (Result == null || Result.Sight == best.Key);
        if (isDecided) Result = new(best.Key, count * 2 > all ? null : best.ToList(), count * 2 > all + ended.Count ? [] : ended);

        // Whoever is missing may still settle it.
        var most = count + squads - voices.Count;
        MaySettle = most * 2 > all;
        IsSplit = most * 2 <= squads || (count * 2 > squads && !isDecided);
        return isDecided;
    }

    /// What more than half of a squad have, or half of it with its leader. Whoever is away has said nothing.
    private Sight? VoiceOf(List<Slot> mates, bool isLate)
    {
        // Who has been outvoted since was wrong before, too.
        var votes = _votes.FindAll(vote => mates.Contains(vote.Member.Slot) && !vote.Member.NeedsFrame);
        if (mates[0].Pass == Pass.Unchecked) return VoiceOfAnybody(votes, mates.Count(static mate => mate.CanVote), isLate);
        var leader = mates.Find(mate => mates.Exists(other => other.Pass.Leader == mate.UserId));
        return votes.GroupBy(static vote => vote.Sight)
            .Where(same => (same.Count() * 2) + (same.Any(vote => vote.Member.Slot == leader) ? 1 : 0) > mates.Count)
            .Select(static same => (Sight?)same.Key).FirstOrDefault();
    }

    /// Nobody knows who leads: what most of those have who are there, and at a tie the lowest slot. None while it may still change.
    private static Sight? VoiceOfAnybody(List<(SessionMember Member, Sight Sight)> votes, int voters, bool isLate)
    {
        if (votes.Count == 0) return null;
        var best = votes.GroupBy(static vote => vote.Sight).OrderByDescending(static same => same.Count())
            .ThenBy(static same => same.Min(static vote => vote.Member.Slot.Index)).First();
        return best.Count() * 2 > voters || votes.Count >= voters || isLate ? best.Key : null;
    }
}
