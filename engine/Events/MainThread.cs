namespace Draskel.Engine;

/// Brings work of other threads into the frame.
public static class MainThread
{
    /// Runs early in the next frame. May be called from any thread.
    public static void Post(Action action) { }
    public static Task NextFrame() => Task.CompletedTask;

    /// For a task that nobody awaits: its failure is logged under this name.
    public static void Forget(Task task, string what) { }

    internal static void RunPosted() { }
}
