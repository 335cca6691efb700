namespace Draskel.Engine;

/// <summary>Brings work of other threads into the frame. Tasks that were started in a frame go on in one.</summary>
public static class MainThread
{
    static readonly Lock gate = new();
    static readonly List<(long Frame, TaskCompletionSource Task)> nextFrame = [], waiting = [];
    static List<Action> posted = [], running = [];

    static int thread = Environment.CurrentManagedThreadId;

    /// <summary>Tasks that are started under it go on in frames. It is set in every frame.</summary>
    public static SynchronizationContext Context { get; } = new PostingContext();
    internal static bool IsCurrent => thread == Environment.CurrentManagedThreadId;

    /// <summary>Frames run on the thread that calls this.</summary>
    internal static void Enter() => thread = Environment.CurrentManagedThreadId;

    /// <summary>Runs early in the next frame. May be called from any thread.</summary>
    public static void Post(Action action)
    {
        lock (gate) posted.Add(action);
    }

    /// <summary>Ends early in the next frame.</summary>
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

    /// <summary>What is posted while this runs waits for the next frame.</summary>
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

    /// <summary>The calling thread is the engine's from now on, even before its first frame.</summary>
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
