namespace Draskel.Tests;

/// <summary>Measures how many bytes a piece of work allocates.</summary>
internal static class Garbage
{
    /// <summary>How many bytes <c>work</c> allocates: the least of several rounds, because a garbage collection that other tests cause adds up to 8 KB to a
    /// round.</summary>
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
