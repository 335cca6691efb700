using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// All that a player has achieved. Each manager writes the sections that it owns.
public sealed class SaveObject
{
    static readonly JsonSerializerOptions plain = new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };
    static readonly JsonSerializerOptions indented = new(plain) { WriteIndented = true };

    /// Nothing is written before the file has been read.
    public bool IsLoaded { get; set; }
    public SaveMetadata Metadata { get; set; } = new();
    public JsonObject Save { get; set; } = [];
    public Dictionary<string, int> IntData { get; set; } = [];
    public Dictionary<string, float> FloatData { get; set; } = [];
    public Dictionary<string, string> StringData { get; set; } = [];
    public Dictionary<string, bool> BoolData { get; set; } = [];

    /// Indented: for people who look into it.
    public string Write(bool legibly = false) => JsonSerializer.Serialize(this, legibly ? indented : plain);

    /// Fails on anything that isn't a whole save.
    public static SaveObject Read(string text)
    {
        var save = JsonSerializer.Deserialize<SaveObject>(text) ?? throw new JsonException("it is empty");
        if (save is not { Metadata.VersionHistory: { }, Save: { }, IntData: { }, FloatData: { }, StringData: { }, BoolData: { } })
            throw new JsonException("a part of it is missing");
        return save;
    }
}

public sealed class SaveMetadata
{
    /// Of the game, at the last save.
    public string? Version { get; set; }

    /// Every version that has saved, the oldest first.
    public string[] VersionHistory { get; set; } = [];
    public DateTimeOffset Date { get; set; } = DateTimeOffset.Now;

    /// Played, in whole seconds.
    public TimeSpan TotalTime { get; set; }
}
