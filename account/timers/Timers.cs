using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>All countdowns by their ids. In the game they use this machine's clock. To try out a month in a moment, pass a clock that can be set.</summary>
public sealed class Timers(TimeProvider clock)
{
    private readonly List<InternetTimer> _checking = [];
    private readonly Dictionary<string, InternetTimer> _all = [];

    public UnreadableRecords Unread { get; } = new();

    /// <summary>The local time.</summary>
    public DateTimeOffset Now => clock.GetLocalNow();

    /// <summary>How long until midnight, also on days on which the clocks are changed.</summary>
    public TimeSpan UntilMidnight
    {
        get
        {
            var now = Now;
            var zone = clock.LocalTimeZone;
            var midnight = now.Date.AddDays(1);
            return new DateTimeOffset(midnight, zone.GetUtcOffset(midnight)) - now;
        }
    }

    /// <summary>A time that runs evenly, whatever the player does to his clock.</summary>
    public TimeSpan Elapsed => clock.GetElapsedTime(0);

    /// <summary>Adds a timer. If there is one with this id already, it only gets the new duration. <c>id</c> is null: the timer gets a new id.</summary>
    public InternetTimer Create(TimeSpan duration, string? id = null)
    {
        if (string.IsNullOrEmpty(id)) id = Guid.NewGuid().ToString();
        if (Find(id) is { } known) known.SetDuration(duration);
        else _all.Add(id, new(duration, id, clock));
        return _all[id];
    }

    public InternetTimer? Find(string id) => _all.GetValueOrDefault(id);
    public bool Remove(string id) => _all.Remove(id);
    public void Clear() => _all.Clear();

    public void ClearIdle()
    {
        foreach (var (id, timer) in _all)
            if (timer.State != InternetTimer.StateTimer.OnGoing) _all.Remove(id);
    }

    /// <summary>Ends all timers that have run out. Handlers may add and remove timers.</summary>
    public void Check()
    {
        _checking.Clear();
        _checking.AddRange(_all.Values);
        foreach (var timer in _checking) timer.CheckTimer();
    }

    public JsonArray ToSave() => Unread.WriteAll(_all.Values.Select(static timer => timer.ToSave()));

    /// <summary>Loads all timers. Returns the ids that the save has more than once: only the first timer of each is kept.</summary>
    public IEnumerable<string> FromSave(JsonNode? saved)
    {
        Unread.Clear();
        _all.Clear();
        List<string> twice = [];
        foreach (var timer in Unread.ReadAll(saved, record => new InternetTimer(record.AsObject(), clock)))
            if (!_all.TryAdd(timer.Id, timer)) twice.Add(timer.Id);
        return twice;
    }
}
