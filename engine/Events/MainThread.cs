namespace Draskel.Engine;

/// <summary>Runs work of other threads within a frame. Tasks that start in a frame also go on in a frame.</summary>
public static class MainThread
{
    static readonly Lock gate = new();
    static readonly List<(long Frame, TaskCompletionSource Task)> nextFrame = [], waiting = [];
    static List<Action> posted = [], running = [];

    static int thread = Environment.CurrentManagedThreadId;

    /// <summary>Tasks that start while this context is set go on within frames. <c>Engine.Frame</c> sets it during each frame.</summary>
    public static SynchronizationContext Context { get; } = new PostingContext();
    internal static bool IsCurrent => thread == Environment.CurrentManagedThreadId;

    /// <summary>Makes the calling thread the one on which frames run.</summary>
    internal static void Enter() => thread = Environment.CurrentManagedThreadId;

    /// <summary>Runs <c>action</c> early in this frame or the next one, on the thread that runs the frames. Can be called from any thread.</summary>
    public static void Post(Action action)
    {
        lock (gate) posted.Add(action);
    }

    /// <summary>Returns a task that ends early in the next frame.</summary>
    public static Task NextFrame()
    {
        var task = new TaskCompletionSource();
        lock (gate) nextFrame.Add((Clock.Frame, task));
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
        lock (gate)
        {
            (posted, running) = (running, posted);
            waiting.AddRange(nextFrame);
            nextFrame.Clear();
        }
        foreach (var action in running)
            try { action(); }
            catch (Exception e) { Log.Exception(e); }
        running.Clear();
        EndWaits();
    }

    /// <summary>Drops all actions and tasks that wait for a frame. From now on, the calling thread counts as the one that runs the frames, even before the
    /// first frame.</summary>
    internal static void Reset()
    {
        Enter();
        lock (gate)
        {
            posted.Clear();
            nextFrame.Clear();
            waiting.Clear();
        }
    }

    static void EndWaits()
    {
        for (var i = 0; i < waiting.Count; i++)
        {
            if (waiting[i].Frame == Clock.Frame) continue;
            var task = waiting[i].Task;
            waiting.RemoveAt(i--);
            task.SetResult();
        }
    }

    static async Task Watch(Task task, string what)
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

    sealed class PostingContext : SynchronizationContext
    {
        public override void Post(SendOrPostCallback d, object? state) => MainThread.Post(() => d(state));
        public override void Send(SendOrPostCallback d, object? state) =>
            throw new NotSupportedException("Post it: a frame waits for nobody.");
    }
}
