namespace Draskel.Engine;

/// Brings work of other threads into the frame. Tasks that were started in a frame go on in one.
public static class MainThread
{
    static readonly Lock gate = new();
    static readonly List<(long Frame, TaskCompletionSource Task)> nextFrame = [], waiting = [];
    static List<Action> posted = [], running = [];

    static int thread = Environment.CurrentManagedThreadId;

    /// Tasks that are started under it go on in frames. It is set in every frame.
    public static SynchronizationContext Context { get; } = new PostingContext();
    internal static bool IsCurrent => thread == Environment.CurrentManagedThreadId;

    /// Frames run on the thread that calls this.
    internal static void Enter() => thread = Environment.CurrentManagedThreadId;

    /// Runs early in the next frame. May be called from any thread.
    public static void Post(Action action)
    {
        lock (gate) posted.Add(action);
    }

    /// Ends early in the next frame.
    public static Task NextFrame()
    {
        var task = new TaskCompletionSource();
        lock (gate) nextFrame.Add((Clock.Frame, task));
        return task.Task;
    }

    /// For a task that nobody awaits: its failure is logged under this name.
    public static void Forget(Task task, string what)
    {
        if (!task.IsCompletedSuccessfully) _ = Watch(task, what);
    }

    /// What is posted while this runs waits for the next frame.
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

    /// The calling thread is the engine's from now on, even before its first frame.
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
