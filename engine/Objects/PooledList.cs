namespace Draskel.Engine;

/// <summary>A temporary list. Lists are reused, so that switching things on and off leaves no garbage.</summary>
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
