using System.Text.Json;
using System.Text.Json.Nodes;
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Tests;

/// <summary>The game's data, with the figures of <c>steady.json</c> in place of its own: damage, health, prices and the like. Tests of the rules use it, so
/// that designers can balance the game without breaking them. Entries of lists are matched by their position.</summary>
internal static class SteadyContent
{
    public static AssetDatabase Read()
    {
        var figures = ReadObject(Path.Combine(AppContext.BaseDirectory, "steady.json"));
        var folder = Directory.CreateTempSubdirectory("draskel-").FullName;
        try
        {
            foreach (var file in Directory.EnumerateFiles(GameContent.Folder, "*.json", SearchOption.AllDirectories))
            {
                var copy = Path.Combine(folder, Path.GetRelativePath(GameContent.Folder, file));
                Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
                var name = Path.GetFileNameWithoutExtension(file);
                var data = ReadObject(file);
                if (name.EndsWith(".table", StringComparison.Ordinal)) Put(figures, data);
                else if (figures[name] is { } own) Put(own, data);
                File.WriteAllText(copy, data.ToJsonString());
            }

            return GameContent.Read(folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(RuleContext).Assembly).Assets;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static JsonNode ReadObject(string file) =>
        JsonNode.Parse(File.ReadAllText(file), documentOptions: new() { CommentHandling = JsonCommentHandling.Skip })!;

    /// <summary>Replaces only figures that <c>data</c> still has: designers may have removed the others.</summary>
    private static void Put(JsonNode figures, JsonNode data)
    {
        if (figures is JsonArray list && data is JsonArray items)
        {
            for (var i = 0; i < Math.Min(list.Count, items.Count); i++)
            {
                if (list[i] is JsonObject figure && items[i] is { } item) Put(figure, item);
            }
        }
        else if (figures is JsonObject members && data is JsonObject owner)
        {
            foreach (var (name, figure) in members)
            {
                if (owner[name] is not { } old) continue;
                if (figure is JsonValue) owner[name] = figure.DeepClone();
                else Put(figure!, old);
            }
        }
    }
}
