namespace Draskel.Backend;

public sealed class Matchmaker(IGrainFactory grains, TimeProvider clock) : Grain, IMatchmaker
{
    private static readonly TimeSpan Round = TimeSpan.FromMilliseconds(250);

    /// Until then the squad's other members may not have heard that a search has begun.
    private static readonly TimeSpan TooYoung = TimeSpan.FromMilliseconds(500);

    /// A search waits so long for more players, then the raid starts with fewer. Whoever has found nobody at all starts alone: his game
    /// gives up after its own `MaxTimeToFindMatch`.
    private static readonly TimeSpan TimeToFillRaid = TimeSpan.FromSeconds(2);

    /// A squad that has nobody beside it but such as may not come waits for others until one of them has searched so long. That one's game gives
    /// up a second later.
    private static readonly TimeSpan TimeToMeetOthers = TimeSpan.FromSeconds(4);

    /// A search that goes on all the same is nobody's who plays: the leader's game hangs, and strangers would wait for her.
    private static readonly TimeSpan LongestSearch = TimeSpan.FromSeconds(6);

    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(1);

    private sealed record Search(Ticket Ticket, TimeSpan Since)
    {
        public bool IsDoubtful => Ticket.IsDoubtful;
    }

    private readonly List<Search> _waiting = [];
    private readonly Dictionary<string, (FoundMatch Match, TimeSpan Since)> _found = [];
    private IGrainTimer? _timer;

    public Task Add(Ticket ticket)
    {
        _waiting.Add(new(ticket, clock.SinceStart()));
        _timer ??= this.RegisterGrainTimer(Match, new() { DueTime = Round, Period = Round, KeepAlive = true });
        return Task.CompletedTask;
    }

    public Task<FoundMatch?> Withdraw(string ticket)
    {
        _waiting.RemoveAll(waiting => waiting.Ticket.Id == ticket);
        ForgetIfEmpty();
        return Task.FromResult<FoundMatch?>(_found.TryGetValue(ticket, out var found) ? found.Match : null);
    }

    private async Task Match(CancellationToken cancelled)
    {
        var now = clock.SinceStart();
        _waiting.RemoveAll(search => now - search.Since >= LongestSearch);
        foreach (var search in _waiting.ToArray())
        {
            if (now - search.Since < TooYoung) break;
            if (_waiting.Contains(search) && Group(search, now) is { } group) await Begin(group, now);
        }

        foreach (var (ticket, (_, since)) in _found)
        {
            if (now - since > Remembered) _found.Remove(ticket);
        }

        ForgetIfEmpty();
    }

    /// Every other text that somebody searches with has a matchmaker of its own.
    private void ForgetIfEmpty()
    {
        if (_waiting.Count > 0 || _found.Count > 0) return;
        _timer?.Dispose();
        _timer = null;
        DeactivateOnIdle();
    }

    /// Who could play with this squad now. None: too few, or more may still come.
    private List<Search>? Group(Search first, TimeSpan now)
    {
        var (group, count, wish) = (new List<Search>(), 0, first.Ticket.Wish);
        foreach (var search in _waiting.OrderBy(search => search.IsDoubtful))
        {
            var size = search.Ticket.Members.Length;
            if (now - search.Since < TooYoung || !(search == first || search.Ticket.Wish.Fits(wish)) || count + size > wish.MaxCount) continue;
            group.Add(search);
            count += size;
        }

        // A squad of two is enough for itself, but hasn't searched for that.
        if (group.Count < 2 || count < wish.MinCount || !group.Contains(first)) return null;
        // Who may not come makes no raid full.
        return IsComplete(group, count == wish.MaxCount && !group[^1].IsDoubtful, now) ? group : null;
    }

    /// The doubtful ones come last in the group, and each of the two parts begins with its oldest.
    private static bool IsComplete(List<Search> group, bool isFull, TimeSpan now) => group switch
    {
        [_, { IsDoubtful: false }, ..] => isFull || now - group[0].Since >= TimeToFillRaid,
        [{ IsDoubtful: false }, ..] => group.Exists(search => now - search.Since >= TimeToMeetOthers),
        _ => now - group[1].Since >= TimeToFillRaid / 2,
    };

    private async Task Begin(List<Search> group, TimeSpan now)
    {
        var tickets = group.ConvertAll(search => search.Ticket);
        var match = new FoundMatch(Ids.New(), Ids.New(), tickets[0].Wish, tickets.ToDictionary(ticket => ticket.Id, ticket => ticket.Members));
        _waiting.RemoveAll(group.Contains);
        foreach (var ticket in tickets) _found[ticket.Id] = (match, now);
        // Their squads hear it when they come along.
        await Broadcast.To(tickets, ticket => grains.GetGrain<IPlayer>(ticket.Members[0].UserId).TellMatched(match, ticket.Id));
    }
}
