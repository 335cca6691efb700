namespace Draskel.Backend;

/// <summary>Makes changes of the same thing wait for each other, before they take one of the few database connections. Otherwise, a crowd around one player
/// would keep all others from the database.</summary>
internal sealed class KeyedLock
{
    /// <summary>The last change of each thing, for which the next one waits.</summary>
    private readonly Dictionary<string, Task> _last = [];

    public async Task<T> Await<T>(string[] keys, Func<Task<T>> work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        Task[] before;
        lock (_last)
        {
            before = [.. keys.Select(key => _last.GetValueOrDefault(key, Task.CompletedTask))];
            foreach (var key in keys) _last[key] = done.Task;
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
                foreach (var key in keys)
                    if (_last.GetValueOrDefault(key) == done.Task) _last.Remove(key);
            }
            done.SetResult();
        }
    }
}
