namespace Draskel.Lockstep;

/// The name of an asset where another one mentions it.
internal sealed record WrittenName(string Name, Type Kind, string File, int Line, string Field)
{
    public void Check(AssetDatabase assets, List<ContentProblem> problems)
    {
        var found = assets.Find<Asset>(Name);
        if (Kind.IsInstanceOfType(found)) return;

        var fitting = assets.All.Where(Kind.IsInstanceOfType).Select(asset => asset.Name);
        problems.Add(new(File, Line, Field, found == null
            ? $"names \"{Name}\", which doesn't exist.{Wording.Suggest(Name, fitting)}"
            : $"names \"{Name}\", which is {found.GetType().Name}. It has to be {Kind.Name}."));
    }
}
