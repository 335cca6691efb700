using System.Text.Json;

namespace Draskel.Lockstep;

/// <summary>Turns JSON into the objects of designers' data. It goes on after most mistakes, so that one run reports many of them.</summary>
internal sealed partial class ValueReader(KnownTypes types, Func<string, AssetSource?> find)
{
    private delegate void Visit(ref Utf8JsonReader json, string name);

    private readonly List<string> _path = [];

    /// <summary>Where each field of the asset is written: in its own file, or in that of another asset that it is <c>like</c>.</summary>
    private readonly OrderedDictionary<string, Place> _places = [];

    /// <summary>Problems in patterns: files <c>NAME.like.json</c>, which only hold values for other assets. Each problem is reported once, with the names of
    /// all assets that have inherited it.</summary>
    private readonly OrderedDictionary<ContentProblem, List<string>> _shared = [];

    /// <summary>What the assets' own checks have found, except for problems in patterns: those are in <c>_shared</c>.</summary>
    private readonly List<Finding> _findings = [];
    private readonly List<(IChecked Part, string Path)> _checked = [];
    private AssetSource _source = null!;

    /// <summary>True while the values of another asset are read, because the present asset is <c>like</c> it. Problems in them aren't reported again: they are
    /// reported for that other asset.</summary>
    private bool _isReadingBase;

    /// <summary>True: this asset is <c>like</c> another one, and a mistake was found while the values of that one were read. Fields that are missing here aren't
    /// reported then, since the mistake is in the other one.</summary>
    private bool _isBaseBroken;

    /// <summary>True: the asset begins with <c>like</c>, so it may already have the values of another asset.</summary>
    private bool _hasBase;

    public List<ContentProblem> Problems { get; } = [];

    /// <summary>Names of assets that have to exist once all files are read.</summary>
    public List<WrittenName> References { get; } = [];

    /// <summary>The assets' own checks, to be called once all files are read without a problem.</summary>
    public List<Action<AssetDatabase>> Checks { get; } = [];

    private string Path => string.Concat(_path).TrimStart('.');

    public Asset Read(AssetSource source)
    {
        var asset = (Asset)Activator.CreateInstance(source.Type)!;
        asset.Name = source.Name;
        _places.Clear();
        _checked.Clear();
        _source = source;
        _isBaseBroken = false;
        var bases = new HashSet<string>();
        Fill(asset, bases);
        bases.Remove(asset.Name);
        if (_checked.Count > 0 && !source.IsPattern) Checks.Add(CheckLater(asset, bases));
        return asset;
    }

    private Action<AssetDatabase> CheckLater(Asset asset, HashSet<string> bases)
    {
        var parts = _checked.ToArray();
        var places = new OrderedDictionary<string, Place>(_places);
        var first = new Place(_source.File, _source.LineAt(0));
        return assets =>
        {
            foreach (var (part, path) in parts)
            {
                try
                {
                    part.Check(new CheckReport(asset, assets, AddHere, AddElsewhere));
                }
                catch (Exception error)
                {
                    Add(path, path, ContentProblem.Unforeseen(error));
                }

                void AddHere(string field, string text)
                {
                    field = FieldNames.PathOf(part.GetType(), field);
                    Add(path == "" ? field : $"{path}.{field}", path, FieldNames.InText(part.GetType(), text));
                }
            }

            void AddElsewhere(Asset other, string atFault, string field, string text) =>
                _findings.Add(new(other.Name, [], find(other.Name)!.ProblemAt(atFault, field, text), true));

            void Add(string field, string around, string text)
            {
                var isOwn = places.TryGetValue(field, out var place) && !place.IsInherited;
                if (!isOwn) place = places.GetValueOrDefault(around, first);
                if (place.IsInherited) place = first;
                var problem = new ContentProblem(place.File, place.Line, field, text);
                if (place.File == first.File) _findings.Add(new(asset.Name, bases, problem, isOwn));
                else if (_shared.TryGetValue(problem, out var others)) others.Add(asset.Name);
                else _shared.Add(problem, [asset.Name]);
            }
        };
    }

    /// <summary>Reports what the assets' own checks have found. Called when all checks have run, so that each cause is reported once.</summary>
    public void ReportFindings()
    {
        Problems.AddRange(_findings.Where(found => !IsInherited(found)).Select(static found => found.Problem).Distinct());
        Problems.AddRange(_shared.Select(problem =>
            problem.Key with { Text = $"{problem.Key.Text} So it is in {string.Join(", ", problem.Value.Distinct())}." }));
    }

    /// <summary>Whether the asset has inherited the faulty value from an asset that it is <c>like</c>, for which the same problem is reported.</summary>
    private bool IsInherited(Finding found) => !found.IsOwn && _findings.Exists(other =>
        found.Bases.Contains(other.Asset) && other.Problem.Field == found.Problem.Field && other.Problem.Text == found.Problem.Text);

