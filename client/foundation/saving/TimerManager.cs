using System.Text.Json.Nodes;

namespace Draskel.Client;

/// All countdowns by their ids.
public sealed class TimerManager : Manager<TimerManager>
{
    readonly UnreadRecords unread = new();
    readonly List<InternetTimer> checking = [];
    Dictionary<string, InternetTimer> _timers = [];

    /// The save's timers are there.
    public bool isInit { get; private set; }

    /// One that exists only gets the new duration. Without an id it gets one.
    public static InternetTimer CreateInternetTimer(TimeSpan duration, string? id = null)
    {
        if (string.IsNullOrEmpty(id)) id = Guid.NewGuid().ToString();
        if (TryGetInternetTimer(id, out var timer)) timer!.SetDuration(duration);
        else Instance!._timers.Add(id, timer = new(duration, id));
        return timer!;
    }

    public static InternetTimer? GetInternetTimer(string id) => Instance!._timers.GetValueOrDefault(id);
    public static bool TryGetInternetTimer(string id, out InternetTimer? timer) => Instance!._timers.TryGetValue(id, out timer);
    public static bool TimerExist(string? id) => id != null && Instance!._timers.ContainsKey(id);

    public static void RemoveInternetTimer(string id)
    {
        if (!Instance!._timers.Remove(id)) Log.Error($"NO Timer with id {id} exists");
    }

    public static void CleanAllTimers() => Instance!._timers.Clear();

    public static void CleanAllTimersNoGoing()
    {
        foreach (var (id, timer) in Instance!._timers)
            if (timer.State != InternetTimer.StateTimer.onGoing) Instance._timers.Remove(id);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "ListTimers", () => unread.WriteAll(_timers.Values.Select(timer => timer.ToSave())), Read, unread);
    }

    /// Handlers may add and remove timers.
    protected override void OnFrame()
    {
        checking.AddRange(_timers.Values);
        foreach (var timer in checking) timer.CheckTimer();
        checking.Clear();
    }

    void Read(JsonNode? saved)
    {
        _timers = [];
        unread.Clear();
        foreach (var timer in unread.ReadAll(saved, static record => new InternetTimer(record.AsObject())))
            if (!_timers.TryAdd(timer.ID, timer)) Log.Error($"Already Timer with id {timer.ID}");
        isInit = true;
    }
}
