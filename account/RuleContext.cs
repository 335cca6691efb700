namespace Draskel.Accounts;

/// <summary>What the rules of an account need from the game around them: designers' data, random numbers and a log.</summary>
public sealed class RuleContext
{
    public RuleContext(AssetDatabase assets, ClientRandom? random = null, Action<string>? complain = null)
    {
        Assets = assets;
        Random = random ?? new();
        Complain = complain ?? (static _ => { });
        Items = Only<ItemDatabase>();
        Balancing = Only<BalancingSettings>();
        Catalogue = new(this, assets.All.OfType<ResourceData>().Single(data => data.ResourceType == ResourceType.Scraps));
    }

    /// <summary>Reads all designers' data from the folder beside the program.</summary>
    public static GameContent ReadContent() =>
        GameContent.Read(GameContent.Folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(RuleContext).Assembly);

    public AssetDatabase Assets { get; }
    public ItemDatabase Items { get; }
    public BalancingSettings Balancing { get; }
    public ItemCatalogue Catalogue { get; }
    public ClientRandom Random { get; }

    /// <summary>Reports a mistake to designers and engineers.</summary>
    public Action<string> Complain { get; }

    /// <summary>Null for an empty item.</summary>
    public ItemConfig? ConfigOf(in InventoryItem item) => item.IsNull() ? null : Assets.Find<ItemConfig>(item.Config.Id);

    /// <summary>The asset of type <c>T</c>, of which there is exactly one.</summary>
    public T Only<T>() where T : Asset => Assets.All.OfType<T>().Single();
}