    private void NotePlace(ref Utf8JsonReader json) =>
        _places[Path] = new(_source.File, _source.LineAt(json.TokenStartIndex), _isReadingBase && !_source.IsPattern);

    /// <summary>Forgets the places and checks of an inherited value: the value that the asset writes itself replaces all of it.</summary>
    private void ForgetInherited()
    {
        if (!_hasBase) return;
        var field = Path;
        foreach (var place in _places.Keys.Where(IsInside).ToArray()) _places.Remove(place);
        _checked.RemoveAll(part => IsInside(part.Path));

        bool IsInside(string path) =>
            path.Length > field.Length && path[field.Length] is '.' or '[' && path.StartsWith(field, StringComparison.Ordinal);
    }

    private void Fill(Asset asset, HashSet<string> bases)
    {
        var json = new Utf8JsonReader(_source.Bytes, ContentFiles.Format);
        try
        {
            json.Read();
            if (json.TokenType != JsonTokenType.StartObject)
            {
                Refuse(ref json, "The file has to hold one object in braces.");
                return;
            }

            _hasBase = ReadBase(json, asset, bases);
            if (asset is EntityPrototype) FillPrototype(ref json, asset);
            else FillRecord(ref json, asset, mustBeWhole: !_hasBase && !_source.IsPattern);
            json.Read();
        }
        catch (JsonException error)
        {
            _isBaseBroken = _isReadingBase;
            if (!_isReadingBase) Problems.Add(ContentProblem.NoJson(_source.File, _source.LineAt(0), error));
            _path.Clear();
        }
        catch (InvalidOperationException)
        {
            // `Utf8JsonReader` throws this for broken UTF-8, and for an escaped surrogate without its other half.
            Refuse(ref json, "holds a text with broken characters. Save the file as UTF-8.");
            _path.Clear();
        }
        catch (Exception error)
        {
            Refuse(ref json, ContentProblem.Unforeseen(error));
            _path.Clear();
        }
    }

    /// <summary>If the asset begins with <c>"like": "other"</c>, reads the values of the asset "other" first. False: the asset doesn't begin so, or its class
    /// has a field <c>like</c> of its own.</summary>
    private bool ReadBase(Utf8JsonReader json, Asset asset, HashSet<string> bases)
    {
        json.Read();
        if (json.TokenType != JsonTokenType.PropertyName || !json.ValueTextEquals(AssetSource.Like)) return false;

        // Some classes, such as state machines, have a field `like` of their own, and handle it themselves.
        if (Shape.Of(asset.GetType()).IndexOf(AssetSource.Like) >= 0) return false;

        json.Read();
        var name = json.TokenType == JsonTokenType.String ? json.GetString()! : "";
        bases.Add(_source.Name);
        if (name != "" && find(name) == null)
        {
            _isBaseBroken = true;
            if (!_isReadingBase) References.Add(new(name, _source.Type, _source.File, _source.LineAt(json.TokenStartIndex), AssetSource.Like));
            return true;
        }

        if (find(name) is not { } source || !_source.Type.IsAssignableTo(source.Type) || !bases.Add(name))
        {
            var text = $"like has to name another {_source.Type.Name}, which isn't like this one itself.";
            if (_isReadingBase && find(asset.Name) is { } first && name == first.Name)
                Problems.Add(new(first.File, first.LineAt(0), "", text));
            else
                Report(_source.LineAt(json.TokenStartIndex), "", text);
            return true;
        }

        var own = _source;
        var wasReadingBase = _isReadingBase;
        _source = source;
        _isReadingBase = true;
        Fill(asset, bases);
        _source = own;
        _isReadingBase = wasReadingBase;
        return true;
    }

    private void FillPrototype(ref Utf8JsonReader json, Asset prototype)
    {
        var components = Shape.Of(typeof(EntityPrototype)).Members.Single(member => member.Name == nameof(EntityPrototype.Components));
        components.Set(prototype, ReadKinds(ref json, typeof(ComponentPrototype), (Array?)components.Get(prototype)));
    }

