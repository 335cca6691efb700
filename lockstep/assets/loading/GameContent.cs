using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>All designers' data of a game, and the mistakes in it.
/// <para>Each class of assets says in which folder its files are. A file has the name of its asset; a file that ends in <c>.table.json</c> holds many assets,
/// each under its name. An asset may begin with <c>"like": "other"</c> to start with the values of the asset "other". A file that ends in <c>.like.json</c>
/// only serves as such a start. Assets refer to each other by name.</para></summary>
public sealed class GameContent
{
    private readonly Lazy<UnusedAssetCheck> _mentions;
    private readonly Lazy<ContentFiles> _files;
    private readonly IEnumerable<string> _folders;

    private GameContent(AssetDatabase assets, IReadOnlyList<ContentProblem> problems, ContentFiles files, string folder, KnownTypes types)
    {
        // Reads the files again if they are needed: only tools that look for mistakes use them. Otherwise, each game would keep them in memory.
        _files = new(() => new(folder, types));
        _mentions = new(() => new(_files.Value, folder));
        _folders = types.ByFolder.Keys;
        Readable = assets;
        Problems = problems;
        Unread = files.Unread;
        Misnamed = files.Misnamed;
    }

    /// <summary>Where the game's data is: the folder into which the build copies it. Tests set another one.</summary>
    public static string Folder { get; set; } = Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Throws if there are problems: without the assets that couldn't be read, raids would have other rules.</summary>
    public AssetDatabase Assets => Problems.Count == 0 ? Readable : throw new InvalidDataException($"content/{Problems[0]}");

    /// <summary>All assets that could be read, also if there are problems. Only for tools: the game uses <c>Assets</c>.</summary>
    public AssetDatabase Readable { get; }

    /// <summary>Empty: the game can be played with this data. Problems that cause others come first.</summary>
    public IReadOnlyList<ContentProblem> Problems { get; }

    /// <summary>Whether the assets' own checks have run. They don't if something can't be read.</summary>
    public bool IsChecked { get; private init; }

    /// <summary>Files in folders that no class asks for. They may belong to another program, or lie in the wrong place.</summary>
    public IReadOnlyList<string> Unread { get; }

    /// <summary>Files with a wrong ending, such as <c>vases.json.txt</c>. Nothing reads them.</summary>
    public IReadOnlyList<string> Misnamed { get; }

    /// <summary>The paths of all files that belong to the data. Where the build has listed them, others don't count: they are left from an older version, over
    /// which a player has copied this one.</summary>
    public static IEnumerable<string> FilesIn(string folder)
    {
        var list = Path.Combine(folder, "files.list");
        return File.Exists(list)
            ? File.ReadLines(list).Select(file => Path.Combine(folder, file.Replace('\\', '/')))
            : Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories);
    }

    /// <summary>Reads every file that a class asks for. <c>others</c>: assemblies with such classes, besides the game's own.</summary>
    public static GameContent Read(string folder, SimulationDefinition definition, params Assembly[] others)
    {
        var types = new KnownTypes([definition.GetType().Assembly, .. others]);
        var files = new ContentFiles(folder, types);
        var reader = new ValueReader(types, files.Find);
        var assets = new AssetDatabase { AgentEvents = definition.AgentEvents, Hash = files.Hash };
        foreach (var source in files.Sources)
        {
            var asset = reader.Read(source);
            if (!source.IsPattern) assets.Add(asset);
        }

        // References between assets can be checked only now: all files have been read.
        AssetSource[] patterns = [.. files.Sources.Where(static source => source.IsPattern)];
        foreach (var reference in reader.References) reference.Check(assets, patterns, reader.Problems);

        // The assets' own checks also read other assets. If one of those lacked a value, they would blame the wrong files for it.
        var isChecked = files.Problems.Count == 0 && reader.Problems.Count == 0;
        if (isChecked)
            foreach (var check in reader.Checks) check(assets);
        reader.ReportFindings();
        ContentProblem[] problems =
        [
            .. files.Problems.Concat(reader.Problems)
                .OrderByDescending(problem => problem.HidesOthers)
                .ThenBy(problem => problem.File, StringComparer.Ordinal)
                .ThenBy(problem => problem.Line),
        ];
        if (problems.Length == 0)
        {
            var failed = new List<ContentProblem>();
            assets.FinishLoading((asset, error) => failed.Add(files.Find(asset.Name) is { } source
                ? new(source.File, source.LineAt(0), asset.Name, ContentProblem.Unforeseen(error))
                : new(asset.Name, 0, "", ContentProblem.Unforeseen(error))));
            problems = [.. failed];
        }

        return new(assets, problems, files, folder, types) { IsChecked = isChecked };
    }

    /// <summary>A hint for a file in a folder that no class uses: which folder its author may have meant.</summary>
    public string SuggestFolder(string file)
    {
        var folder = Path.GetDirectoryName(file) ?? "";

        // Some folders, such as items/, only hold other folders: suggest those.
        string[] same = [.. _folders.Where(known => known.StartsWith($"{folder}/", StringComparison.Ordinal))];
        if (same.Length == 0) same = [.. _folders.Where(known => known.EndsWith($"/{folder}", StringComparison.Ordinal))];
        return same.Length > 0 ? $" There is {string.Join(" and ", same)}." : NameSuggestions.Suggest(folder, _folders);
    }

    /// <summary>Makes the message for a problem that other code has found in an asset. It names the line of the asset's file in which the text <c>atFault</c>
    /// stands.</summary>
    public ContentProblem ProblemOf(Asset asset, string atFault, string field, string text) =>
        _files.Value.Find(asset.Name)!.ProblemAt(atFault, field, text);

    /// <summary>Assets that other data should name, but doesn't, and states to which no transition of their state machine leads. The game can be played in
    /// spite of them. Only for data without problems.</summary>
    public IEnumerable<ContentProblem> FindForgotten()
    {
        var mentions = _mentions.Value;
        return mentions.FindForgotten().Concat(Readable.All.OfType<StateMachine>().SelectMany(mentions.FindUnreached));
    }

    /// <summary>Whether the asset is marked as <c>unlisted</c>. Designers mark assets that aren't in the game yet, and those that only code names, so that they
    /// aren't reported as forgotten.</summary>
    public bool IsUnlisted(Asset asset) => _mentions.Value.IsUnlisted(asset.Name);

    /// <summary>Whether other data uses the asset, other than as the base of another one (<c>"like"</c>). An <c>unlisted</c> asset always counts as used. If a
    /// file can't be read, all assets count as used, since that file may name them.</summary>
    public bool IsNamed(Asset asset) => _mentions.Value.IsNamed(asset.Name);

    /// <summary>Reads one more asset while the game runs. Another player's machine may have sent it, so its values and references are checked, but its own
    /// <c>IChecked</c> checks don't run. Null: something in it is wrong, and <c>problem</c> says what.</summary>
    public static T? ReadOne<T>(string name, byte[] json, AssetDatabase assets, out string problem) where T : Asset
    {
        var reader = new ValueReader(new KnownTypes([typeof(T).Assembly]), _ => null);
        var asset = (T)reader.Read(new AssetSource(name, typeof(T), name, json, ..json.Length));
        foreach (var reference in reader.References) reference.Check(assets, [], reader.Problems);
        problem = reader.Problems.Count > 0 ? $"{reader.Problems[0]}" : "";
        return reader.Problems.Count > 0 ? null : asset;
    }
}
