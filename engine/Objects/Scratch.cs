namespace Draskel.Engine;

/// A list for one moment, used again by the next who needs one, so that switching things on and off leaves no garbage.
readonly struct Scratch<T> : IDisposable
{
    static readonly Stack<List<T>> free = [];

    public readonly List<T> Items;

    Scratch(List<T> items) => Items = items;

    public static Scratch<T> Take() => new(free.TryPop(out var list) ? list : []);

    public void Dispose()
    {
        Items.Clear();
        free.Push(Items);
    }
}
