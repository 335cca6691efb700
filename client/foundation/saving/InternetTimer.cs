using System.Globalization;
using System.Text.Json.Nodes;

namespace Draskel.Client;

/// A countdown that goes on while the game is closed, by the clock of this machine.
public sealed class InternetTimer
{
    public enum StateTimer { noStarted = 0, onGoing = 1, pause = 2, end = 3 }

    public DateTimeOffset _startTime;
    public TimeSpan _durationTotal;

    public InternetTimer(TimeSpan duration, string id) => (_durationTotal, ID) = (duration, id);
    public InternetTimer(JsonObject saved) => FromSave(saved);

    public string ID { get; private set; } = "";
    public StateTimer State { get; private set; }
    public bool Expired => State == StateTimer.end;
    public Notice OnTimerStart { get; } = new();
    public Notice OnTimerEnd { get; } = new();

    /// Below zero until the next check; the whole duration while it doesn't run.
    public TimeSpan RemainingTime => State == StateTimer.onGoing ? _startTime + _durationTotal - DateTimeOffset.Now : _durationTotal;

    public TimeSpan GetTimer() => RemainingTime;
    public void SetDuration(TimeSpan span) => _durationTotal = span;

    public void StartTimer()
    {
        (_startTime, State) = (DateTimeOffset.Now, StateTimer.onGoing);
        OnTimerStart.Raise();
    }

    public void EndTimer()
    {
        State = StateTimer.end;
        OnTimerEnd.Raise();
    }

    public void CheckTimer()
    {
        // Instants, not the time on the wall: a change to summer time moves no timer.
        if (State == StateTimer.onGoing && _startTime + _durationTotal < DateTimeOffset.Now) EndTimer();
    }

    public JsonObject ToSave() => new()
    {
        ["ID"] = ID, ["state"] = (int)State, ["StartTime"] = _startTime.ToString("O", CultureInfo.InvariantCulture),
        ["Duration"] = _durationTotal.ToString("c", CultureInfo.InvariantCulture),
    };

    public void FromSave(JsonObject saved)
    {
        ID = (string?)saved["ID"] ?? "";
        State = (StateTimer)((int?)saved["state"] ?? 0);
        _startTime = DateTimeOffset.Parse((string?)saved["StartTime"] ?? "", CultureInfo.InvariantCulture);
        _durationTotal = TimeSpan.Parse((string?)saved["Duration"] ?? "", CultureInfo.InvariantCulture);
    }
}
