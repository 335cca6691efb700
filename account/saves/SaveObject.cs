using System.IO.Hashing;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using System.Text.RegularExpressions;

namespace Draskel.Accounts;

/// <summary>All that a player has achieved. Each manager writes the sections that it owns.</summary>
public sealed partial class SaveObject
{
    private static readonly JsonSerializerOptions Plain = new()
    {
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals,
    };
    private static readonly JsonSerializerOptions Indented = new(Plain) { WriteIndented = true };

    /// <summary>Whether the game runs with the progress of this save. False: the game doesn't write the save to its file.</summary>
    public bool IsLoaded { get; set; }
    public SaveMetadata Metadata { get; set; } = new();
    public JsonObject Save { get; set; } = [];
    public Dictionary<string, int> IntData { get; set; } = [];
    public Dictionary<string, float> FloatData { get; set; } = [];
    public Dictionary<string, string> StringData { get; set; } = [];
    public Dictionary<string, bool> BoolData { get; set; } = [];

    /// <summary>The text of the save, which begins with a checksum of all that follows. <c>legibly</c>: indented, for people who look into it.</summary>
    public string Write(bool legibly = false)
    {
        var text = JsonSerializer.Serialize(this, legibly ? Indented : Plain)[1..];
        return $$"""{"Checksum":"{{SumOf(text)}}",{{text}}""";
    }

    /// <summary>Reads the text of a save. Throws if it isn't complete, or was changed since it was written.
    /// <para>Without a checksum, changes aren't noticed: to edit a save by hand, take the checksum out.</para></summary>
    public static SaveObject Read(string text)
    {
        if (Checksum().Match(text) is { Success: true } sum && sum.Groups[1].Value != SumOf(text[sum.Length..]))
            throw new JsonException("it isn't what was saved");
        var save = JsonSerializer.Deserialize<SaveObject>(text, Plain) ?? throw new JsonException("it is empty");
        if (save is not { Metadata.VersionHistory: { }, Save: { }, IntData: { }, FloatData: { }, StringData: { }, BoolData: { } })
            throw new JsonException("a part of it is missing");
        return save;
    }

    private static string SumOf(string text) => $"{XxHash3.HashToUInt64(Encoding.UTF8.GetBytes(text)):x16}";

    [GeneratedRegex("""\A{"Checksum":"([0-9a-f]{16})",""")]
    private static partial Regex Checksum();
}

public sealed class SaveMetadata
{
    /// <summary>The game's version at the last save.</summary>
    public string? Version { get; set; }

    /// <summary>Every version that has saved, the oldest first.</summary>
    public string[] VersionHistory { get; set; } = [];
    public DateTimeOffset Date { get; set; } = DateTimeOffset.Now;

    /// <summary>How long the player has played, in whole seconds.</summary>
    public TimeSpan TotalTime { get; set; }
}
