using System.IO.Hashing;
using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Draskel.Lockstep;

/// All designers' data of a game, with everything that is wrong in it.
///
/// Each class of assets says in which folder its files lie. A file is called like its asset; one that ends in `.table.json` holds many,
/// each under its name. An asset may begin with `"Like": "other"` to start with another one's values. References are names.
public sealed class GameContent
{
    private GameContent(AssetDatabase assets, IReadOnlyList<ContentProblem> problems)
    {
        Assets = assets;
        Problems = problems;
    }

    /// Where the build puts the data.
    public static string Folder => Path.Combine(AppContext.BaseDirectory, "content");

    public AssetDatabase Assets { get; }

    /// Empty when the data is fit to be played with.
    public IReadOnlyList<ContentProblem> Problems { get; }

    /// Reads every file that a class of the game asks for, or one of these other assemblies.
    public static GameContent Read(string folder, GameDefinition game, params Assembly[] others)
    {
        var types = new KnownTypes([game.GetType().Assembly, .. others]);
        var sources = new OrderedDictionary<string, AssetSource>();
        var problems = new List<ContentProblem>();
        var hash = new XxHash3();
        foreach (var path in Directory.EnumerateFiles(folder, "*.json", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var file = Path.GetRelativePath(folder, path).Replace('\\', '/');
            if (ClassOf(file, types) is not { } type) continue;

            var bytes = File.ReadAllBytes(path);
            hash.Append(Encoding.UTF8.GetBytes(file));
            hash.Append(bytes);
            foreach (var source in Split(file, type, bytes, problems))
            {
                if (sources.TryAdd(source.Name, source)) continue;
                problems.Add(new(file, source.LineAt(0), "", $"\"{source.Name}\" is also the name of an asset in {sources[source.Name].File}. Rename one of them."));
            }
        }

        var reader = new ValueReader(types, sources.GetValueOrDefault);
        var assets = new AssetDatabase { AgentEvents = game.AgentEvents, Hash = hash.GetCurrentHashAsUInt64() };
        foreach (var source in sources.Values) assets.Add(reader.Read(source));
        foreach (var (name, kind, missing) in reader.References)
        {
            var found = assets.Find<Asset>(name);
            if (found == null) problems.Add(missing with { Text = $"names \"{name}\", which doesn't exist.{Wording.Suggest(name, assets.All.Where(kind.IsInstanceOfType).Select(asset => asset.Name))}" });
            else if (!kind.IsInstanceOfType(found)) problems.Add(missing with { Text = $"names \"{name}\", which is {found.GetType().Name}. It has to be {kind.Name}." });
        }

        foreach (var check in reader.Checks) check(assets);
        problems.AddRange(reader.Problems);
        if (problems.Count == 0) assets.FinishLoading();
        return new(assets, [.. problems.OrderBy(problem => problem.File, StringComparer.Ordinal).ThenBy(problem => problem.Line)]);
    }

    /// The class of the innermost folder that one asks for.
    private static Type? ClassOf(string file, KnownTypes types)
    {
        for (var end = file.LastIndexOf('/'); end > 0; end = file.LastIndexOf('/', end - 1))
        {
            if (types.ByFolder.TryGetValue(file[..end], out var type)) return type;
        }

        return null;
    }

    private static List<AssetSource> Split(string file, Type type, byte[] bytes, List<ContentProblem> problems)
    {
        var start = bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Encoding.UTF8.Preamble.Length : 0;
        var name = Path.GetFileName(file);
        if (!name.EndsWith(".table.json", StringComparison.Ordinal)) return [new(name[..name.IndexOf('.')], type, file, bytes, start..)];

        var entries = new List<AssetSource>();
        var json = new Utf8JsonReader(bytes.AsSpan(start));
        try
        {
            json.Read();
            if (json.TokenType != JsonTokenType.StartObject) problems.Add(new(file, 1, "", "A table has to be one object in braces, with an asset under each name."));
            while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
            {
                var entry = json.GetString()!;
                json.Read();
                var from = start + (int)json.TokenStartIndex;
                json.Skip();
                entries.Add(new(entry, type, file, bytes, from..(start + (int)json.BytesConsumed)));
            }

            json.Read();
        }
        catch (JsonException error)
        {
            problems.Add(new(file, (int)(error.LineNumber ?? 0) + 1, "", $"The file isn't JSON from here on: {error.Message.Split(" LineNumber")[0]}"));
        }

        return entries;
    }
}
