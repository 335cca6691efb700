namespace Draskel.Client;

/// <summary>All designers' data of the game, read once.</summary>
public static class GameAssets
{
    private static readonly Lazy<AssetDatabase> LoadedAssets = new(Read);
    private static readonly Lazy<RuleContext> LoadedRules = new(static () => new(All, complain: static problem => Log.Error(problem)));

    public static AssetDatabase All => LoadedAssets.Value;

    /// <summary>The designers' data for the rules that decide what players own and achieve.</summary>
    public static RuleContext Rules => LoadedRules.Value;

    public static T Find<T>(string name) where T : Asset =>
        All.Find<T>(name) ?? throw new ArgumentException($"There is no {typeof(T).Name} \"{name}\" in the designers' data.");

    /// <summary>The only asset of this type.</summary>
    public static T Only<T>() where T : Asset => All.All.OfType<T>().Single();

    private static AssetDatabase Read()
    {
        var content = RuleContext.ReadContent();
        foreach (var problem in content.Problems) Log.Error($"content/{problem}");

        // `Assets` throws if there are problems in the data. Otherwise, a player could go on without things that he owns.
        return content.Assets;
    }
}
