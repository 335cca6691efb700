namespace Draskel.Client;

/// The player's countdowns.
public sealed class TimerManager : Manager<TimerManager>
{
    /// This machine's. Whoever plays faster than time hands in another one, before the game begins.
    public static TimeProvider Time { get; set; } = TimeProvider.System;

    /// For rules that need some: they take these and never ask for the manager.
    public Timers Timers { get; } = new(Time);

    /// The save's timers are there.
    public bool isInit { get; private set; }

    /// One that exists only gets the new duration. Without an id it gets one.
    public static InternetTimer CreateInternetTimer(TimeSpan duration, string? id = null) => Instance!.Timers.Create(duration, id);
    public static InternetTimer? GetInternetTimer(string id) => Instance!.Timers.Find(id);
    public static bool TryGetInternetTimer(string id, out InternetTimer? timer) => (timer = GetInternetTimer(id)) != null;
    public static bool TimerExist(string? id) => id != null && GetInternetTimer(id) != null;

    public static void RemoveInternetTimer(string id)
    {
        if (!Instance!.Timers.Remove(id)) Log.Error($"NO Timer with id {id} exists");
    }

    public static void CleanAllTimers() => Instance!.Timers.Clear();
    public static void CleanAllTimersNoGoing() => Instance!.Timers.ClearIdle();

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "ListTimers", Timers.ToSave, saved =>
        {
            foreach (var id in Timers.FromSave(saved)) Log.Error($"Already Timer with id {id}");
            isInit = true;
        }, () => Timers.Unread.Count);
    }

    protected override void OnFrame() => Timers.Check();
}
