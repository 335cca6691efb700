namespace Draskel.Engine;

/// <summary>Keeps the routines that run, and lets each go on when its wait is over.</summary>
static class CoroutineRunner
{
    static readonly List<Coroutine> all = [];

    public static Coroutine Start(Component owner, IEnumerator<Wait> steps)
    {
        var routine = new Coroutine(owner, steps);
        if (owner.IsDead || !owner.Node.ActiveInTree)
        {
            routine.End();
            return routine;
        }
        routine.Move();
        if (routine.Done) return routine;
        all.Add(routine);
        owner.HasRoutines = true;
        return routine;
    }

    public static void StopAll(Component owner)
    {
        if (!owner.HasRoutines) return;
        owner.HasRoutines = false;
        for (int i = 0, count = all.Count; i < count; i++)
            if (all[i].Owner == owner) all[i].End();
    }

    public static void Step()
    {
        for (int i = 0, count = all.Count; i < count; i++) all[i].Step();

        // If a routine has just ended, the routines that wait for it go on in the same frame.
        bool hasMoved;
        do
        {
            hasMoved = false;
            for (int i = 0, count = all.Count; i < count; i++) hasMoved |= all[i].WaitsForDone && all[i].Step();
        }
        while (hasMoved);
        all.RemoveAll(static routine => routine.Done);
    }

    /// <summary>Runs the routines that wait for the end of the frame, until none is left: one of them may start another, whose work belongs in the same
    /// picture.</summary>
    public static void EndFrame()
    {
        bool hasMoved;
        do
        {
            hasMoved = false;
            for (int i = 0, count = all.Count; i < count; i++) hasMoved |= all[i].StepAtEndOfFrame();
            Hooks.StartPending();
            if (Layout.IsStale) Layout.Run();
        }
        while (hasMoved);
    }

    public static void Reset() => all.Clear();
}
