using System.Reflection;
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

    private static ContentProblem Of(JsonException e, string file, string row, int line)
    {
        var field = $"{row}{e.Path?.TrimStart('$')}".TrimStart('.');
        var text = e.Message.Split(" Path: ")[0].Split(" LineNumber: ")[0];
        if (Unknown.Match(text) is { Success: true } unknown)
            text = $"isn't known here.{Suggest(unknown.Groups[1].Value, unknown.Groups[2].Value)}";
        if (Missing.Match(text) is { Success: true } missing) text = $"needs {missing.Groups[1].Value.Replace(';', ',')} too. Add it.";
        return new(file, line > 0 ? line : (int)(e.LineNumber ?? -1) + 1, field, text);
    }

    [GeneratedRegex("property '(.+)' could not be mapped to any .* type '(.+)'")]
    private static partial Regex Unknown { get; }

    [GeneratedRegex("missing required properties including: (.+?)\\.?$")]
    private static partial Regex Missing { get; }

    private static string Suggest(string wrong, string type)
    {
        if (AssemblyScan.Types.FirstOrDefault(each => each.FullName == type) is not { } found) return "";
        var fields = found.GetProperties().Concat<MemberInfo>(found.GetFields());
        return NameSuggestions.Suggest(wrong, fields.Select(field => JsonNamingPolicy.CamelCase.ConvertName(field.Name)));
    }
}
