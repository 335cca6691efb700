using System.Collections.Concurrent;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Draskel.Engine;

/// Designers' values. Misspelt, missing and doubled fields are errors that name file and field.
static class Assets
{
    static readonly JsonSerializerOptions strict = new(JsonSerializerOptions.Strict)
    {
        IncludeFields = true,
        PropertyNamingPolicy = JsonNamingPolicy.CamelCase,
        ReadCommentHandling = JsonCommentHandling.Skip,
        Converters = { new JsonStringEnumConverter(), new WebColors() },
    };

    static readonly ConcurrentDictionary<string, object> read = [];

    public static T Read<T>(string name) where T : class
    {
        if (read.TryGetValue(name, out var known)) return (T)known;
        var file = Find(name);
        try
        {
            var asset = JsonSerializer.Deserialize<T>(File.ReadAllText(file), strict) ?? throw new JsonException("It is empty.");
            return (T)read.GetOrAdd(name, asset);
        }
        catch (JsonException e)
        {
            throw new InvalidDataException($"{Path.GetRelativePath(Content.Folder, file)}: {e.Message}", e);
        }
    }

    static string Find(string name)
    {
        string[] files = Directory.GetFiles(Content.Folder, name + ".json", SearchOption.AllDirectories);
        return files.Length switch
        {
            1 => files[0],
            0 => throw new FileNotFoundException($"There is no {name}.json in {Content.Folder}."),
            _ => throw new InvalidDataException($"{name}.json is there several times: {string.Join(", ", files)}. Keep one."),
        };
    }

    /// "#FF8A3D", as in web pages.
    sealed class WebColors : JsonConverter<Color>
    {
        public override Color Read(ref Utf8JsonReader reader, Type type, JsonSerializerOptions options) =>
            reader.GetString() is ['#', .. { Length: 6 } digits] && int.TryParse(digits, NumberStyles.AllowHexSpecifier, null, out var rgb)
                ? Drawing.Colors.Hex(rgb)
                : throw new JsonException($"\"{reader.GetString()}\" is no colour. Write it like \"#FF8A3D\".");

        public override void Write(Utf8JsonWriter writer, Color color, JsonSerializerOptions options) =>
            writer.WriteStringValue($"#{color.R:X2}{color.G:X2}{color.B:X2}");
    }
}
