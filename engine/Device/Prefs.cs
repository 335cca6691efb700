using System.Text.Json;

namespace Draskel.Engine;

/// Small settings that outlive the game. Written by Save, on focus loss and at the end.
public static class Prefs
{
    const string FileName = "preferences.json";

    static Dictionary<string, JsonElement>? values;
    static bool hasChanged;

    static Dictionary<string, JsonElement> Values => values ??= Read();

    public static int Get(string key, int otherwise) =>
        Values.TryGetValue(key, out var value) && value.ValueKind == JsonValueKind.Number && value.TryGetInt32(out var number)
            ? number
            : otherwise;

    public static float Get(string key, float otherwise) =>
        Values.TryGetValue(key, out var value) && value.ValueKind == JsonValueKind.Number ? value.GetSingle() : otherwise;

    public static string Get(string key, string otherwise) =>
        Values.TryGetValue(key, out var value) && value.ValueKind == JsonValueKind.String ? value.GetString()! : otherwise;

    public static void Set(string key, int value) => Set(key, JsonSerializer.SerializeToElement(value));
    public static void Set(string key, float value) => Set(key, JsonSerializer.SerializeToElement(value));
    public static void Set(string key, string value) => Set(key, JsonSerializer.SerializeToElement(value));

    public static void Save()
    {
        if (!hasChanged) return;
        try
        {
            Files.Replace(FileName, JsonSerializer.Serialize(Values));
            hasChanged = false;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full disk is no reason to end the game. They are tried again next time.
            Log.Warn($"{FileName} can't be written: {e.Message}");
        }
    }

    /// Reads them anew when next asked: another profile has other ones.
    internal static void Reset() => (values, hasChanged) = (null, false);

    static void Set(string key, JsonElement value)
    {
        Values[key] = value;
        hasChanged = true;
    }

    static Dictionary<string, JsonElement> Read()
    {
        try
        {
            return JsonSerializer.Deserialize<Dictionary<string, JsonElement>>(Files.Read(FileName) ?? "{}") ?? [];
        }
        catch (JsonException e)
        {
            Log.Warn($"{FileName} can't be read, so all settings are the usual ones: {e.Message}");
            return [];
        }
    }
}
