namespace Draskel.Client;

/// <summary>The player's countdowns.</summary>
public sealed class TimerManager : Manager<TimerManager>
{
    /// <summary>The clock of all countdowns. Automatic players that are faster than real time set another one before the game begins.</summary>
    public static TimeProvider Time { get; set; } = TimeProvider.System;

    /// <summary>All countdowns. The rules in <c>account</c> get this object, because they can't use the manager.</summary>
    public Timers Timers { get; } = new(Time);

    /// <summary>Whether the save's countdowns have been read.</summary>
    public bool IsInit { get; private set; }

    /// <summary>Creates a countdown. If there is one with this id already, it only gets the new duration. <c>id</c>: null for an id that is chosen
    /// here.</summary>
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
            IsInit = true;
        }, () => Timers.Unread.Count);
    }

    protected override void OnFrame() => Timers.Check();
}
