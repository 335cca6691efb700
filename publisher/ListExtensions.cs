namespace Draskel.Publisher;

public static class ListExtensions
{
    /// Whether this very object is in the list, not one that equals it. Call it as `ListExtensions.Contains`, since lists have a `Contains` of their own.
    public static bool Contains<T>(IReadOnlyList<T>? list, T element) where T : class
    {
        for (var i = 0; i < (list?.Count ?? 0); i++)
            if (ReferenceEquals(list![i], element)) return true;
        return false;
    }
}
