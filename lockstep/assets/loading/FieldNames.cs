using System.Collections.Concurrent;
using System.Text.Json;
using System.Text.RegularExpressions;

namespace Draskel.Lockstep;

/// <summary>How designers write the names of fields: like the code, but with a small letter at the start. Code names fields by <c>nameof</c>, and messages show
/// them as designers write them.</summary>
public static partial class FieldNames
{
    private static readonly ConcurrentDictionary<string, string> Keys = [];

    /// <summary>"MaxValue" is written <c>maxValue</c>.</summary>
    public static string KeyOf(string member) => Keys.GetOrAdd(member, static member => JsonNamingPolicy.CamelCase.ConvertName(member));

    /// <summary>The path to a field as designers write it: <c>Root.Config</c> becomes <c>root.config</c>. Names of assets, of classes and in dictionaries
    /// stay.</summary>
    internal static string PathOf(Type? type, string path) => Part().Replace(path, part =>
    {
        if (type == typeof(EntityPrototype) || (type is { IsGenericType: true } && type.GetGenericTypeDefinition() == typeof(OrderedDictionary<,>)))
        {
            type = type.IsGenericType ? type.GenericTypeArguments[1] : null;
            return part.Value;
        }

        if (type == null) return KeyOf(part.Value);
        if (Array.Find(Shape.Of(type).Members, member => member.Name == part.Value) is not { } member)
            return Shape.IsMember(part.Value) ? KeyOf(part.Value) : part.Value;

        type = Nullable.GetUnderlyingType(member.Type) ?? member.Type.GetElementType() ?? member.Type;
        return member.Key;
    });

    /// <summary>Advice that names other fields, such as "shares its clock with TickRate", with their keys. A name of one word stays, since it may be a usual word
    /// at the start of a sentence. State machines and their agents (<c>type</c>) have names of their own, which designers write as the code does.</summary>
    internal static string InText(Type type, string text) => type == typeof(StateMachine) || type == typeof(AgentConfig)
        ? text
        : LongName().Replace(text, static name => Shape.IsMember(name.Value) ? KeyOf(name.Value) : name.Value);

    [GeneratedRegex(@"(?<=^|\.)\w+")]
    private static partial Regex Part();

    [GeneratedRegex(@"\b[A-Z][a-z0-9]+[A-Z]\w*")]
    private static partial Regex LongName();
}
