namespace Draskel.Engine;

/// <summary>Runs work of other threads within a frame. Tasks that start in a frame also go on in a frame.</summary>
public static class MainThread
{
    private static readonly Lock Gate = new();
    private static readonly List<(long Frame, TaskCompletionSource Task)> WaitingTasks = [], Waiting = [];
    private static List<Action> _posted = [], _running = [];

    private static int _thread = Environment.CurrentManagedThreadId;

    /// <summary>Tasks that start while this context is set go on within frames. <c>Engine.Frame</c> sets it during each frame.</summary>
    public static SynchronizationContext Context { get; } = new PostingContext();
    internal static bool IsCurrent => _thread == Environment.CurrentManagedThreadId;

    /// <summary>Makes the calling thread the one on which frames run.</summary>
    internal static void Enter() => _thread = Environment.CurrentManagedThreadId;

    /// <summary>Runs <c>action</c> early in this frame or the next one, on the thread that runs the frames. Can be called from any thread.</summary>
    public static void Post(Action action)
    {
        lock (Gate) _posted.Add(action);
    }

    /// <summary>Returns a task that ends early in the next frame.</summary>
    public static Task NextFrame()
    {
        var task = new TaskCompletionSource();
        lock (Gate) WaitingTasks.Add((Clock.Frame, task));
        return task.Task;
    }

    /// <summary>For a task that nobody awaits: its failure is logged under this name.</summary>
    public static void Forget(Task task, string what)
    {
        if (!task.IsCompletedSuccessfully) _ = Watch(task, what);
    }

    /// <summary>Runs all actions that have been posted. An action that is posted while this runs waits for the next frame.</summary>
    internal static void RunPosted()
    {
        lock (Gate)
        {
            (_posted, _running) = (_running, _posted);
            Waiting.AddRange(WaitingTasks);
            WaitingTasks.Clear();
        }
        foreach (var action in _running)
            try { action(); }
            catch (Exception e) { Log.Exception(e); }
        _running.Clear();
        EndWaits();
    }

    /// <summary>Drops all actions and tasks that wait for a frame. From now on, the calling thread counts as the one that runs the frames, even before the
    /// first frame.</summary>
    internal static void Reset()
    {
        Enter();
        lock (Gate)
        {
            _posted.Clear();
            WaitingTasks.Clear();
            Waiting.Clear();
        }
    }

    private static void EndWaits()
    {
        for (var i = 0; i < Waiting.Count; i++)
        {
            if (Waiting[i].Frame == Clock.Frame) continue;
            var task = Waiting[i].Task;
            Waiting.RemoveAt(i--);
            task.SetResult();
        }
    }

    private static async Task Watch(Task task, string what)
    {
        try
        {
            await task;
        }
        catch (OperationCanceledException) { }
        catch (Exception e)
        {
            Log.Exception(new($"{what}: {e.Message}", e));
        }
    }

    private sealed class PostingContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) => MainThread.Post(() => d(state));
        public override void Send(SendOrPostCallback d, object? state) =>
            throw new NotSupportedException("Post it: a frame waits for nobody.");
    }
}
