using System.IO.Hashing;
using System.Text;
using System.Text.Json;
using System.Text.Unicode;

namespace Draskel.Lockstep;

/// <summary>Finds the assets in a folder of files: their names and classes. <c>ValueReader</c> reads their values later.</summary>
internal sealed class ContentFiles
{
    /// <summary>JSON with comments, which designers may write anywhere.</summary>
    public static readonly JsonReaderOptions Format = new() { CommentHandling = JsonCommentHandling.Skip };

    private const string Json = ".json", Table = ".table.json";

    /// <summary>The endings that a file may have. The ending begins at the first dot, so an asset whose name contains a dot has to be in a table.</summary>
    private static readonly string[] Endings = [Json, Table, ".like.json", ".map.json"];

    private readonly XxHash3 _hash = new();
    private readonly OrderedDictionary<string, AssetSource> _sources = [];

    /// <summary>Assets whose name is taken, each with the file that has it already.</summary>
    private readonly List<(AssetSource Source, string Other)> _duplicates = [];

    public ContentFiles(string folder, KnownTypes types)
    {
        var files = GameContent.FilesIn(folder).Select(path => (Path: path, Name: Path.GetRelativePath(folder, path).Replace('\\', '/')));

        // The hash depends on the order, so the names have to be the same on all systems before they are sorted.
        foreach (var (path, file) in files.OrderBy(static file => file.Name, StringComparer.Ordinal))
        {
            if (!file.EndsWith(Json, StringComparison.Ordinal))
            {
                if (IsMisnamed(Path.GetFileName(file))) Misnamed.Add(file);
            }
            else Add(file, File.ReadAllBytes(path), types);
        }

        foreach (var pair in _duplicates.GroupBy(static duplicate => (duplicate.Source.File, duplicate.Other)))
            ReportDuplicates([.. pair.Select(static duplicate => duplicate.Source)], pair.Key.Other);
    }

    public IEnumerable<AssetSource> Sources => _sources.Values;
    public List<ContentProblem> Problems { get; } = [];
    public List<string> Unread { get; } = [];

    /// <summary>Files that were meant as JSON but have another ending: <c>vases.json.txt</c>.</summary>
    public List<string> Misnamed { get; } = [];

    /// <summary>The hash of all JSON files, also of those that this program doesn't read: programs that know other classes have the same hash. Carriage returns
    /// don't count: Git passes files on without them, but leaves them in those of the designer whose editor writes them.</summary>
    public ulong Hash => _hash.GetCurrentHashAsUInt64();

    public AssetSource? Find(string name) => _sources.GetValueOrDefault(name);

    /// <summary>The class whose assets are in the file's folder. If no class uses that folder, the parent folders are tried, the nearest first. Null: no class
    /// uses any of them.</summary>
    private static Type? ClassOf(string file, KnownTypes types)
    {
        for (var end = file.LastIndexOf('/'); end > 0; end = file.LastIndexOf('/', end - 1))
        {
            if (types.ByFolder.TryGetValue(file[..end], out var type)) return type;
        }

        return null;
    }

    /// <summary>Whether a file was meant as JSON, but has the wrong ending. Hidden files and the backup copies of editors don't count.</summary>
    private static bool IsMisnamed(string name) =>
        name.Contains("json", StringComparison.OrdinalIgnoreCase) && !name.StartsWith('.') && !name.EndsWith('~');

    private static string EndingOf(string file)
    {
        var name = Path.GetFileName(file);
        return name[name.IndexOf('.')..];
    }

    private void Add(string file, byte[] bytes, KnownTypes types)
    {
        _hash.Append(Encoding.UTF8.GetBytes(file));
        foreach (var part in bytes.AsSpan().Split((byte)'\r')) _hash.Append(bytes.AsSpan(part));
        if (ClassOf(file, types) is not { } type) Unread.Add(file);
        else if (Endings.Contains(EndingOf(file))) Add(file, type, bytes, types);
        else Problems.Add(new(file, 0, "",
            $"The file's name ends in \"{EndingOf(file)}\". It has to be {string.Join(", ", Endings)}: a table holds many assets, each under its name."));
    }

