namespace Draskel.Publisher;

public static class ListExtensions
{
    /// <summary>Whether the list holds this very object, and not only one that equals it. Call it as <c>ListExtensions.Contains</c>, since lists have a
    /// <c>Contains</c> of their own.</summary>
    public static bool Contains<T>(IReadOnlyList<T>? list, T element) where T : class
    {
        for (var i = 0; i < (list?.Count ?? 0); i++)
            if (ReferenceEquals(list![i], element)) return true;
        return false;
    }
}
