using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// All countdowns by their ids. In the game they go by this machine's clock; whoever tries out a month hands in one that he sets himself.
public sealed class Timers(TimeProvider clock)
{
    private readonly List<InternetTimer> checking = [];
    private readonly Dictionary<string, InternetTimer> all = [];

    public UnreadableRecords Unread { get; } = new();

    /// As everybody here reads it.
    public DateTimeOffset Now => clock.GetLocalNow();

    /// Also on days on which the clocks are changed.
    public TimeSpan UntilMidnight
    {
        get
        {
            var (now, zone) = (Now, clock.LocalTimeZone);
            var midnight = now.Date.AddDays(1);
            return new DateTimeOffset(midnight, zone.GetUtcOffset(midnight)) - now;
        }
    }

    /// Goes on evenly, whatever the player does to his clock.
    public TimeSpan Running => clock.GetElapsedTime(0);

    /// One that exists only gets the new duration. Without an id it gets one.
    public InternetTimer Create(TimeSpan duration, string? id = null)
    {
        if (string.IsNullOrEmpty(id)) id = Guid.NewGuid().ToString();
        if (Find(id) is { } known) known.SetDuration(duration);
        else all.Add(id, new(duration, id, clock));
        return all[id];
    }

    public InternetTimer? Find(string id) => all.GetValueOrDefault(id);
    public bool Remove(string id) => all.Remove(id);
    public void Clear() => all.Clear();

    public void ClearIdle()
    {
        foreach (var (id, timer) in all)
            if (timer.State != InternetTimer.StateTimer.onGoing) all.Remove(id);
    }

    /// Ends those that have run out. Handlers may add and remove timers.
    public void Check()
    {
        checking.Clear();
        checking.AddRange(all.Values);
        foreach (var timer in checking) timer.CheckTimer();
    }

    public JsonArray ToSave() => Unread.WriteAll(all.Values.Select(static timer => timer.ToSave()));

    /// Those whose id is there twice: the first stays.
    public IEnumerable<string> FromSave(JsonNode? saved)
    {
        Unread.Clear();
        all.Clear();
        List<string> twice = [];
        foreach (var timer in Unread.ReadAll(saved, record => new InternetTimer(record.AsObject(), clock)))
            if (!all.TryAdd(timer.ID, timer)) twice.Add(timer.ID);
        return twice;
    }
}
