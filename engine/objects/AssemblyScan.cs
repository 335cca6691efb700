using System.Reflection;

namespace Draskel.Engine;

/// <summary>Marks a static method that is found without being listed anywhere.</summary>
[AttributeUsage(AttributeTargets.Method)]
public abstract class FoundByScanAttribute : Attribute;

/// <summary>Finds types and marked methods in the program and in all our assemblies that it uses, so that they needn't be listed anywhere.</summary>
internal static class AssemblyScan
{
    private const BindingFlags OwnStatic = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    public static IReadOnlyList<Type> Types => AllTypes.Value;

    /// <summary>All static methods with a mark. Looking through the program takes long, so it is done once for all marks.</summary>
    public static IReadOnlyList<MethodInfo> Marked => AllMarked.Value;

    private static readonly Lazy<Type[]> AllTypes = new(() => [.. Assemblies().Where(UsesEngine).SelectMany(assembly => assembly.GetTypes())]);

    private static readonly Lazy<MethodInfo[]> AllMarked = new(() =>
        [.. Types.SelectMany(type => type.GetMethods(OwnStatic)).Where(method => method.IsDefined(typeof(FoundByScanAttribute)))]);

    private static List<Assembly> Assemblies()
    {
        var found = new List<Assembly> { typeof(AssemblyScan).Assembly };
        if (Assembly.GetEntryAssembly() is { } program) found.Add(program);
        for (var i = 0; i < found.Count; i++)
            foreach (var name in found[i].GetReferencedAssemblies())
                if (name.Name!.StartsWith("Draskel") && found.All(each => each.GetName().Name != name.Name)) found.Add(Assembly.Load(name));
        return found;
    }

    /// <summary>Only assemblies that use the engine can have its marks.</summary>
    private static bool UsesEngine(Assembly assembly) => assembly == typeof(AssemblyScan).Assembly
        || assembly.GetReferencedAssemblies().Any(name => name.Name == typeof(AssemblyScan).Assembly.GetName().Name);
}
