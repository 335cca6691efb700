using System.Data.Common;
using System.Diagnostics;

namespace Draskel.Backend;

internal static class Retry
{
    private static readonly TimeSpan LongEnough = TimeSpan.FromSeconds(10), Pause = TimeSpan.FromMilliseconds(200);

    public static Task Do(Func<Task> work) => Do(async () =>
    {
        await work();
        return true;
    });

    /// <summary>Tries again for some seconds if the database is away, or if other hosts haven't noticed yet that one has died.</summary>
    public static async Task<T> Do<T>(Func<Task<T>> work)
    {
        for (var clock = Stopwatch.StartNew(); ; await Task.Delay(Pause))
        {
            try { return await work(); }
            catch (Exception error) when ((Broadcast.IsLost(error) || error is DbException) && clock.Elapsed < LongEnough) { }
        }
    }
}
