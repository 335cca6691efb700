namespace QZServer.Server;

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
