using QZServer.Requests;

namespace QZServer.Server;

/// Makes documents by their id. The first class that is registered for an id stays.
public static class ServerObjectFactory
{
    static readonly Dictionary<string, Func<ServerObjectDocument>> m_idFuncs = [];
    static readonly Dictionary<string, Type> m_idTypes = [];

    public static void RegisterType<T>(string objectType) where T : ServerObjectDocument, new()
    {
        if (!m_idFuncs.TryAdd(objectType, () => new T())) return;
        m_idTypes.Add(objectType, typeof(T));

        // The first of its class builds the mappings.
        CreateInstance(objectType);
    }

    /// None for an id that nobody registered.
    public static ServerObjectDocument? CreateInstance(string objectType) => m_idFuncs.GetValueOrDefault(objectType)?.Invoke();

    public static Type? TypeOf(string objectType) => m_idTypes.GetValueOrDefault(objectType);
}