    private void Add(string file, Type type, byte[] bytes, KnownTypes types)
    {
        if (bytes is [0xFF, 0xFE, ..] or [0xFE, 0xFF, ..])
        {
            Problems.Add(new(file, 0, "", "The file is in UTF-16. Save it as UTF-8.") { HidesOthers = true });
            return;
        }

        if (!Utf8.IsValid(bytes)) bytes = Readable(file, bytes);
        var start = bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Encoding.UTF8.Preamble.Length : 0;
        var name = Path.GetFileName(file);
        if (name.EndsWith(Table, StringComparison.Ordinal)) AddTable(file, type, bytes, start);
        else if (HoldsRows(bytes.AsSpan(start), field => types.IsField(type, field)))
        {
            Problems.Add(new(file, 0, "", $"The file holds assets, each under its name, as tables do. Call it {name[..name.IndexOf('.')]}{Table}.")
            {
                HidesOthers = true,
            });
        }
        else Add(new(name[..name.IndexOf('.')], type, file, bytes, start..));
    }

    /// <summary>Reports the first character that isn't UTF-8, and replaces all such characters, so that the rest of the file is checked as well.</summary>
    private byte[] Readable(string file, byte[] bytes)
    {
        Utf8.ToUtf16(bytes, new char[bytes.Length], out var good, out _, replaceInvalidSequences: false);
        var line = bytes.AsSpan(..good).Count((byte)'\n') + 1;
        Problems.Add(new(file, line, "", "There are broken characters here. Save the file as UTF-8."));
        return Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(bytes));
    }

    /// <summary>Whether the file holds several assets by name, such as <c>{ "vase": { "Rarity": ...</c>, and should be called <c>.table.json</c>. Its first
    /// name is no field of the class, but the first name inside of that entry is.</summary>
    private static bool HoldsRows(ReadOnlySpan<byte> bytes, Predicate<string> isField)
    {
        var json = new Utf8JsonReader(bytes, Format);
        try
        {
            if (FirstName(ref json) is not { } row || isField(row)) return false;
            return FirstName(ref json) is { } field && isField(field);
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            // The JSON is broken. That is reported when the whole file is read.
            return false;
        }

        static string? FirstName(ref Utf8JsonReader json)
        {
            if (!json.Read() || json.TokenType != JsonTokenType.StartObject) return null;
            return json.Read() && json.TokenType == JsonTokenType.PropertyName ? json.GetString() : null;
        }
    }

    private void AddTable(string file, Type type, byte[] bytes, int start)
    {
        var json = new Utf8JsonReader(bytes.AsSpan(start), Format);
        try
        {
            json.Read();
            if (json.TokenType != JsonTokenType.StartObject)
                Problems.Add(new(file, 1, "", "A table has to be one object in braces, with an asset under each name."));
            while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
            {
                var name = json.GetString()!;
                json.Read();
                var from = start + (int)json.TokenStartIndex;
                json.Skip();
                Add(new(name, type, file, bytes, from..(start + (int)json.BytesConsumed)));
            }

            json.Read();
        }
        catch (JsonException error)
        {
            Problems.Add(ContentProblem.NoJson(file, 1, error));
        }
        catch (InvalidOperationException)
        {
            // `Utf8JsonReader` throws this for an escaped surrogate without its other half.
            Problems.Add(new(file, 1, "", "One of the assets has a name with broken characters. Write it with letters."));
        }
    }

    private void Add(AssetSource source)
    {
        if (!_sources.TryAdd(source.Name, source)) _duplicates.Add((source, _sources[source.Name].File));
    }

    /// <summary>Reports all names that two files have in common as one problem: usually, the whole file was copied.</summary>
    private void ReportDuplicates(AssetSource[] sources, string other)
    {
        var first = sources[0];
        var text = sources.Length == 1
            ? $"\"{first.Name}\" is also the name of an asset in {other}. Rename one of them."
            : $"\"{first.Name}\" and {sources.Length - 1} more are also names of assets in {other}. Take one of the two files away, or rename them.";
        Problems.Add(new(first.File, first.LineAt(0), "", text) { HidesOthers = true });
    }
}
