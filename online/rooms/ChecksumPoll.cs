using Draskel.Lockstep;

namespace Draskel.Online;

/// Finds who plays another raid than the rest, be it a cheater: what the peers' raids hashed to at one tick. Nobody owns the raid: what
/// more than half of its squads have is true. Where nobody says who belongs together, all are one squad.
internal sealed class ChecksumPoll(Baseline baseline)
{
    private readonly List<(SessionMember Member, ulong Value)> _votes = [];

    public int Tick => baseline.Tick;

    /// The tick with its true checksum; none while it is open.
    public Baseline? Result { get; private set; }

    /// Squads play different raids, and nobody can say which one is true.
    public bool IsSplit { get; private set; }

    public IEnumerable<(SessionMember Member, ulong Value)> Votes => _votes;

    /// Whoever goes and comes again has said it already.
    public bool HasVoteOf(Slot slot) => _votes.Exists(vote => vote.Member.Slot == slot);

    public void Add(SessionMember member, ulong value) => _votes.Add((member, value));

    /// Decides as soon as more than half of all squads say the same. `players`: also those who are away. `coming`: who may still come, each with
    /// a squad of his own. Whoever is there would else decide what these find. `isLate`: a squad speaks with the votes that are there.
    public bool TryDecide(List<Slot> players, int coming, bool isLate)
    {
        if (Result != null || IsSplit) return false;
        var squads = coming + players.DistinctBy(static player => player.Squad).Count();
        if (squads == 1 && IsHalfAway(players)) return false;

        var voices = _votes.Where(vote => players.Contains(vote.Member.Slot)).GroupBy(static vote => vote.Member.Slot.Squad)
            .Select(squad => VoiceOf([.. squad], players.Count(player => player.CanVote && player.Squad == squad.Key), isLate))
            .OfType<ulong>().ToList();
        if (voices.GroupBy(static voice => voice).MaxBy(static same => same.Count()) is not { } best) return false;

        var count = best.Count();
        if (count * 2 > squads) Result = baseline with { Checksum = best.Key };

        // Whoever is missing may still settle it.
        IsSplit = (count + squads - voices.Count) * 2 <= squads;
        return Result != null;
    }

    /// A squad has the raid for itself: a guest would else decide alone what his leader finds.
    private bool IsHalfAway(List<Slot> mates) =>
        mates.Exists(static mate => mate.Pass != Pass.Unchecked) && mates.Count(HasVoteOf) * 2 <= mates.Count;

    /// What most of a squad have; at a tie the lowest slot's value counts. None while it may still change.
    private static ulong? VoiceOf((SessionMember Member, ulong Value)[] votes, int voters, bool isLate)
    {
        var best = votes.GroupBy(vote => vote.Value).OrderByDescending(group => group.Count())
            .ThenBy(group => group.Min(vote => vote.Member.Slot.Index)).First();
        return best.Count() * 2 > voters || votes.Length >= voters || isLate ? best.Key : null;
    }
}
