namespace Draskel.Lockstep;

/// <summary>A reference to an asset: its name, and where another asset mentions it.</summary>
internal sealed record WrittenName(string Name, Type Kind, string File, int Line, string Field)
{
    /// <summary><c>patterns</c>: sources that aren't assets, but that an asset can be <c>like</c>.</summary>
    public void Check(AssetDatabase assets, IEnumerable<AssetSource> patterns, List<ContentProblem> problems)
    {
        var found = assets.Find<Asset>(Name);
        if (Kind.IsInstanceOfType(found)) return;

        var fitting = assets.All.Where(Kind.IsInstanceOfType).Select(asset => asset.Name);
        if (Field == AssetSource.Like) fitting = fitting.Concat(patterns.Where(pattern => Kind.IsAssignableTo(pattern.Type)).Select(pattern => pattern.Name));

        // Suggests an asset of the right kind whose name begins with the written name: for "enemy_brute", that may be "enemy_brute_config".
        var meant = fitting.FirstOrDefault(name => name.StartsWith(Name, StringComparison.Ordinal));
        problems.Add(new(File, Line, Field, found == null
            ? $"names \"{Name}\", which doesn't exist.{NameSuggestions.Suggest(Name, fitting)}"
            : $"names \"{Name}\", which is {found.GetType().Name}. It has to be {Kind.Name}{(meant == null ? "" : $", such as \"{meant}\"")}."));
    }
}
