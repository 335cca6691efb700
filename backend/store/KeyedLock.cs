namespace Draskel.Backend;

/// Makes changes of the same thing wait for each other, before they take one of the few database connections. Otherwise, a crowd around one player
/// would keep all others from the database.
internal sealed class KeyedLock
{
    /// The last change of each thing, for which the next one waits.
    private readonly Dictionary<string, Task> _last = [];

    public async Task<T> Await<T>(string[] things, Func<Task<T>> work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task[] before;
        lock (_last)
        {
            before = [.. things.Select(thing => _last.GetValueOrDefault(thing, Task.CompletedTask))];
            foreach (var thing in things) _last[thing] = done.Task;
        }

        try
        {
            await Task.WhenAll(before);
            return await work();
        }
        finally
        {
            lock (_last)
            {
                foreach (var thing in things)
                    if (_last.GetValueOrDefault(thing) == done.Task) _last.Remove(thing);
            }
            done.SetResult();
        }
    }
}
