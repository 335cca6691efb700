using QZServer.Requests;

namespace QZServer.Server;

/// <summary>Creates documents by their id. If several classes are registered for an id, the first one counts.</summary>
public static class ServerObjectFactory
{
    static readonly Dictionary<string, Func<ServerObjectDocument>> m_idFuncs = [];
    static readonly Dictionary<string, Type> m_idTypes = [];

    public static void RegisterType<T>(string objectType) where T : ServerObjectDocument, new()
    {
        if (!m_idFuncs.TryAdd(objectType, () => new T())) return;
        m_idTypes.Add(objectType, typeof(T));

        // Creates one object now, since the first object of a class registers the class's mappings.
        CreateInstance(objectType);
    }

    /// <summary>Null: no class is registered for this id.</summary>
    public static ServerObjectDocument? CreateInstance(string objectType) => m_idFuncs.GetValueOrDefault(objectType)?.Invoke();

    public static Type? TypeOf(string objectType) => m_idTypes.GetValueOrDefault(objectType);
}
