using System.Text.Json;

namespace Draskel.Engine;

/// <summary>Small settings that outlive the game. They are saved by <c>Save</c> and <c>SaveSoon</c>, when the player leaves the window (<c>Device.Leave</c>),
/// and when the game ends.</summary>
public static class Prefs
{
    private const string FileName = "preferences.json";

    private static Dictionary<string, JsonElement>? _values;
    private static volatile bool _hasChanged;
    private static Task _writing = Task.CompletedTask;

    // The text that another thread will write to the disk. Null: none is waiting.
    private static string? _next;

    private static Dictionary<string, JsonElement> Values => _values ??= Read();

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

    /// <summary>Saves the settings, and returns when they are on the disk.</summary>
    public static void Save()
    {
        _writing.Wait();
        if (!_hasChanged) return;
        _hasChanged = false;
        Write(JsonSerializer.Serialize(Values));
    }

    /// <summary>Saves on another thread, for settings that change many times a second. If several calls come at once, the newest values win.</summary>
    public static void SaveSoon()
    {
        if (!_hasChanged) return;
        _hasChanged = false;
        if (Interlocked.Exchange(ref _next, JsonSerializer.Serialize(Values)) == null)
            _writing = _writing.ContinueWith(static _ => Write(Interlocked.Exchange(ref _next, null)!), TaskScheduler.Default);
    }

    /// <summary>Forgets the settings in memory, so that they are read from the disk again: another profile has other settings.</summary>
    internal static void Reset()
    {
        _writing.Wait();
        _values = null;
        _hasChanged = false;
    }

    private static void Write(string text)
    {
        try
        {
            Files.Replace(FileName, text);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A full disk is no reason to end the game. The next save tries again.
            _hasChanged = true;
            Log.Warn($"{FileName} can't be written: {e.Message}");
        }
    }

    private static void Set(string key, JsonElement value)
    {
        Values[key] = value;
        _hasChanged = true;
    }

    private static Dictionary<string, JsonElement> Read()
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
