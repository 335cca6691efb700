using System.Reflection;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Says what is wrong with a designer's file. If a field is unknown or missing, the message is in words for readers who don't know the code.</summary>
internal static partial class AssetProblem
{
    /// <summary>Whether the exception comes from a mistake in a designer's file: JSON that can't be read, or a value that its class refuses.</summary>
    public static bool IsOne(Exception e) => e is JsonException || e.GetBaseException() is ArgumentException;

    /// <summary><c>row</c>, <c>line</c>: the name and place of the row that is wrong, if the file consists of rows.</summary>
    public static ContentProblem Of(Exception e, string file, string row = "", int line = 0) =>
        e is JsonException json ? Of(json, file, row, line) : new(file, line, row, e.GetBaseException().Message);

    /// <summary>What keeps the whole file from being read: it isn't JSON, or a name stands twice in it. Null: neither is the case.</summary>
    public static ContentProblem? OfWhole(string file, string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        var json = new Utf8JsonReader(bytes, new() { CommentHandling = JsonCommentHandling.Skip });
        var names = new Stack<HashSet<string>>();
        try
        {
            while (json.Read())
            {
                if (json.TokenType == JsonTokenType.StartObject) names.Push([]);
                else if (json.TokenType == JsonTokenType.EndObject) names.Pop();
                else if (json.TokenType == JsonTokenType.PropertyName && json.GetString() is { } name && !names.Peek().Add(name))
                    return new(file, LineAt(json.TokenStartIndex), name, "stands here twice. Remove one.") { HidesOthers = true };
            }

            return null;
        }
        catch (JsonException e)
        {
            return ContentProblem.NoJson(file, 1, e);
        }

        int LineAt(long place) => bytes.AsSpan(..(int)place).Count((byte)'\n') + 1;
    }

    private static ContentProblem Of(JsonException e, string file, string row, int line)
    {
        var field = $"{row}{e.Path?.TrimStart('$')}".TrimStart('.');
        var text = e.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0];
        if (Unknown.Match(text) is { Success: true } unknown)
        {
            var name = unknown.Groups[1].Value;
            text = $"isn't known here.{Suggest(name, unknown.Groups[2].Value, isInRow: field == $"{row}.{name}")}";
        }

        if (Unfitting.Match(text) is { Success: true } unfitting) text = $"has to be {Describe(unfitting.Groups[1].Value)}.";
        if (Missing.Match(text) is { Success: true } missing) text = $"needs {missing.Groups[1].Value.Replace(';', ',')} too. Add it.";
        return new(file, line > 0 ? line : (int)(e.LineNumber ?? -1) + 1, field, text);
    }

    [GeneratedRegex("property '(.+)' could not be mapped to any .* type '(.+)'")]
    private static partial Regex Unknown { get; }

    [GeneratedRegex("missing required properties including: (.+?)\\.?$")]
    private static partial Regex Missing { get; }

    [GeneratedRegex(@"could not be converted to (.+)\.$")]
    private static partial Regex Unfitting { get; }

    private static Type? TypeOf(string name) =>
        AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetType(name)).FirstOrDefault(static type => type != null);

    /// <summary>What designers write for a value of this type.</summary>
    private static string Describe(string name)
    {
        var type = TypeOf(name);
        type = type == null ? null : Nullable.GetUnderlyingType(type) ?? type;
        if (type == null) return "of another kind";
        if (type.IsEnum) return $"one of {string.Join(", ", Enum.GetNames(type))}, in quotes";
        if (type == typeof(string)) return "a text in quotes";
        if (type == typeof(bool)) return "true or false";
        if (type.IsPrimitive) return type == typeof(float) || type == typeof(double) ? "a number" : "a whole number";
        return type.IsArray ? "a list in brackets" : "an object in braces";
    }

    /// <summary><c>isInRow</c>: the name stands directly in a row, which may also have the field <c>like</c>.</summary>
    private static string Suggest(string wrong, string type, bool isInRow)
    {
        if (TypeOf(type) is not { } found) return "";
        var fields = found.GetProperties().Concat<MemberInfo>(found.GetFields()).Select(static field => FieldNames.KeyOf(field.Name));
        return NameSuggestions.Suggest(wrong, isInRow ? fields.Append("like") : fields);
    }
}
