namespace Draskel.Engine;

/// <summary>Steps that are spread over frames. Ends when its node is deactivated or destroyed.</summary>
public sealed class Coroutine
{
    readonly IEnumerator<Wait> steps;
    Wait wait;
    double waitingSince;
    long waitingFrame, lastEndOfFrame = -1;
    bool isMoving;

    internal Coroutine(Component owner, IEnumerator<Wait> steps) => (Owner, this.steps) = (owner, steps);

    /// <summary>Whether it came to its end or was stopped.</summary>
    public bool Done { get; private set; }

    internal Component Owner { get; }
    internal bool WaitsForDone => !Done && wait is { What: Wait.Kind.For, Routine.Done: true };

    internal void End()
    {
        if (Done) return;
        Done = true;
        if (!isMoving) LetGo();
    }

    /// <summary>Runs the next step if the routine has waited long enough, and returns whether it did. For routines that wait for the end of a frame there is
    /// <c>StepAtEndOfFrame</c>.</summary>
    internal bool Step()
    {
        if (!Done && wait.What == Wait.Kind.Seconds && RaidPause.Holds(Owner)) waitingSince += Clock.Delta;
        if (Done || !IsDue()) return false;
        Move();
        return true;
    }

    internal bool StepAtEndOfFrame()
    {
        if (Done || wait.What != Wait.Kind.EndOfFrame || lastEndOfFrame == Clock.Frame) return false;
        lastEndOfFrame = Clock.Frame;
        Move();
        return true;
    }

    internal void Move()
    {
        isMoving = true;
        try
        {
            if (steps.MoveNext()) WaitFor(steps.Current);
            else Done = true;
        }
        catch (Exception e)
        {
            Done = true;
            Log.Exception(e, Owner.Node);
        }
        isMoving = false;
        if (Done) LetGo();
    }

    void WaitFor(Wait next)
    {
        wait = next;
        waitingSince = Clock.Now;
        waitingFrame = Clock.Frame;
    }

    bool IsDue() => wait.What switch
    {
        Wait.Kind.Frame => Clock.Frame > waitingFrame,
        Wait.Kind.Seconds => Clock.Frame > waitingFrame && Clock.Now >= waitingSince + wait.Length,
        Wait.Kind.Until => IsTrue(wait.Condition!),
        Wait.Kind.For => wait.Routine!.Done,
        _ => false,
    };

    bool IsTrue(Func<bool> condition)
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
    void LetGo()
    {
        try { steps.Dispose(); }
        catch (Exception e) { Log.Exception(e, Owner.Node); }
    }
}
