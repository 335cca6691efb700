namespace Draskel.Engine;

/// <summary>Steps that are spread over frames. Ends when its node is deactivated or destroyed.</summary>
public sealed class Coroutine
{
    private readonly IEnumerator<Wait> _steps;
    private Wait _wait;
    private double _waitingSince;
    private long _waitingFrame, _lastEndOfFrame = -1;
    private bool _isMoving;

    internal Coroutine(Component owner, IEnumerator<Wait> steps) => (Owner, _steps) = (owner, steps);

    /// <summary>Whether it came to its end or was stopped.</summary>
    public bool Done { get; private set; }

    internal Component Owner { get; }
    internal bool WaitsForDone => !Done && _wait is { What: Wait.Kind.For, Routine.Done: true };

    internal void End()
    {
        if (Done) return;
        Done = true;
        if (!_isMoving) LetGo();
    }

    /// <summary>Runs the next step if the routine has waited long enough, and returns whether it did. For routines that wait for the end of a frame there is
    /// <c>StepAtEndOfFrame</c>.</summary>
    internal bool Step()
    {
        if (!Done && _wait.What == Wait.Kind.Seconds && RaidPause.Holds(Owner)) _waitingSince += Clock.Delta;
        if (Done || !IsDue()) return false;
        Move();
        return true;
    }

    internal bool StepAtEndOfFrame()
    {
        if (Done || _wait.What != Wait.Kind.EndOfFrame || _lastEndOfFrame == Clock.Frame) return false;
        _lastEndOfFrame = Clock.Frame;
        Move();
        return true;
    }

    internal void Move()
    {
        _isMoving = true;
        try
        {
            if (_steps.MoveNext()) WaitFor(_steps.Current);
            else Done = true;
        }
        catch (Exception e)
        {
            Done = true;
            Log.Exception(e, Owner.Node);
        }
        _isMoving = false;
        if (Done) LetGo();
    }

    private void WaitFor(Wait next)
    {
        _wait = next;
        _waitingSince = Clock.Now;
        _waitingFrame = Clock.Frame;
    }

    private bool IsDue() => _wait.What switch
    {
        Wait.Kind.Frame => Clock.Frame > _waitingFrame,
        Wait.Kind.Seconds => Clock.Frame > _waitingFrame && Clock.Now >= _waitingSince + _wait.Length,
        Wait.Kind.Until => IsTrue(_wait.Condition!),
        Wait.Kind.For => _wait.Routine!.Done,
        _ => false,
    };

    private bool IsTrue(Func<bool> condition)
    {
        try
        {
            return condition();
        }
        catch (Exception e)
        {
            Log.Exception(e, Owner.Node);
            End();
            return false;
        }
    }

    /// <summary>Runs the <c>finally</c> blocks that its steps are in.</summary>
    private void LetGo()
    {
        try { _steps.Dispose(); }
        catch (Exception e) { Log.Exception(e, Owner.Node); }
    }
}
