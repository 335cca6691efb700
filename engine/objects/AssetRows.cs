using System.Collections;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Draskel.Lockstep;

namespace Draskel.Engine;

/// <summary>Reads a file that consists of named rows. A row may hold <c>"like": "other"</c>, and then needs only the fields in which it differs from that row.
/// A wrong value in one row doesn't hide mistakes in other rows.</summary>
internal sealed class AssetRows(string file, string text, JsonSerializerOptions strict, List<ContentProblem> problems)
{
    private const string Like = "like";

    private static readonly JsonDocumentOptions Options = new() { CommentHandling = JsonCommentHandling.Skip, AllowDuplicateProperties = false };

    public IDictionary Read(Type table)
    {
        // Some types have a property `Like` of their own. Their code fills in the other row's values, so it isn't done here.
        var knowsLike = table.GenericTypeArguments[1].GetProperty(nameof(Like)) != null;
        if ((knowsLike || !text.Contains($"\"{Like}\"", StringComparison.Ordinal)) && TryReadAtOnce(table) is { } all) return all;
        var written = JsonNode.Parse(text, documentOptions: Options) as JsonObject
            ?? throw new JsonException("It has to hold rows in braces, each by its name.");
        var rows = (IDictionary)Activator.CreateInstance(table)!;
        foreach (var (name, _) in written)
        {
            try
            {
                rows[name] = (knowsLike ? written[name] : Whole(written, name, [])).Deserialize(table.GenericTypeArguments[1], strict);
            }
            catch (Exception e) when (AssetProblem.IsOne(e))
            {
                problems.Add(AssetProblem.Of(e, file, name, LineOf(name)));
            }
        }
        return rows;
    }

    /// <summary>Reads the whole file in one go, which takes half the time. Null: something in it is wrong.</summary>
    private IDictionary? TryReadAtOnce(Type table)
    {
        try
        {
            return (IDictionary?)JsonSerializer.Deserialize(text, table, strict);
        }
        catch (Exception e) when (AssetProblem.IsOne(e))
        {
            return null;
        }
    }

    private static JsonNode? Whole(JsonObject rows, string name, HashSet<string> above)
    {
        if (rows[name] is not JsonObject row || row[Like] is not { } like) return rows[name];
        var other = like.GetValueKind() == JsonValueKind.String ? like.GetValue<string>() : "";
        if (!above.Add(name)) throw new JsonException("has to be like another row, which isn't like this one itself.");
        if (!rows.ContainsKey(other))
            throw new JsonException($"has to be like another row.{NameSuggestions.Suggest(other, rows.Select(each => each.Key))}");
        var whole = Whole(rows, other, above)!.DeepClone().AsObject();
        Put(row, whole);
        whole.Remove(Like);
        return whole;
    }

    private static void Put(JsonObject row, JsonObject onto)
    {
        foreach (var (field, value) in row)
        {
            if (value is JsonObject part && onto[field] is JsonObject below) Put(part, below);
            else onto[field] = value?.DeepClone();
        }
    }

    private int LineOf(string row)
    {
        var place = Regex.Match(text, $"^\\s*\"{Regex.Escape(row)}\"\\s*:", RegexOptions.Multiline);
        return place.Success ? text.AsSpan(0, text.IndexOf('"', place.Index)).Count('\n') + 1 : 0;
    }
}
