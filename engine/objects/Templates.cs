using System.Reflection;

namespace Draskel.Engine;

/// <summary>Marks a static method without parameters that builds a node tree.</summary>
[AttributeUsage(AttributeTargets.Method)]
public class TemplateAttribute(string name) : FoundByScanAttribute
{
    public string Name => name;
}

/// <summary>Marks a static method without parameters that builds a scene. The children of the node that it returns become the scene's roots.</summary>
public sealed class SceneAttribute(string name) : TemplateAttribute(name);

/// <summary>Marks a static method that returns many templates at once, as pairs of a name and a function: for instance, one view for each item.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TemplatesAttribute : FoundByScanAttribute;

/// <summary>Marks a static method that does slow work before a scene is built. It runs on another thread and may not touch nodes.</summary>
[AttributeUsage(AttributeTargets.Method, AllowMultiple = true)]
public sealed class PreparesAttribute(string scene) : FoundByScanAttribute
{
    public string Scene => scene;
}

/// <summary>Finds the marked methods that build templates or prepare scenes.</summary>
internal static class TemplateRegistry
{
    private static readonly Lazy<Dictionary<string, Func<Node>>> Single = new(() => FindBuilders(withFamilies: false));
    private static readonly Lazy<Dictionary<string, Func<Node>>> AllBuilders = new(() => FindBuilders(withFamilies: true));

    public static IReadOnlyDictionary<string, Func<Node>> Builders => AllBuilders.Value;

    /// <summary>Methods with [Templates] are asked last: they read designers' data, for which the first screen mustn't wait.</summary>
    public static Func<Node>? Find(string name) => Single.Value.GetValueOrDefault(name) ?? Builders.GetValueOrDefault(name);

    public static IReadOnlyList<Action> Preparations(string scene) =>
        [.. AssemblyScan.Marked.Where(method => method.GetCustomAttributes<PreparesAttribute>().Any(mark => mark.Scene == scene))
            .Select(method => method.CreateDelegate<Action>())];

    private static Dictionary<string, Func<Node>> FindBuilders(bool withFamilies)
    {
        var found = new Dictionary<string, Func<Node>>();
        foreach (var method in AssemblyScan.Marked)
        {
            if (method.GetCustomAttribute<TemplateAttribute>() is { } mark) Add(mark.Name, method.CreateDelegate<Func<Node>>());
            if (!withFamilies || !method.IsDefined(typeof(TemplatesAttribute))) continue;
            foreach (var (name, build) in method.CreateDelegate<Func<IEnumerable<(string, Func<Node>)>>>()()) Add(name, build);
        }
        return found;

        void Add(string name, Func<Node> build)
        {
            if (!found.TryAdd(name, build))
                throw new InvalidOperationException($"Two templates are called \"{name}\": {Place(found[name])} and {Place(build)}.");
        }

        static string Place(Func<Node> build) => $"{build.Method.DeclaringType}.{build.Method.Name}";
    }
}
