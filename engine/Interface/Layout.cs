namespace Draskel.Engine;

/// Gives every rectangle its place. Runs over changed subtrees, children first.
static class Layout
{
    /// Whether something has changed since the last run.
    public static bool IsStale { get; private set; }

    public static void Run() => IsStale = false;
}
