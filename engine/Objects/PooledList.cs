namespace Draskel.Engine;

/// A list for one moment, used again by the next who needs one, so that switching things on and off leaves no garbage.
readonly struct PooledList<T> : IDisposable
{
    static readonly Stack<List<T>> free = [];

    public readonly List<T> Items;

    PooledList(List<T> items) => Items = items;

    public static PooledList<T> Take() => new(free.TryPop(out var list) ? list : []);

    public void Dispose()
    {
        Items.Clear();
        free.Push(Items);
    }
}
