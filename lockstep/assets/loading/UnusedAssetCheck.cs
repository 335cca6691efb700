using System.Text.Json;
using System.Text.RegularExpressions;

namespace Draskel.Lockstep;

/// <summary>Finds assets that are named nowhere although their class is <c>[ByName]</c>: the designer has probably forgotten them in a list.</summary>
internal sealed partial class UnusedAssetCheck
{
    private const string Unlisted = AssetSource.Unlisted;

    /// <summary>Noted in place of a file name when another asset is <c>like</c> this one. An asset that is only named in this way isn't reported as forgotten,
    /// but <c>IsNamed</c> is false for it.</summary>
    private const string AsBase = "";

    private readonly ContentFiles _files;
    private readonly Dictionary<string, HashSet<(string File, string By)>> _places = [];
    private readonly HashSet<string> _unlisted = [];

    /// <summary>True: a file couldn't be read, which is reported elsewhere. Then no asset is reported as forgotten, since that file may name it.</summary>
    private bool _isIncomplete;

    public UnusedAssetCheck(ContentFiles files, string folder)
    {
        _files = files;
        foreach (var source in _files.Sources) Note(source.Bytes, source.File, source.Name);
        foreach (var file in _files.Unread) NoteOther(folder, file);
    }

    public IEnumerable<ContentProblem> FindForgotten() =>
        from source in _files.Sources
        where !_isIncomplete && IsByName(source) && !source.IsPattern && !_unlisted.Contains(source.Name)
        where PlacesOf(source).Length == 0
        select new ContentProblem(source.File, source.LineAt(0), source.Name, $"is named nowhere, so it never comes up. {CureFor(source)}");

    public IEnumerable<ContentProblem> FindUnreached(StateMachine machine)
    {
        var source = _files.Find(machine.Name)!;
        return machine.FindUnreached().Select(state => new ContentProblem(
            source.File, source.LineAt(0), state, $"is never begun. Write a way that ends in \"-> {state}\", or take it out."));
    }

    public bool IsUnlisted(string name) => _unlisted.Contains(name);

    public bool IsNamed(string name) => _isIncomplete || IsUnlisted(name)
        || _places.GetValueOrDefault(name, []).Any(place => place.By != name && place.File != AsBase);

    [GeneratedRegex(@"\w+(\.\w+)*")]
    private static partial Regex Names();

    private static bool IsByName(AssetSource source) => source.Type.IsDefined(typeof(ByNameAttribute), true);

    /// <summary>The class that is marked as <c>[ByName]</c>: the asset's own, or one that it derives from.</summary>
    private static Type KindOf(AssetSource source)
    {
        var type = source.Type;
        while (!type.IsDefined(typeof(ByNameAttribute), false)) type = type.BaseType!;
        return type;
    }

    /// <summary>Says how to correct the mistake. It suggests the file or folder that names most of the other assets in the same file. If there are none, it
    /// looks at all assets of the same kind.</summary>
    private string CureFor(AssetSource source)
    {
        var others = _files.Sources.Where(other => IsByName(other) && KindOf(other) == KindOf(source))
            .ToLookup(other => other.File == source.File && other != source);
        var places = (others[true].Any() ? others[true] : others[false]).SelectMany(PlacesOf).Where(place => place != AsBase);
        var usual = places.GroupBy(Path.GetDirectoryName).MaxBy(static folder => folder.Count());
        var where = usual == null ? "" : $" in {(usual.Distinct().Count() == 1 ? usual.First() : $"{usual.Key}/")}, as others are";
        return $"Name it{where}, or write \"{Unlisted}\": true in it if only code names it, or if it has to wait.";
    }

    private string[] PlacesOf(AssetSource source) =>
        [.. _places.GetValueOrDefault(source.Name, []).Where(place => place.By != source.Name).Select(place => place.File)];

    /// <summary>Notes the names in a file that doesn't describe assets of the simulation, such as the client's data.</summary>
    private void NoteOther(string folder, string file)
    {
        try
        {
            Note(File.ReadAllBytes(Path.Combine(folder, file)), file, "");
        }
        catch (Exception e) when (e is JsonException or InvalidOperationException)
        {
            _isIncomplete = true;
        }
    }

    private void Note(ReadOnlySpan<byte> bytes, string file, string by)
    {
        var json = new Utf8JsonReader(bytes, new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        while (json.Read())
        {
            if (json.TokenType == JsonTokenType.String) Note(json.GetString()!, file, by);
            if (json.TokenType != JsonTokenType.PropertyName) continue;
            if (json.CurrentDepth == 1 && json.ValueTextEquals(Unlisted)) _unlisted.Add(by);

            // In the client's data, `like` copies the look of another asset. That doesn't bring the other asset into the game, so it doesn't count as a use.
            if (!json.ValueTextEquals(AssetSource.Like)) continue;
            if (by == "") json.Skip();
            else if (json.Read()) Note(json.GetString()!, AsBase, by);
        }
    }

    /// <summary>Notes each name in the text, as in "Slam(DamageArea=slam_area)".</summary>
    private void Note(string text, string file, string by)
    {
        foreach (var name in Names().Matches(text).Select(match => match.Value))
        {
            if (!_places.TryGetValue(name, out var places)) _places.Add(name, places = []);
            places.Add((file, by));
        }
    }
}
