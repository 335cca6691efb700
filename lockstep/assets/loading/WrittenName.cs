namespace Draskel.Lockstep;

/// <summary>A reference to an asset: its name, and where another asset mentions it.</summary>
internal sealed record WrittenName(string Name, Type Kind, string File, int Line, string Field)
{
    public void Check(AssetDatabase assets, List<ContentProblem> problems)
    {
        var found = assets.Find<Asset>(Name);
        if (Kind.IsInstanceOfType(found)) return;

        var fitting = assets.All.Where(Kind.IsInstanceOfType).Select(asset => asset.Name);

        // Suggests an asset of the right kind whose name begins with the written name: for "enemy_brute", that may be "enemy_brute_config".
        var meant = fitting.FirstOrDefault(name => name.StartsWith(Name, StringComparison.Ordinal));
        problems.Add(new(File, Line, Field, found == null
            ? $"names \"{Name}\", which doesn't exist.{NameSuggestions.Suggest(Name, fitting)}"
            : $"names \"{Name}\", which is {found.GetType().Name}. It has to be {Kind.Name}{(meant == null ? "" : $", such as \"{meant}\"")}."));
    }
}
