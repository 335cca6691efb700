namespace Draskel.Backend;

/// <summary>Its age limit is as long as a player's. If the machine's clock is set back by more than a grain's limit, no such grain can begin until the clock
/// has caught up. With the usual quarter of an hour, searches would fail for as long.</summary>
[CollectionAgeLimit(Days = 7)]
public sealed class Matchmaker(IGrainFactory grains, TimeProvider clock) : Grain, IMatchmaker
{
    private static readonly TimeSpan Round = TimeSpan.FromMilliseconds(250);

    /// <summary>How long a new search isn't matched: the squad's other members may not know yet that it has begun.</summary>
    private static readonly TimeSpan TooYoung = TimeSpan.FromMilliseconds(500);

    /// <summary>How long a search waits for more players before the raid starts with fewer. A player for whom nobody at all was found starts alone: his game gives up
    /// after its own <c>MaxTimeToFindMatch</c>.</summary>
    private static readonly TimeSpan TimeToFillRaid = TimeSpan.FromSeconds(2);

    /// <summary>How long a squad waits for others if it has found only doubtful ones, whose leaders may not come. The time counts from the oldest search among
    /// them, its own included, since the game that began that search gives up a second later.</summary>
    private static readonly TimeSpan TimeToMeetOthers = TimeSpan.FromSeconds(4);

    /// <summary>How long a search can last. Games give up sooner, so a leader's game that searches for longer hangs, and other players would wait for
    /// it.</summary>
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

    /// <summary>Ends this matchmaker if it has no searches, and no matches to remember. There is one for each different wish, so they would pile up.</summary>
    private void ForgetIfEmpty()
    {
        if (_waiting.Count > 0 || _found.Count > 0) return;
        _timer?.Dispose();
        _timer = null;
        DeactivateOnIdle();
    }

    /// <summary>The searches that can be matched with <c>first</c> now. Null: there are too few, or more may still come.</summary>
    private List<Search>? Group(Search first, TimeSpan now)
    {
        var group = new List<Search>();
        var count = 0;
        var wish = first.Ticket.Wish;
        foreach (var search in _waiting.OrderBy(search => search.IsDoubtful))
        {
            var size = search.Ticket.Members.Length;
            if (now - search.Since < TooYoung || count + size > wish.MaxCount) continue;
            if (search != first && !search.Ticket.Wish.Fits(wish)) continue;
            group.Add(search);
            count += size;
        }

        // Two squads are needed at least: a squad may have enough players by itself, but it searches for others.
        if (group.Count < 2 || count < wish.MinCount || !group.Contains(first)) return null;
        // A doubtful squad doesn't make the raid full, since its leader may not come.
        var isFull = count == wish.MaxCount && !group[^1].IsDoubtful;
        return IsComplete(group, isFull, now) ? group : null;
    }

    /// <summary>Whether the match can begin. In <c>group</c>, the doubtful searches come after all others, and within both kinds the oldest comes
    /// first.</summary>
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
        // The leaders are notified now, and their squads once the leader joins the match.
        await Broadcast.To(tickets, ticket => grains.GetGrain<IPlayer>(ticket.Members[0].UserId).TellMatched(match, ticket.Id));
    }
}
