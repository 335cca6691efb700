namespace QZServer.Server;

public sealed record ServerObjectMapping(string ServerKey, string Member, bool Uploadable);

/// For each class, the keys and the members that they fill.
public static class ServerObjectMappings
{
    static readonly Dictionary<Type, List<ServerObjectMapping>> all = [];

    public static IReadOnlyList<ServerObjectMapping> Of(Type type) => all[type];

    /// Returns true the first time, when the class still has to add its mappings.
    internal static bool Register(Type type) => all.TryAdd(type, []);
    internal static void Add(Type type, ServerObjectMapping mapping) => all[type].Add(mapping);
}
