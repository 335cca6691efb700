using QZServer.Requests;

namespace QZServer.Server;

/// <summary>Creates documents by their id. If several classes are registered for an id, the first one counts.</summary>
public static class ServerObjectFactory
{
    private static readonly Dictionary<string, Func<ServerObjectDocument>> IdFuncs = [];
    private static readonly Dictionary<string, Type> IdTypes = [];

    public static void RegisterType<T>(string objectType) where T : ServerObjectDocument, new()
    {
        if (!IdFuncs.TryAdd(objectType, () => new T())) return;
        IdTypes.Add(objectType, typeof(T));

        // Creates one object now, since the first object of a class registers the class's mappings.
        CreateInstance(objectType);
    }

    /// <summary>Null: no class is registered for this id.</summary>
    public static ServerObjectDocument? CreateInstance(string objectType) => IdFuncs.GetValueOrDefault(objectType)?.Invoke();

    public static Type? TypeOf(string objectType) => IdTypes.GetValueOrDefault(objectType);
}
