using Draskel.Engine.Models;

namespace Draskel.Client;

/// <summary>Finds mistakes in the designers' data for views, sounds and looks, and what is missing there. It needs no window.</summary>
public sealed partial class ClientContent(GameContent content)
{
    private const string Folder = "client/";

    private readonly AssetDatabase _assets = content.Readable;
    private readonly List<ContentProblem> _problems = [];
    private readonly HashSet<string> _read = [];

    public IReadOnlyList<ContentProblem> Check()
    {
        Try("itemViews", "", () => CheckItems(Rows<ItemViewData>("itemViews")));
        Try("enemyLooks", "", () => CheckEnemies(Rows<EnemyLook>("enemyLooks")));
        Try("perks", "", () => CheckPerks(Rows<PerkLook>("perks")));
        Try("biomeSounds", "", () => CheckBiomes(Rows<BiomeData>("biomeSounds")));
        Try("start", "", () => CheckStart(Read<StartContent>("start")));
        Try("GameSettings", "", () => CheckSettings(Read<GameSettings>("GameSettings")));
        Try("ratings", "", () => CheckRanks(Read<EloTier[]>("ratings") ?? []));
        Try("speakers/", "", CheckPictures);
        Try("missions/", "", CheckRooms);
        CheckLetters();
        foreach (var file in content.Unread.Where(file => file.StartsWith(Folder, StringComparison.Ordinal))) CheckFile(file);

        // Views are checked only if there are no other problems: they are built from all the data.
        if (content.Problems.Count == 0 && _problems.Count == 0) Try("entities/", "", CheckViews);
        return _problems;
    }

    /// <summary>Reads the rows of a file. They are empty if the file doesn't exist or can't be read.</summary>
    private Dictionary<string, T> Rows<T>(string file) => Read<Dictionary<string, T>>(file) ?? [];

    private T? Read<T>(string file) where T : class
    {
        _read.Add(file);
        try
        {
            return Content.Check<T>(file, _problems);
        }
        catch (Exception e) when (e is FileNotFoundException or InvalidDataException)
        {
            Report(file, "", e.Message);
            return null;
        }
    }

    /// <summary>Checks that each asset of a kind has a row, and that each row belongs to an asset.</summary>
    private void HasRows<T>(string file, Dictionary<string, T> rows, IEnumerable<Asset> all, Func<string, string> example)
    {
        string[] names = [.. all.Select(asset => asset.Name)];
        foreach (var name in names.Except(rows.Keys).Except(BrokenRows(file)))
            Report(file, "", $"\"{name}\" has no row. Add \"{name}\": {example(name)}.");
        foreach (var row in rows.Keys.Except(names)) Report(file, row, $"isn't known in content/.{NameSuggestions.Suggest(row, names)}");
    }

    /// <summary>The names of the file's rows for which a problem was already reported.</summary>
    private string[] BrokenRows(string file) =>
        [.. _problems.Where(problem => problem.File == PathOf(file)).Select(static problem => problem.Field.Split('.')[0])];

    /// <summary>Checks that each row has a name, and that no two names are the same.</summary>
    private void MustBeNamed(string file, IEnumerable<(string Id, string Name)> all)
    {
        foreach (var twins in all.GroupBy(static row => row.Name.Trim()))
        {
            if (twins.Key == "") foreach (var (id, _) in twins) Report(file, $"{id}.name", "is empty. Write what players call it.");
            else if (twins.Count() > 1)
                Report(file, $"{twins.Last().Id}.name",
                    $"is \"{twins.Key}\", as {twins.First().Id}'s. Players couldn't tell them apart: change one of them.");
        }
    }

    private void MustBeAsset<T>(string file, string field, params string[] names) where T : Asset =>
        MustBeOneOf(file, field, _assets.All.OfType<T>().Select(asset => asset.Name), names);

    private void MustBeDrawn<TMark, TBuild>(string file, string field, Catalogue<TMark, TBuild> art, string name)
        where TMark : CatalogueAttribute where TBuild : Delegate => MustBeOneOf(file, field, art.All.Select(entry => entry.Info.Id), name);

    private void MustBeOneOf(string file, string field, IEnumerable<string> known, params string[] names)
    {
        foreach (var name in names.Except(known))
            Report(file, field, $"names \"{name}\", which doesn't exist.{NameSuggestions.Suggest(name, known)}");
    }

    private void MustBePicture(Asset asset, string field, IEnumerable<string> known, string name)
    {
        if (known.Contains(name)) return;
        var advice = $"names \"{name}\", which doesn't exist.{NameSuggestions.Suggest(name, known)}";
        _problems.Add(content.ProblemOf(asset, $"\"{name}\"", field, advice));
    }

    private void Try(string file, string field, Action action)
    {
        try
        {
            action();
        }
        catch (NullReferenceException) when (content.Problems.Count > 0)
        {
            // The action needs data that couldn't be read. That problem is reported already.
        }
        catch (Exception e)
        {
            Report(file, field, e.GetBaseException().Message);
        }
    }

    private void Report(string file, string field, string text) => _problems.Add(new(PathOf(file), LineOf(PathOf(file), field), field, text));

    /// <summary>The line at which the row or the field begins. 0: it isn't there.</summary>
    private static int LineOf(string file, string field)
    {
        var path = Path.Combine(Content.Folder, file);
        if (field == "" || !File.Exists(path)) return 0;
        var begin = $"\"{field.Split('.')[0]}\":";
        var lines = File.ReadAllLines(path);
        return Array.FindIndex(lines, line => line.TrimStart(' ', '\t', '{').StartsWith(begin, StringComparison.Ordinal)) + 1;
    }

    private static string PathOf(string file) => file.Contains('/') ? file : $"{Folder}{file}.json";
}
