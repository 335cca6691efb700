namespace Draskel.Backend;

public sealed class Matchmaker(IGrainFactory grains, TimeProvider clock) : Grain, IMatchmaker
{
    private static readonly TimeSpan Round = TimeSpan.FromMilliseconds(250);

    /// Until then the squad's other members may not have heard that a search has begun.
    private static readonly TimeSpan TooYoung = TimeSpan.FromMilliseconds(500);

    /// A search waits so long for more players, then the raid starts with fewer. Whoever has found nobody at all starts alone: his game
    /// gives up after its own `MaxTimeToFindMatch`.
    private static readonly TimeSpan TimeToFillRaid = TimeSpan.FromSeconds(2);

    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(1);

    private readonly List<(Ticket Ticket, DateTimeOffset Since)> _waiting = [];
    private readonly Dictionary<string, (FoundMatch Match, DateTimeOffset Since)> _found = [];
    private IGrainTimer? _timer;

    public Task Add(Ticket ticket)
    {
        _waiting.Add((ticket, clock.GetUtcNow()));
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
        var now = clock.GetUtcNow();
        foreach (var (ticket, since) in _waiting.ToArray())
        {
            if (now - since < TooYoung) break;
            if (_waiting.Exists(waiting => waiting.Ticket == ticket) && Group(ticket, now) is { } group) await Begin(group, now);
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
    private List<Ticket>? Group(Ticket oldest, DateTimeOffset now)
    {
        var (group, count, wish) = (new List<Ticket>(), 0, oldest.Wish);
        foreach (var (ticket, since) in _waiting)
        {
            if (now - since < TooYoung || !(ticket == oldest || ticket.Wish.Fits(wish)) || count + ticket.Members.Length > wish.MaxCount) continue;
            group.Add(ticket);
            count += ticket.Members.Length;
        }

        // A squad of two is enough for itself, but hasn't searched for that.
        if (group.Count < 2 || count < wish.MinCount || !group.Contains(oldest)) return null;
        return count == wish.MaxCount || now - _waiting.Find(waiting => waiting.Ticket == oldest).Since >= TimeToFillRaid ? group : null;
    }

    private async Task Begin(List<Ticket> group, DateTimeOffset now)
    {
        var match = new FoundMatch(Ids.New(), Ids.New(), [.. group.SelectMany(ticket => ticket.Members)], group[0].Wish.Region);
        _waiting.RemoveAll(waiting => group.Contains(waiting.Ticket));
        foreach (var ticket in group) _found[ticket.Id] = (match, now);
        await Mail.To(group.SelectMany(ticket => ticket.Members.Select(member => (member.UserId, ticket.Id))),
            to => grains.GetGrain<IPlayer>(to.UserId).TellMatched(match, to.Id));
    }
}
