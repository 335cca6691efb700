namespace Draskel.Tests;

/// What a piece of work leaves for the garbage collector.
static class Garbage
{
    /// The least of several rounds: a collection that other tests cause counts as up to 8 KB here.
    public static long Of(Action work)
    {
        var least = long.MaxValue;
        for (var round = 0; round < 5 && least > 0; round++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            work();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
