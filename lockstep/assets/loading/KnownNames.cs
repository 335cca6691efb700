using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>Finds the number that belongs to a name. In their data, designers write names instead of numbers for members of enumerations, layers and
/// masks.</summary>
internal static class KnownNames
{
    private static readonly ConcurrentDictionary<Type, OrderedDictionary<string, long>> Enumerations = [];

    /// <summary>Each layer's number.</summary>
    public static OrderedDictionary<string, long> Layers { get; } = new(
        typeof(Layers).GetFields(BindingFlags.Public | BindingFlags.Static)
            .Select(layer => KeyValuePair.Create(layer.Name, (long)(int)layer.GetRawConstantValue()!)));

    /// <summary>The masks that have names, and each layer as a mask of its own.</summary>
    public static OrderedDictionary<string, long> LayerMasks { get; } = new(
        typeof(Layers).GetProperties().Select(mask => KeyValuePair.Create(mask.Name, (long)((LayerMask)mask.GetValue(null)!).Bits))
            .Concat(Layers.Select(layer => KeyValuePair.Create(layer.Key, 1L << (int)layer.Value))));

    public static OrderedDictionary<string, long> Of(Type enumeration) => Enumerations.GetOrAdd(enumeration, static type => new(
        Enum.GetNames(type)
            .Select(name => KeyValuePair.Create(name, Convert.ToInt64(Enum.Parse(type, name), CultureInfo.InvariantCulture)))));
}
