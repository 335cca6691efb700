using Draskel.Lockstep;

namespace Draskel.Online;

/// What the peers' raids hashed to at one tick. Nobody owns the raid: what most squads have is true, and none of them can outvote
/// another one alone. Where nobody says who belongs together, all are one squad.
internal sealed class ChecksumPoll(Baseline baseline)
{
    private readonly List<(SessionMember Member, ulong Value)> _votes = [];

    public int Tick => baseline.Tick;

    /// The tick with its true checksum; none while it is open.
    public Baseline? Result { get; private set; }

    /// Squads play different raids, and nobody can say which one is true.
    public bool IsSplit { get; private set; }

    public IEnumerable<(SessionMember Member, ulong Value)> Votes => _votes;

    public void Add(SessionMember member, ulong value)
    {
        if (!_votes.Exists(vote => vote.Member == member)) _votes.Add((member, value));
    }

    /// Decides as soon as the missing votes can't change anything, or with those that are there when `isLate`. Of the `squads` some
    /// may be away: they still count.
    public bool TryDecide(IReadOnlyList<SessionMember> voters, int squads, bool isLate)
    {
        if (Result != null || IsSplit || _votes.Count == 0) return false;

        var waiting = voters.Select(voter => voter.Slot.Squad).ToHashSet();
        var voices = new Dictionary<ulong, int>();
        foreach (var squad in _votes.GroupBy(vote => vote.Member.Slot.Squad))
        {
            if (VoiceOf([.. squad], voters.Count(voter => voter.Slot.Squad == squad.Key), isLate) is not { } voice) continue;
            waiting.Remove(squad.Key);
            voices[voice] = voices.GetValueOrDefault(voice) + 1;
            if (voices[voice] * 2 > squads) Result = baseline with { Checksum = voice };
        }

        IsSplit = Result == null && voices.Count > 1 && (waiting.Count == 0 || isLate);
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
