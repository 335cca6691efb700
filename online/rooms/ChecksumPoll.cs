using Draskel.Lockstep;

namespace Draskel.Online;

/// Finds who plays another raid than the rest, be it a cheater: what the peers' raids hashed to at one tick. Nobody owns the raid: what
/// most squads have is true, and none of them can outvote another one alone. Where nobody says who belongs together, all are one squad.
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

    /// Decides as soon as the missing votes can't change anything, or with those of a squad that are there when `isLate`. `squads`: how many
    /// there are in the raid, also those who are away.
    public bool TryDecide(IReadOnlyList<SessionMember> voters, int squads, bool isLate)
    {
        if (Result != null || IsSplit || _votes.Count == 0) return false;

        var here = voters.Select(voter => voter.Slot.Squad).ToHashSet();
        var voices = new List<ulong>();
        foreach (var squad in _votes.GroupBy(vote => vote.Member.Slot.Squad))
        {
            here.Add(squad.Key);
            if (VoiceOf([.. squad], voters.Count(voter => voter.Slot.Squad == squad.Key), isLate) is { } voice) voices.Add(voice);
        }

        if (voices.GroupBy(voice => voice).MaxBy(same => same.Count()) is not { } best) return false;

        // Most of those who are here are enough, or one liar could stop them while somebody is away. Alone he decides nothing for the others.
        var count = best.Count();
        if (count * 2 > here.Count && (count > 1 || squads <= 1)) Result = baseline with { Checksum = best.Key };

        // Whoever is missing may still settle it.
        else IsSplit = count < voices.Count && (count + Math.Max(squads - voices.Count, 0)) * 2 <= squads;
        return Result != null;
    }

    /// What most of a squad have; at a tie the lowest slot's value counts. None while it may still change.
    private static ulong? VoiceOf((SessionMember Member, ulong Value)[] votes, int voters, bool isLate)
    {
        var best = votes.GroupBy(vote => vote.Value).OrderByDescending(group => group.Count())
            .ThenBy(group => group.Min(vote => vote.Member.Slot.Index)).First();
        return best.Count() * 2 > voters || votes.Length >= voters || isLate ? best.Key : null;
    }
}
