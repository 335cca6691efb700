namespace Draskel.Client;

/// All designers' data of the game, read once.
public static class GameAssets
{
    static readonly Lazy<AssetDatabase> all = new(Read);

    public static AssetDatabase All => all.Value;

    public static T Find<T>(string name) where T : Asset =>
        All.Find<T>(name) ?? throw new ArgumentException($"There is no {typeof(T).Name} \"{name}\" in the designers' data.");

    /// The only one of its kind.
    public static T Only<T>() where T : Asset => All.All.OfType<T>().Single();

    static AssetDatabase Read()
    {
        var content = GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(Rulebook).Assembly);
        foreach (var problem in content.Problems) Log.Error($"content/{problem}");
        return content.Assets;
    }
}
