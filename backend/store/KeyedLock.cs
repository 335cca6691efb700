namespace Draskel.Backend;

/// Whoever wants to change what somebody else is changing waits here, and not with one of the few connections: with those, a crowd around one player
/// would keep everybody from the database.
internal sealed class KeyedLock
{
    /// Whoever came last for each thing.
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
