namespace Draskel.Client;

/// <summary>All designers' data of the game, read once.</summary>
public static class GameAssets
{
    static readonly Lazy<AssetDatabase> all = new(Read);
    static readonly Lazy<RuleContext> rules = new(static () => new(All, complain: static problem => Log.Error(problem)));

    public static AssetDatabase All => all.Value;

    /// <summary>The designers' data for the rules that decide what players own and achieve.</summary>
    public static RuleContext Rules => rules.Value;

    public static T Find<T>(string name) where T : Asset =>
        All.Find<T>(name) ?? throw new ArgumentException($"There is no {typeof(T).Name} \"{name}\" in the designers' data.");

    /// <summary>The only asset of this type.</summary>
    public static T Only<T>() where T : Asset => All.All.OfType<T>().Single();

    static AssetDatabase Read()
    {
        var content = RuleContext.ReadContent();
        foreach (var problem in content.Problems) Log.Error($"content/{problem}");

        // `Assets` throws if there are problems in the data. Otherwise, a player could go on without things that he owns.
        return content.Assets;
    }
}
