using System.Globalization;
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A countdown that goes on while the game is closed, by the clock that it is given.</summary>
public sealed class InternetTimer
{
    public enum StateTimer { NoStarted = 0, OnGoing = 1, Pause = 2, End = 3 }

    /// <summary>If the clock moves further between two checks, it was set, or the machine has slept.</summary>
    private static readonly TimeSpan Jump = TimeSpan.FromMinutes(1);

    private readonly TimeProvider _clock;

    private DateTimeOffset _checkedAt;

    /// <summary>When the timer really started, if the clock has since been set back to before that. Null: <c>StartTime</c> is right.</summary>
    private DateTimeOffset? _firstStart;

    public DateTimeOffset StartTime;
    public TimeSpan DurationTotal;

    public InternetTimer(TimeSpan duration, string id, TimeProvider clock) => (DurationTotal, Id, _clock) = (duration, id, clock);

    public InternetTimer(JsonObject saved, TimeProvider clock)
    {
        _clock = clock;
        FromSave(saved);
    }

    public event Action? OnTimerStart;
    public event Action? OnTimerEnd;

    public string Id { get; private set; } = "";
    public StateTimer State { get; private set; }
    public bool Expired => State == StateTimer.End;

    /// <summary>Below zero: the time is up, and the next check ends the timer. While it doesn't run: the whole duration.</summary>
    public TimeSpan RemainingTime => State == StateTimer.OnGoing ? StartTime + DurationTotal - _clock.GetLocalNow() : DurationTotal;

    public TimeSpan GetTimer() => RemainingTime;
    public void SetDuration(TimeSpan span) => DurationTotal = span;

    public void StartTimer()
    {
        StartTime = _clock.GetLocalNow();
        _firstStart = null;
        State = StateTimer.OnGoing;
        OnTimerStart?.Invoke();
    }

    public void EndTimer()
    {
        State = StateTimer.End;
        OnTimerEnd?.Invoke();
    }

    public void CheckTimer()
    {
        if (State != StateTimer.OnGoing) return;

        // The player has set his clock back since the start, perhaps by years: the timer takes its whole time from now on, and no more.
        // If it ended here, players could earn by setting their clocks back.
        var now = _clock.GetLocalNow();
        if (StartTime > now)
        {
            _firstStart ??= StartTime;
            StartTime = now;
        }
        else if (_firstStart <= now)
        {
            // Some machines begin with a date of years ago, until a time service corrects it. Without the first start, all timers would end then.
            if (now - _checkedAt > Jump) StartTime = _firstStart.Value;
            _firstStart = null;
        }

        _checkedAt = now;

        // Compares instants, not local times: a change to summer time moves no timer.
        if (StartTime + DurationTotal < now) EndTimer();
    }

    public JsonObject ToSave() => new()
    {
        ["ID"] = Id, ["state"] = (int)State, ["StartTime"] = StartTime.ToString("O", CultureInfo.InvariantCulture),
        ["Duration"] = DurationTotal.ToString("c", CultureInfo.InvariantCulture),
    };

    public void FromSave(JsonObject saved)
    {
        Id = (string?)saved["ID"] ?? throw new FormatException("a timer without an id");
        State = (StateTimer)((int?)saved["state"] ?? 0);
        StartTime = DateTimeOffset.Parse((string?)saved["StartTime"] ?? "", CultureInfo.InvariantCulture);
        DurationTotal = TimeSpan.Parse((string?)saved["Duration"] ?? "", CultureInfo.InvariantCulture);
    }
}
