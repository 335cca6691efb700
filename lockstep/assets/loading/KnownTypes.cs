using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>The classes of designers' data, found by their attributes and parents.</summary>
internal sealed class KnownTypes
{
    private readonly Type[] _all;
    private readonly Dictionary<Type, OrderedDictionary<string, Type>> _kinds = [];

    public KnownTypes(IEnumerable<Assembly> assemblies)
    {
        _all = [.. assemblies.Append(typeof(Asset).Assembly).Distinct().SelectMany(assembly => assembly.GetTypes())];
        foreach (var type in _all)
        {
            if (type.GetCustomAttribute<AssetFolderAttribute>() is { } place) ByFolder.Add(place.Folder, type);
        }
    }

    public OrderedDictionary<string, Type> ByFolder { get; } = [];

    /// <summary>A hint for a field that the asset's class doesn't have: the one or two folders whose assets have such a field. Empty: no folder has it, or more
    /// than two have it.</summary>
    public string SuggestFolder(string field)
    {
        string[] fitting = [.. ByFolder.Where(known => Shape.Of(known.Value).IndexOf(field) >= 0).Select(static known => $"{known.Key}/")];
        return fitting.Length is 1 or 2 ? $" Assets in {string.Join(" and ", fitting)} have it." : "";
    }

    /// <summary>Whether designers may write a field of this name in an asset of this class.</summary>
    public bool IsField(Type asset, string name) => name is AssetSource.Like or AssetSource.Unlisted
        || (asset == typeof(EntityPrototype) ? KindsOf(typeof(ComponentPrototype)).ContainsKey(name) : Shape.Of(asset).IndexOf(name) >= 0);

    /// <summary>The classes that derive from <c>parent</c>, by the names that designers use for them.</summary>
    public OrderedDictionary<string, Type> KindsOf(Type parent)
    {
        if (_kinds.TryGetValue(parent, out var known)) return known;
        return _kinds[parent] = new(_all.Where(type => type.IsAssignableTo(parent) && !type.IsAbstract && !type.IsGenericTypeDefinition)
            .Select(type => KeyValuePair.Create(NameOf(type), type)));
    }

    /// <summary>The name that designers use for the class.</summary>
    public static string NameOf(Type type) => type.Name.Replace("Prototype", "");
}
