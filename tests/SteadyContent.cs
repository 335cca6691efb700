using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Tests;

/// <summary>The game's data, with the figures of <c>steady.json</c> in place of its own: damage, health, prices, rarities and the like. Tests of the rules use
/// it, so that designers can balance the game without breaking them. Entries of lists are matched by their position.</summary>
internal static class SteadyContent
{
    private static readonly JsonReaderOptions Format = new() { CommentHandling = JsonCommentHandling.Skip };

    public static AssetDatabase Read()
    {
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        try
        {
            CopyTo(folder);
            return GameContent.Read(folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(RuleContext).Assembly).Assets;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Writes all files with the steady figures into <c>folder</c>. Otherwise, their text stays as it is.</summary>
    public static void CopyTo(string folder)
    {
        var figures = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "steady.json")))!;
        foreach (var file in Directory.EnumerateFiles(GameContent.Folder, "*.json", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(folder, Path.GetRelativePath(GameContent.Folder, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            var name = Path.GetFileNameWithoutExtension(file).Replace(".like", "");
            var own = name.EndsWith(".table", StringComparison.Ordinal) ? figures : figures[name];
            if (own == null) File.Copy(file, copy);
            else File.WriteAllText(copy, Replace(File.ReadAllBytes(file), own));
        }
    }

    private static string Replace(byte[] data, JsonNode figures)
    {
        var text = new StringBuilder();
        var end = 0;
        var json = new Utf8JsonReader(data, Format);
        json.Read();
        Copy(ref json, figures);
        return text.Append(Encoding.UTF8.GetString(data.AsSpan(end))).ToString();

        // Replaces only figures that the data still has: designers may have removed the others. In lists, names stay: a new row would be overwritten by its
        // neighbour's name, which would stand there twice.
        void Copy(ref Utf8JsonReader json, JsonNode? figure, bool isInList = false)
        {
            if (json.TokenType == JsonTokenType.StartObject && figure is JsonObject members)
            {
                while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
                {
                    var member = members[json.GetString()!];
                    json.Read();
                    Copy(ref json, member);
                }
            }
            else if (json.TokenType == JsonTokenType.StartArray && figure is JsonArray list)
            {
                for (var i = 0; json.Read() && json.TokenType != JsonTokenType.EndArray; i++) Copy(ref json, i < list.Count ? list[i] : null, isInList: true);
            }
            else if (figure is JsonValue && (json.TokenType == JsonTokenType.Number || (json.TokenType == JsonTokenType.String && !isInList)))
            {
                text.Append(Encoding.UTF8.GetString(data.AsSpan(end..(int)json.TokenStartIndex))).Append(figure.ToJsonString());
                end = (int)json.BytesConsumed;
            }
            else
            {
                json.Skip();
            }
        }
    }
}
