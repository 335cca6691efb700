namespace Draskel.Engine;

/// <summary>Keeps the routines that run, and lets each go on when its wait is over.</summary>
internal static class CoroutineRunner
{
    private static readonly List<Coroutine> All = [];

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
        All.Add(routine);
        owner.HasRoutines = true;
        return routine;
    }

    public static void StopAll(Component owner)
    {
        if (!owner.HasRoutines) return;
        owner.HasRoutines = false;
        for (int i = 0, count = All.Count; i < count; i++)
            if (All[i].Owner == owner) All[i].End();
    }

    public static void Step()
    {
        for (int i = 0, count = All.Count; i < count; i++) All[i].Step();

        // If a routine has just ended, the routines that wait for it go on in the same frame.
        bool hasMoved;
        do
        {
            hasMoved = false;
            for (int i = 0, count = All.Count; i < count; i++) hasMoved |= All[i].WaitsForDone && All[i].Step();
        }
        while (hasMoved);
        All.RemoveAll(static routine => routine.Done);
    }

    /// <summary>Runs the routines that wait for the end of the frame, until none is left: one of them may start another, whose work belongs in the same
    /// picture.</summary>
    public static void EndFrame()
    {
        bool hasMoved;
        do
        {
            hasMoved = false;
            for (int i = 0, count = All.Count; i < count; i++) hasMoved |= All[i].StepAtEndOfFrame();
            Hooks.StartPending();
            if (Layout.IsStale) Layout.Run();
        }
        while (hasMoved);
    }

    public static void Reset() => All.Clear();
}
