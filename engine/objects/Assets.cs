using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Unicode;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Reads designers' values from JSON files. A misspelt or doubled field is an error, and so is a required one that is missing.</summary>
internal static class Assets
{
    private static readonly JsonSerializerOptions Strict = new(JsonSerializerOptions.Strict)
    {
        IncludeFields = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        ReadCommentHandling = JsonCommentHandling.Skip,
        Converters = { new JsonStringEnumConverter(), new WebColors() },
    };

    private static readonly ConcurrentDictionary<string, object> Cache = [];

    public static T Read<T>(string name) where T : class
    {
        if (Cache.TryGetValue(name, out var known)) return (T)known;
        var problems = new List<ContentProblem>();
        return Load<T>(name, problems) is { } asset && problems.Count == 0
            ? (T)Cache.GetOrAdd(name, asset)
            : throw new InvalidDataException(string.Join(Environment.NewLine, problems));
    }

    /// <summary>Reads NAME.json and adds what is wrong in it to <c>problems</c>. Null: a mistake keeps the whole file from being read. In a file that consists
    /// of rows, a wrong value leaves out only its row.</summary>
    public static T? Load<T>(string name, List<ContentProblem> problems) where T : class
    {
        var path = Find(name);
        var file = Path.GetRelativePath(Content.Folder, path).Replace('\\', '/');
        if (!Utf8.IsValid(File.ReadAllBytes(path)))
            problems.Add(new(file, 0, "", "There are broken characters here. Save the file as UTF-8."));
        var text = File.ReadAllText(path);
        try
        {
            var type = typeof(T);
            if (type is { IsGenericType: true, GenericTypeArguments: [var key, _] } && key == typeof(string))
                return (T)new AssetRows(file, text, Strict, problems).Read(type);
            return JsonSerializer.Deserialize<T>(text, Strict) ?? throw new JsonException("It is empty.");
        }
        catch (Exception e) when (AssetProblem.IsOne(e))
        {
            problems.Add(AssetProblem.OfWhole(file, text) ?? AssetProblem.Of(e, file));
            return null;
        }
    }

    private static string Find(string name)
    {
        string[] files = [.. GameContent.FilesIn(Content.Folder).Where(file => Path.GetFileName(file) == name + ".json")];
        return files.Length switch
        {
            1 => files[0],
            0 => throw new FileNotFoundException($"There is no {name}.json in {Content.Folder}."),
            _ => throw new InvalidDataException($"{name}.json is there several times: {string.Join(", ", files)}. Keep one."),
        };
    }

    /// <summary>Reads colours that are written as in web pages, such as "#FF8A3D".</summary>
    private sealed class WebColors : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.GetString() is ['#', .. { Length: 6 } digits] && int.TryParse(digits, NumberStyles.AllowHexSpecifier, null, out var rgb)
                ? Drawing.Colors.Hex(rgb)
                : throw new JsonException($"\"{reader.GetString()}\" is no colour. Write it like \"#FF8A3D\".");

        public override void Write(Utf8JsonWriter writer, Color color, JsonSerializerOptions options) =>
            writer.WriteStringValue($"#{color.R:X2}{color.G:X2}{color.B:X2}");
    }
}
