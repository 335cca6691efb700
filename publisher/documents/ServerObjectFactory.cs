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
    public static ServerObjectDocument? CreateInstance(string objectType) => m_idFuncs.TryGetValue(objectType, out var make) ? make() : null;

    public static Type? TypeOf(string objectType) => m_idTypes.GetValueOrDefault(objectType);
}

public sealed record ServerObjectMapping(string ServerKey, string Member, bool Uploadable);

/// Which keys fill which members, by class.
public static class ServerObjectMappings
{
    static readonly Dictionary<Type, List<ServerObjectMapping>> all = [];

    public static IReadOnlyList<ServerObjectMapping> Of(Type type) => all[type];

    /// True the first time.
    internal static bool Register(Type type) => all.TryAdd(type, []);
    internal static void Add(Type type, ServerObjectMapping mapping) => all[type].Add(mapping);
}
