namespace Draskel.Engine;

/// <summary>A temporary list. Lists are reused, so that switching things on and off leaves no garbage.</summary>
internal readonly struct PooledList<T> : IDisposable
{
    private static readonly Stack<List<T>> Free = [];

    public readonly List<T> Items;

    private PooledList(List<T> items) => Items = items;

    public static PooledList<T> Take() => new(Free.TryPop(out var list) ? list : []);

    public void Dispose()
    {
        Items.Clear();
        Free.Push(Items);
    }
}