    private void FillRecord(ref Utf8JsonReader json, object record, bool mustBeWhole)
    {
        var shape = Shape.Of(record.GetType());
        var missing = shape.Members.Where(member => member.IsRequired && (mustBeWhole || IsLeftOpen(member))).Select(member => member.Key).ToHashSet();
        var line = _source.LineAt(json.TokenStartIndex);
        EachMember(ref json, (ref json, name) =>
        {
            missing.Remove(name);
            if (shape.IndexOf(name) is >= 0 and var index) ReadInto(ref json, record, shape.Members[index]);
            else if (name == AssetSource.Like) Refuse(ref json, "has to stand first in an asset.");
            else if (shape.IsDerived(name))
                Refuse(ref json, "isn't for writing: it follows from the asset's folder, its name and its other fields. Take it out.");
            else
            {
                var advice = Suggest(name);
                missing.RemoveWhere(key => advice.Contains($"\"{key}\"", StringComparison.Ordinal));    // it is only misspelt
                Refuse(ref json, $"isn't a field of {KnownTypes.NameOf(record.GetType())}.{advice}{SuggestFolder(name)}");
            }
        });
        foreach (var member in shape.Members)
        {
            if (missing.Contains(member.Key))
                Report(line, string.Concat(_path.Append("." + member.Key)).TrimStart('.'), "is missing. Add it.");
        }

        foreach (var (least, most) in shape.Pairs) CheckPair(line, record, least, most);
        if (record is IChecked part && !_checked.Exists(known => ReferenceEquals(known.Part, part))) _checked.Add((part, Path));

        string Suggest(string name) => NameSuggestions.Suggest(name, record is Asset ? shape.Names.Append(AssetSource.Like) : shape.Names);
        string SuggestFolder(string name) => record is Asset ? types.SuggestFolder(name) : "";

        // An asset has to have what the pattern that it is like leaves open.
        bool IsLeftOpen(Shape.Member member) =>
            record is Asset && !_source.IsPattern && !_isReadingBase && !_isBaseBroken && member.Get(record) == null;
    }

    private void ReadInto(ref Utf8JsonReader json, object record, Shape.Member member)
    {
        if (member.IsWithoutRule)
        {
            Refuse(ref json,
                $"would change nothing: no rule reads it. Take it out, or write the rule and drop the [WithoutRule] of {member.Name}.");
            return;
        }

        var line = _source.LineAt(json.TokenStartIndex);
        var read = member.IsLayer
            ? (int?)ReadNames(ref json, KnownNames.Layers, many: false)
            : member.Kind is { } kind ? ReadReference(ref json, kind)
            : Read(ref json, member.Type, member.Get(record));
        if (read is not { } value) return;
        if (member.IsRequired && value is string text && string.IsNullOrWhiteSpace(text)) Report(line, Path, "is empty. Write something.");
        if (member.Allowed is { } allowed) CheckNumbers(line, allowed, [.. NumbersOf(value)]);
        member.Set(record, value);
    }

    private void CheckNumbers(int line, AllowedAttribute allowed, Fixed[] numbers)
    {
        foreach (var number in numbers)
        {
            if (allowed.Refuse(number) is { } reason) Report(line, Path, $"{(numbers.Length > 1 ? "holds" : "is")} {number}. It {reason}.");
        }

        if (allowed.IsRange && numbers is [var least, var most] && least > most)
            Report(line, Path, $"goes from {least} to {most}. Write the smaller number first.");
    }

    private void CheckPair(int line, object record, Shape.Member least, Shape.Member most)
    {
        if (least.Get(record) is not { } from || most.Get(record) is not { } to) return;
        foreach (var (low, high) in NumbersOf(from).Zip(NumbersOf(to)))
        {
            // A maximum of 0 counts as left out, so it isn't compared: not every minimum needs a maximum.
            if (high == 0 || MinMaxPair.Refuse(low, most.Key, high) is not { } reason) continue;
            var place = string.Concat(_path.Append("." + least.Key)).TrimStart('.');
            Report(_places.TryGetValue(place, out var known) && known.File == _source.File ? known.Line : line, place, reason);
        }
    }

    private void EachMember(ref Utf8JsonReader json, Visit visit)
    {
        var seen = new HashSet<string>();
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            var name = json.GetString()!;
            var isLike = _hasBase && _path.Count == 0 && seen.Count == 0;
            _path.Add("." + name);
            NotePlace(ref json);
            json.Read();
            if (!seen.Add(name)) Refuse(ref json, "stands here twice. Remove one.");
            else if (_path.Count == 1 && name == AssetSource.Unlisted) ReadSwitch(ref json);
            else if (!isLike) visit(ref json, name);
            _path.RemoveAt(_path.Count - 1);
        }
    }

    /// <summary>Reports what is wrong with the present value, and skips it.</summary>
    private object? Refuse(ref Utf8JsonReader json, string text)
    {
        Report(_source.LineAt(json.TokenStartIndex), Path, text);
        json.Skip();
        return null;
    }

    private void Report(int line, string field, string text)
    {
        if (_isReadingBase) _isBaseBroken = true;
        else Problems.Add(new(_source.File, line, field, text));
    }

    /// <summary>A problem that an asset's own check has found. <c>Bases</c>: the assets that this one is <c>like</c>, directly or through others.</summary>
    private sealed record Finding(string Asset, HashSet<string> Bases, ContentProblem Problem, bool IsOwn);

    /// <summary>The file and line in which a field is written. <c>IsInherited</c>: its value comes from another asset, which is checked by itself.</summary>
    private readonly record struct Place(string File, int Line, bool IsInherited = false);
}
