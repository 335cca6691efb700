using System.Globalization;
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>A countdown that goes on while the game is closed, by the clock that it is given.</summary>
public sealed class InternetTimer
{
    public enum StateTimer { noStarted = 0, onGoing = 1, pause = 2, end = 3 }

    private readonly TimeProvider clock;

    public DateTimeOffset _startTime;
    public TimeSpan _durationTotal;

    public InternetTimer(TimeSpan duration, string id, TimeProvider clock) => (_durationTotal, ID, this.clock) = (duration, id, clock);

    public InternetTimer(JsonObject saved, TimeProvider clock)
    {
        this.clock = clock;
        FromSave(saved);
    }

    public event Action? OnTimerStart;
    public event Action? OnTimerEnd;

    public string ID { get; private set; } = "";
    public StateTimer State { get; private set; }
    public bool Expired => State == StateTimer.end;

    /// <summary>Below zero: the time is up, and the next check ends the timer. While it doesn't run: the whole duration.</summary>
    public TimeSpan RemainingTime => State == StateTimer.onGoing ? _startTime + _durationTotal - clock.GetLocalNow() : _durationTotal;

    public TimeSpan GetTimer() => RemainingTime;
    public void SetDuration(TimeSpan span) => _durationTotal = span;

    public void StartTimer()
    {
        _startTime = clock.GetLocalNow();
        State = StateTimer.onGoing;
        OnTimerStart?.Invoke();
    }

    public void EndTimer()
    {
        State = StateTimer.end;
        OnTimerEnd?.Invoke();
    }

    public void CheckTimer()
    {
        if (State != StateTimer.onGoing) return;

        // The player has set his clock back since the start, perhaps by years: the timer takes its whole time from now on, and no more.
        // If it ended here, players could earn by setting their clocks back.
        var now = clock.GetLocalNow();
        if (_startTime > now) _startTime = now;

        // Compares instants, not local times: a change to summer time moves no timer.
        if (_startTime + _durationTotal < now) EndTimer();
    }

    public JsonObject ToSave() => new()
    {
        ["ID"] = ID, ["state"] = (int)State, ["StartTime"] = _startTime.ToString("O", CultureInfo.InvariantCulture),
        ["Duration"] = _durationTotal.ToString("c", CultureInfo.InvariantCulture),
    };

    public void FromSave(JsonObject saved)
    {
        ID = (string?)saved["ID"] ?? throw new FormatException("a timer without an id");
        State = (StateTimer)((int?)saved["state"] ?? 0);
        _startTime = DateTimeOffset.Parse((string?)saved["StartTime"] ?? "", CultureInfo.InvariantCulture);
        _durationTotal = TimeSpan.Parse((string?)saved["Duration"] ?? "", CultureInfo.InvariantCulture);
    }
}
