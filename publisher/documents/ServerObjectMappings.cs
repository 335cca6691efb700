namespace QZServer.Server;

public sealed record ServerObjectMapping(string ServerKey, string Member, bool Uploadable);

/// <summary>Stores which JSON key fills which member, for each class of server objects.</summary>
public static class ServerObjectMappings
{
    private static readonly Dictionary<Type, List<ServerObjectMapping>> All = [];

    public static IReadOnlyList<ServerObjectMapping> Of(Type type) => All[type];

    /// <summary>Returns true the first time, when the class still has to add its mappings.</summary>
    internal static bool Register(Type type) => All.TryAdd(type, []);
    internal static void Add(Type type, ServerObjectMapping mapping) => All[type].Add(mapping);
}
